import { areValuesEqual } from '#/data/valueEquality';
import type {
  CampaignDraft,
  CampaignEditorState,
  CampaignGroupDraft,
  PublishedCampaign,
} from './campaignDraft';
import { findTemplateKind, moveDeadlines, nameUnnamedGroups } from './draftRules';
import { type CampaignSource, findJoinedGroups, readCampaign } from './readCampaign';

/** Four versions of one value. */
interface Versions<Value> {
  /** When it was last loaded. */
  before: Value;
  /** With the changes that were made here since then. */
  mine: Value;
  /** Loaded again right now. Other people may have changed it. */
  present: Value;
  /** In the last request, if its answer was lost. The request may have succeeded. */
  sent: Value;
}

type CampaignVersions = Omit<Versions<PublishedCampaign>, 'sent'> & {
  sent?: PublishedCampaign | undefined;
};

type WrittenEdit = PublishedCampaign &
  Pick<CampaignEditorState, 'templateKind' | 'published'> & {
    unanswered?: PublishedCampaign | undefined;
  };

/**
 * Applies the user's changes to the campaign as it was just loaded. Also names what the user must know before saving:
 * groups that can't be deleted since people have joined them, and what others have changed or deleted meanwhile.
 */
export function catchUp(written: WrittenEdit, source: CampaignSource, time: Date) {
  const present = readCampaign(source, 'edit', time);
  const joined = nameUnnamedGroups(findJoinedGroups(written, present, source));
  const restored = { ...written, groups: [...written.groups, ...joined] };
  return {
    campaign: continueEdit(restored, present, time),
    joined: joined.map(({ name }) => name),
    conflicts: nameConflicts(restored, present),
    deleted: nameDeletedGroups(restored, present),
  };
}

/** Applies the user's changes to the current campaign. */
export function continueEdit(written: WrittenEdit, present: PublishedCampaign, time: Date) {
  const { published: before = present, unanswered: sent } = written;
  // The quick template would reset rules that another organiser has set for the groups.
  const isQuick = written.templateKind === 'easily' && findTemplateKind(present) === 'easily';
  return {
    ...carryOver({ before, mine: written, present, sent }, time),
    published: present,
    templateKind: isQuick ? ('easily' as const) : ('professional' as const),
  };
}

/** Returns the current campaign with the changes that were made here. */
export function carryOver(
  { before, mine, present, sent = before }: CampaignVersions,
  time: Date,
): PublishedCampaign {
  const versions = { before, mine, present, sent };
  const draft = keepChanges(select(versions, (campaign) => campaign.draft));
  const groups = carryGroups(versions);
  const latestStart = [mine.draft.start, present.draft.start].reduce(findLater);
  const hasOwnMedia = isOwn(
    select(versions, ({ loadedMedia }) => loadedMedia.map(({ objectId }) => objectId)),
  );
  return {
    draft,
    // The deadline may come from one side, and an earlier start from the other.
    groups: draft.start ? moveDeadlines(groups, latestStart, draft.start, time) : groups,
    loadedMedia: hasOwnMedia ? dropRemoved(versions) : present.loadedMedia,
  };
}

/** Drops pictures that another organiser has removed. The backend may have deleted them. */
function dropRemoved({ before, mine, present, sent }: Versions<PublishedCampaign>) {
  return mine.loadedMedia.filter(({ objectId }) => {
    const has = ({ loadedMedia }: PublishedCampaign) =>
      loadedMedia.some((one) => one.objectId === objectId);
    return has(present) || !has(before) || !has(sent);
  });
}

/** Returns the names of the fields that were changed both here and by another organiser, whose change would be lost. */
export function nameConflicts(
  mine: Omit<WrittenEdit, 'templateKind'>,
  present: PublishedCampaign,
): string[] {
  const { published: before = present, unanswered: sent = before } = mine;
  const versions = { before, mine, present, sent };
  const facts = campaignFacts.filter(({ read }) => isConflict(select(versions, read)));
  // Another organiser's new start also moves the deadlines.
  const isKnownStart = [before, mine].some(({ draft }) =>
    areValuesEqual(draft.start, present.draft.start),
  );
  const fields = isKnownStart ? ([...groupFields, 'joinDeadline'] as const) : groupFields;
  const groups = nameUnnamedGroups(present.groups).filter(({ id }) =>
    fields.some((field) =>
      isConflict(select(versions, (one) => one.groups.find((group) => group.id === id)?.[field])),
    ),
  );
  return [...facts, ...groups].map(({ name }) => name);
}

/** Returns the names of the groups that were changed here, but deleted by another organiser. */
export function nameDeletedGroups(
  { published, groups }: Pick<WrittenEdit, 'published' | 'groups'>,
  present: PublishedCampaign,
): string[] {
  const deleted = groups.filter((group) => {
    const known = published?.groups.find(({ id }) => id === group.id);
    const isPresent = present.groups.some(({ id }) => id === group.id);
    return known && !isPresent && groupFields.some((field) => group[field] !== known[field]);
  });
  return deleted.map(({ name }) => name);
}

