import { Lock } from '#/data/lock';
import { userKeyValueCache } from './keyValueCache';

const changes = new Lock();

/**
 * Input that the backend doesn't have yet. It lies encrypted in the person's own store, since phones kill
 * an app while its camera or album is open. An ended session leaves it for the person's next log-in.
 *
 * All drafts of a kind lie in one value: `removeKeyValue(kind)` forgets them at once.
 */
export class PersonalDraft<Draft> {
  private readonly box = userKeyValueCache.box;

  constructor(
    private readonly kind: string,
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
