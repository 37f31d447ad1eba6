import { Lock } from '#/data/lock';
import { userKeyValueCache } from './keyValueCache';

/** The drafts of one kind are stored together in one value with this key. */
const plainKinds = [
  'campaign_questions',
  'chat_texts',
  'club_form',
  'long_texts',
  'merchant_papers',
  'questionnaire_answers',
] as const;

/** Drafts of routes also have pictures: `forgetRouteForms` deletes both. */
export type DraftKind = (typeof plainKinds)[number] | 'route_forms';

/** For a log-out. An expired session keeps all drafts for the next log-in of the same user. */
export function forgetPlainDrafts(): void {
  for (const kind of plainKinds) void userKeyValueCache.removeKeyValue(kind);
}

/** The names of all drafts of this kind. */
export async function listDraftNames(kind: DraftKind): Promise<string[]> {
  return Object.keys(JSON.parse((await userKeyValueCache.box.readKeyValueString(kind)) || '{}'));
}

const changes = new Lock();

/**
 * Input that hasn't been sent yet. It is stored encrypted for the current user, since phones kill an app while its
 * camera or album is open.
 */
export class PersonalDraft<Draft> {
  private readonly box = userKeyValueCache.box;

  constructor(
    private readonly kind: DraftKind,
    private readonly name: string,
  ) {}

  async read(): Promise<Draft | undefined> {
    return (await changes.run(() => this.readAll()))[this.name];
  }

  /** The draft must survive `JSON.stringify`. */
  keep(draft: Draft): Promise<void> {
    return this.change((drafts) => ({ ...drafts, [this.name]: draft }));
  }

  forget(): Promise<void> {
    return this.change(({ [this.name]: _, ...others }) => others);
  }

  private change(edit: (drafts: Record<string, Draft>) => Record<string, Draft>): Promise<void> {
    return changes.run(async () => {
      const drafts = edit(await this.readAll());
      await this.box.putKeyValue(this.kind, JSON.stringify(drafts));
    });
  }

  private async readAll(): Promise<Record<string, Draft>> {
    return JSON.parse((await this.box.readKeyValueString(this.kind)) || '{}');
  }
}
