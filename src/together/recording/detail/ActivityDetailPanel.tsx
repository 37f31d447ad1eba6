/*
 * Shows who did a workout, when, and with what result, and offers to share it. The distance grows
 * with the share of the replay, while the other figures stand at their final values from the
 * start. The pet figures stay hidden until the person asks for more, and their texts depend on
 * whether the backend's summary has arrived.
 */
import { ChevronDown, Flame, Footprints, Gauge, Heart, type LucideIcon, Timer } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { PetActivitySummary } from '#/proto/gen/pet_pb';
import type { ValueReader } from '#/services/notifier';
import { PillButton } from '#/widgets/controls/PillButton';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { Avatar } from '#/widgets/people/Avatar';
import { useValue } from '#/widgets/viewModel/hooks';
import { openActivityShare } from '../routes';
import { listFigures, type SummaryFigure, toKilometres } from '../shared/workoutTexts';
import type { FinishedWorkout } from './ActivityDetailViewModel';
import styles from './activityDetailPanel.module.css';

/**
 * The Record type demands an icon for each figure name, so a new name in SummaryFigure doesn't
 * compile until it has one here.
 */
const icons: Record<SummaryFigure['name'], LucideIcon> = {
  步数: Footprints,
  配速: Gauge,
  运动时长: Timer,
  消耗千卡: Flame,
};

interface ActivityDetailPanelProps {
  workout: FinishedWorkout;
  /** The progress of the replay, from 0 to 1. The figures follow it. */
  share: ValueReader<number>;
}

/** The person, the figures of the workout, and its rewards. */
export function ActivityDetailPanel({ workout, share }: ActivityDetailPanelProps) {
  const { activity, walker, pets } = workout;
  // Goes only from false to true: the button disappears once it is pressed.
  const [isExpanded, setExpanded] = useState(false);
  const { summary } = activity;
  const startedAt = readTime(activity.startTime);
  // At 0 the line with the total is left out. For a workout from this phone, addBackendFacts in
  // the view model supplies the total later.
  const allMeters = summary?.accumulatedTotalDistanceMeters ?? 0;
  return (
    <section aria-label="运动数据">
      <div className={styles.card}>
        <div className={styles.walker}>
          <Avatar className={styles.face} url={walker?.avatarUrl} size={88} />
          <strong>{walker?.nickname}</strong>
          <small>{startedAt && formatDateWithPattern(startedAt, DateDisplayFormat.longHour)}</small>
        </div>
        <div className={styles.distance}>
          <p>
            +
            <strong>
              <GrowingDistance meters={summary?.totalDistanceMeters ?? 0} share={share} />
            </strong>
            公里
          </p>
          {allMeters > 0 && <small>累积运动{toKilometres(allMeters)}公里</small>}
        </div>
      </div>
      <dl className={styles.figures}>
        {listFigures(summary).map(({ name, value }) => {
          // JSX takes a lower-case tag for an HTML element, so the component needs a capitalised
          // name.
          const Icon = icons[name];
          return (
            <Figure key={name} name={name} icon={<Icon size={20} aria-hidden />}>
              {value}
            </Figure>
          );
        })}
        {isExpanded && <PetFigures pets={pets} />}
      </dl>
      {!isExpanded && (
        <button type="button" className={styles.more} onClick={() => setExpanded(true)}>
          更多运动数据
          <ChevronDown size={14} aria-hidden />
        </button>
      )}
      <PillButton tone="dark" className={styles.share} onClick={() => openActivityShare(workout)}>
        分享成绩
      </PillButton>
    </section>
  );
}

/**
 * Being a component of its own, it alone subscribes to the share, so the replay doesn't render the
 * whole panel at each step. A share of 0.5 and 5000 metres show the text for 2500 metres.
 */
const GrowingDistance = ({ meters, share }: { meters: number; share: ValueReader<number> }) =>
  toKilometres(useValue(share) * meters);

/**
 * A gain of 2 fills the first two hearts. A gain above 5 fills them all, and the number beside
 * them still shows the full gain.
 */
const maxHearts = 5;

/**
 * Undefined pets mean that the backend's facts aren't here yet, so the experience is announced for
 * after the upload. With a summary but no experience gained, the text says that no pet was worn.
 */
function PetFigures({ pets }: { pets: PetActivitySummary | undefined }) {
  const { experienceGained = 0, vitalityGained = 0, encounteredPetCount = 0 } = pets ?? {};
  return (
    <>
      <Figure name="幻兽经验">
        {experienceGained ? (
          `+${experienceGained}`
        ) : (
          <small>{pets ? '未佩戴幻兽' : '上传后揭晓'}</small>
        )}
      </Figure>
      <Figure
        name="幻兽活力"
        icon={Array.from({ length: maxHearts }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
          <Heart key={index} size={12} data-filled={index < vitalityGained} aria-hidden />
        ))}
      >
        +{vitalityGained}
      </Figure>
      <Figure name="遇到幻兽">+{encounteredPetCount}</Figure>
    </>
  );
}

interface FigureProps {
  name: string;
  icon?: ReactNode;
  children: ReactNode;
}

/**
 * Must stand inside a dl, where HTML allows a div around a dt and its dd. PetFigures therefore
 * returns a fragment and not an element of its own.
 */
const Figure = ({ name, icon, children }: FigureProps) => (
  <div className={styles.figure}>
    <dt>{name}</dt>
    <dd>
      {icon}
      <span>{children}</span>
    </dd>
  </div>
);
