import { Lock } from '#/data/lock';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { papersKey } from '../shared/forgetMerchant';
import type { FormKind, Papers } from './papers';

/** New photos for an account that is there already have a draft of their own. */
export type DraftName = FormKind | 'photos';

type Drafts = Partial<Record<DraftName, Papers>>;

const changes = new Lock();

/**
 * What somebody has filled in and not yet brought to an end. It lies sealed in the person's own store,
 * since phones close an app while its camera or album is open.
 */
export class PapersDraft {
  private readonly box = userKeyValueCache.box;

  constructor(private readonly name: DraftName) {}

  async read(): Promise<Papers | undefined> {
    return (await changes.run(() => this.readDrafts()))[this.name];
  }

  keep(papers: Papers): Promise<void> {
    return this.change((drafts) => ({ ...drafts, [this.name]: papers }));
  }

  forget(): Promise<void> {
    return this.change(({ [this.name]: _, ...others }) => others);
  }

  private change(edit: (drafts: Drafts) => Drafts): Promise<void> {
    return changes.run(async () => {
      await this.box.putKeyValue(papersKey, JSON.stringify(edit(await this.readDrafts())));
    });
  }

  private async readDrafts(): Promise<Drafts> {
    return JSON.parse((await this.box.readKeyValueString(papersKey)) || '{}');
  }
}
