/*
 * Shows and edits what a campaign says about itself as a whole, apart from its groups. Texts go
 * into the draft at each change, whereas the tag, place, time and visibility come from choosers,
 * and their results reach the view model only if the user has chosen something. The media sit in a
 * view model of their own beside the draft. Buttons show the stored value, or a hint while there
 * is none.
 */
import { ChevronRight, Clock, LockKeyhole, MapPin, Tag } from 'lucide-react';
import type { ReactNode } from 'react';
import { useOperationalConfig } from '#/feed/shared/useOperationalConfig';
import { CampaignVisibility } from '#/proto/gen/peltra/campaign_pb';
import { openPoiPicker } from '#/together/location/routes';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { TextArea } from '#/widgets/input/TextArea';
import { WrappingField } from '#/widgets/input/WrappingField';
import { PostMediaGrid } from '#/widgets/media/PostMediaGrid';
import { showDateRangePickerSheet } from '#/widgets/sheet/dateRangePickerSheet';
import { showTextToast } from '#/widgets/toast/toasts';
import { formatTimeRange } from '../../shared/campaignTimes';
import type { EditorViewModel } from '../EditorViewModel';
import { addCampaignMedia, maxMedia } from './addCampaignMedia';
import {
  listPublishableTags,
  nameVisibility,
  showTagChooser,
  showVisibilityChooser,
} from './choosers';
import styles from './editor.module.css';

/**
 * Feeds both the limit of the field and the toast, so that the two name the same number.
 */
const maxContentLength = 5000;

/** The media, texts, tag, place, time and visibility of the campaign. */
export function BasicsCard({ model }: { model: EditorViewModel }) {
  const { draft, templateKind } = model.state;
  const { title, content, location, start, end, visibility } = draft;
  const { media } = model;
  // At maxMedia entries the grid gets no onAdd at all, so nothing more can be added from here.
  const hasRoom = media.entries.length < maxMedia;

  async function choosePlace() {
    const place = await openPoiPicker('meetingPoint');
    if (!place) return;
    // Picks out four fields, so that anything else the picker returns stays out of the draft.
    const { name, address, latitude, longitude } = place;
    model.changeDraft({ location: { name, address, latitude, longitude } });
  }

  async function chooseTime() {
    // If it is 14:00 on 5 March, a start on 6 March is offered again, along with its end if there
    // is one. A start on 4 March, or none at all, gives way to 9:00 on 6 March, and an old end is
    // dropped with it.
    const now = new Date();
    // The day of an old draft or of a copied campaign may have passed.
    const range = await showDateRangePickerSheet(
      start && start > now ? { start, ...(end && { end }) } : { start: nextMorning(now) },
    );
    if (range) model.setTime(range);
  }

  async function chooseVisibility() {
    const chosen = await showVisibilityChooser(visibility);
    // Compared with undefined because an enum value can be 0, which a plain truth test would take
    // for a closed chooser.
    if (chosen !== undefined) model.changeDraft({ visibility: chosen });
  }

  return (
    <section className={styles.basics} aria-label="活动信息">
      <PostMediaGrid model={media} {...(hasRoom && { onAdd: () => addCampaignMedia(media) })} />
      <WrappingField
        className={styles.title}
        value={title}
        onChange={(text) => model.changeDraft({ title: text })}
        placeholder="填写清晰的活动标题"
        aria-label="活动标题"
      />
      <TextArea
        className={styles.content}
        value={content}
        onChange={(text) => model.changeDraft({ content: text })}
        maxLength={maxContentLength}
        onTooLong={() => showTextToast(`字多读着累，请控制在${maxContentLength}字内`)}
        placeholder="描述一下活动的亮点、活动内容、推荐的人群、贴心tips等，叫大家一起Peltra运动吧～"
        aria-label="活动内容"
      />
      <TagChip model={model} />
      <div className={styles.facts}>
        <FactButton
          icon={<MapPin size={20} aria-hidden />}
          hint="活动地址"
          value={location?.name}
          onClick={choosePlace}
        />
        <FactButton
          icon={<Clock size={20} aria-hidden />}
          hint="活动时间"
          value={start && formatTimeRange(start, end)}
          onClick={chooseTime}
        />
        {/* The quick template shows it only if the visibility is restricted, so that the organiser notices. */}
        {(templateKind === 'professional' || visibility !== CampaignVisibility.ALL_USERS) && (
          <FactButton
            icon={<LockKeyhole size={20} aria-hidden />}
            hint="可见范围"
            value={nameVisibility(visibility)}
            onClick={chooseVisibility}
          />
        )}
      </div>
    </section>
  );
}

/** The proposed start: 9:00 tomorrow. */
const nextMorning = (now: Date) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 9);

function TagChip({ model }: { model: EditorViewModel }) {
  const { tagId } = model.state.draft;
  const config = useOperationalConfig();
  // The draft holds only the id, and the name comes from the config. While the config is absent or
  // lacks the id, the chip invites the user to add a tag.
  const name = config?.postTags.find(({ id }) => id === tagId)?.name;
  const [choose] = useBusyAction(async () => {
    const chosen = await showTagChooser(listPublishableTags(config), tagId);
    // Undefined leaves the tag alone; any other result goes to the model, even a falsy one.
    if (chosen !== undefined) model.setTag(chosen);
  });
  return (
    <button type="button" className={styles.tag} onClick={choose}>
      <span>
        {name ? (
          `# ${name}`
        ) : (
          <>
            <Tag size={14} aria-hidden />
            添加分类标签
          </>
        )}
        <ChevronRight size={12} aria-hidden />
      </span>
    </button>
  );
}

interface FactButtonProps {
  icon: ReactNode;
  hint: string;
  /**
   * While this is undefined or empty, the hint takes its place.
   */
  value: string | undefined;
  /**
   * Returns a promise so that useBusyAction can tell when the chooser is done.
   */
  onClick: () => Promise<void>;
}

function FactButton({ icon, hint, value, onClick }: FactButtonProps) {
  const [run] = useBusyAction(onClick);
  // The visible text shows either the hint or the value, so the label joins them: a place called
  // 公园 is read as "活动地址，公园". For data-empty, undefined removes the attribute, whereas React would
  // write false out as the text "false", which a plain attribute selector still matches.
  return (
    <button
      type="button"
      className={styles.fact}
      data-empty={!value || undefined}
      aria-label={value ? `${hint}，${value}` : hint}
      onClick={run}
    >
      {icon}
      <span>{value || hint}</span>
      <ChevronRight size={16} aria-hidden />
    </button>
  );
}
