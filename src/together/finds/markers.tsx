import { participantsSummaries } from '#/post/shared/campaignFacts';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { AppImage } from '#/widgets/image/AppImage';
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { describeItem, type PetMapItem, type PostMapItem, type TogetherMapItem } from './mapItems';
import styles from './markers.module.css';

interface MapItemMarkerViewProps {
  item: TogetherMapItem;
  /** The number of items that the marker represents. */
  groupSize: number;
  /** True to show only a dot, so that the things around it stay visible. */
  isBare?: boolean;
  /** True if the user is close enough to open it. */
  isNear?: boolean;
  onTap: () => unknown;
}

/** The marker of a campaign, a pet or a chest. */
export function MapItemMarkerView({
  item,
  groupSize,
  isBare,
  isNear,
  onTap,
}: MapItemMarkerViewProps) {
  const { name, size } = describeItem(item);
  const isGroup = groupSize > 1;
  const [run, isBusy] = useBusyAction(onTap);
  return (
    <button
      type="button"
      className={styles.marker}
      style={isBare ? undefined : size}
      data-bare={isBare || undefined}
      data-near={isNear || undefined}
      aria-label={isGroup ? `${name}等 ${groupSize} 处` : name}
      aria-busy={isBusy}
      onClick={run}
    >
      {!isBare && drawItem(item, isNear)}
      {isGroup ? (
        <span className={styles.count}>{groupSize}</span>
      ) : (
        <span className={styles.anchor} />
      )}
    </button>
  );
}

function drawItem(item: TogetherMapItem, isNear: boolean | undefined) {
  if (item.kind === 'pet') return <HiddenPet item={item} isNear={isNear} />;
  if (item.kind === 'chest') {
    return <AppImage className={styles.chest} src={item.picture} shownWidth={30} />;
  }
  return <TogetherMapItemMarker item={item} />;
}

/** A pet whose species is a secret until the user meets it. */
function HiddenPet({ item, isNear }: { item: PetMapItem; isNear: boolean | undefined }) {
  const pictures = isNear ? item.idlePictures : item.mapPictures;
  return (
    <>
      {pictures.toReversed().map((url) => (
        <AppImage key={url} className={styles.pet} src={url} shownWidth={40} />
      ))}
      {!item.found && <span className={styles.question}>?</span>}
    </>
  );
}

const maxTitleLength = 7;

const shortenTitle = (title: string): string =>
  [...title].length > maxTitleLength
    ? `${[...title].slice(0, maxTitleLength - 1).join('')}...`
    : title;

/** A campaign with its participants. */
function TogetherMapItemMarker({ item }: { item: PostMapItem }) {
  const { id, campaignTitle, tagIconUrl } = item;
  const summary = useAnswerOf(participantsSummaries, id);
  const count = summary?.participantsCount ?? 0;
  return (
    <span className={styles.post}>
      <span className={styles.title}>{shortenTitle(campaignTitle)}</span>
      <span className={styles.people}>
        <AvatarStack urls={summary?.avatarUrls ?? []} size={16} overlap={6} />
        {count > 0 && `${count}人`}
      </span>
      {tagIconUrl && <AppImage className={styles.tag} src={tagIconUrl} width={40} height={40} />}
    </span>
  );
}