/** The others can't be changed in a published group, except the deadline, which depends on the start. */
const groupFields = ['name', 'price', 'headcount'] as const;

const campaignFacts: readonly { name: string; read: (campaign: PublishedCampaign) => unknown }[] = [
  { name: '图片', read: ({ loadedMedia }) => loadedMedia.map(({ objectId }) => objectId) },
  { name: '活动标题', read: ({ draft }) => draft.title },
  { name: '活动内容', read: ({ draft }) => draft.content },
  {
    name: '活动地址',
    // A place without an address gets its name as address when it is published.
    read: ({ draft: { location } }) => location && { ...location, address: '' },
  },
  { name: '活动时间', read: ({ draft }) => [draft.start, draft.end] },
  { name: '分类标签', read: ({ draft }) => draft.tagId },
  { name: '可见范围', read: ({ draft }) => draft.visibility },
];

function carryGroups({ before, mine, present, sent }: Versions<PublishedCampaign>) {
  const arrivedIds = findArrivedGroups(before, sent, present);
  const [own, tried] = [mine, sent].map(({ groups }) =>
    groups.map((group) => {
      const id = arrivedIds.get(group.id);
      return id ? { ...group, id, isNew: false } : group;
    }),
  ) as [CampaignGroupDraft[], CampaignGroupDraft[]];

  const carried = present.groups.flatMap((group) => {
    const find = (groups: readonly CampaignGroupDraft[]) =>
      groups.find(({ id }) => id === group.id);
    const known = find(before.groups) ?? find(tried);
    if (!known) return group;
    const changed = find(own);
    // The group was deleted here.
    if (!changed) return [];
    return keepChanges({
      before: known,
      mine: changed,
      present: group,
      sent: find(tried) ?? known,
    });
  });
  return [...carried, ...own.filter(({ isNew }) => isNew)];
}

/**
 * Finds new groups that the last request has created although its answer was lost. Returns the backend's ids by the
 * local ones.
 */
function findArrivedGroups(
  before: PublishedCampaign,
  sent: PublishedCampaign,
  present: PublishedCampaign,
): Map<string, string> {
  const ids = new Map<string, string>();
  const added = present.groups.filter(({ id }) => before.groups.every((known) => known.id !== id));
  // True if the request has created the whole campaign. Then a missing group was renamed or deleted since: it keeps its id,
  // so that it isn't added again.
  const isWhole = before.groups.length === 0;
  const identify = ({ name, price, headcount }: CampaignGroupDraft) =>
    isWhole ? [name] : [name, price, headcount];
  for (const group of sent.groups.filter(({ isNew }) => isNew)) {
    const index = added.findIndex((one) => areValuesEqual(identify(one), identify(group)));
    const [arrived] = index < 0 ? [] : added.splice(index, 1);
    if (arrived || isWhole) ids.set(group.id, arrived?.id ?? group.id);
  }
  return ids;
}

/** Fields that belong together. For instance, one side's start with the other's end could be any duration. */
const units: readonly (readonly (keyof CampaignDraft | keyof CampaignGroupDraft)[])[] = [
  ['start', 'end'],
  ['tagId', 'furtherTagIds'],
  ['questionnaireId', 'requireQuestionnaire'],
  ['refundPreset', 'standardRefundPolicy'],
  ['insurancePlanCode', 'requireInsurance'],
  ['joinLimit', 'memberGroupIds'],
  ['onePerPerson', 'ticketLimit'],
];

function keepChanges<Fields extends CampaignDraft | CampaignGroupDraft>(
  versions: Versions<Fields>,
): Fields {
  const { mine, present } = versions;
  const keys = Object.keys({ ...present, ...mine }) as (keyof Fields)[];
  const ownKeys = keys.filter((key) => {
    const unit = units.find((one) => one.some((name) => name === key)) ?? [key];
    // Compare fields, not keys: stored drafts don't contain unset fields.
    return isOwn(select(versions, (fields) => unit.map((name) => fields[name as keyof Fields])));
  });
  return { ...present, ...Object.fromEntries(ownKeys.map((key) => [key, mine[key]])) };
}

/** True if the value was changed here, or by the last request and not by others since. */
const isOwn = ({ before, mine, present, sent }: Versions<unknown>): boolean =>
  !areValuesEqual(mine, before) || areValuesEqual(present, sent);

const isConflict = ({ before, mine, present, sent }: Versions<unknown>): boolean =>
  !areValuesEqual(mine, before) &&
  ![before, mine, sent].some((known) => areValuesEqual(present, known));

const select = <Whole, Part>(
  { before, mine, present, sent }: Versions<Whole>,
  read: (whole: Whole) => Part,
): Versions<Part> => ({
  before: read(before),
  mine: read(mine),
  present: read(present),
  sent: read(sent),
});

const findLater = (first: Date | undefined, second: Date | undefined) =>
  first && second && second > first ? second : first;
