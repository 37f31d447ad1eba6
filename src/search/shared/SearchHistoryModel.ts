/*
 * Keeps the keywords in memory for the page and stores the list in the current user's box, from
 * which onStart reads it back. Changes to the list go through keepLatest, which holds its rules
 * and notifies.
 */
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

/** The user's last search keywords, newest first. Each search page has its own history. */
export class SearchHistoryModel extends BaseViewModel {
  keywords: readonly string[] = [];

  constructor(
    /** The key in the user's box. */
    private readonly key: string,
    private readonly size: number,
  ) {
    super();
  }

  override async onStart(): Promise<void> {
    const stored = await userKeyValueCache.readKeyValueStringList(this.key);
    // Keywords added while the read was under way are newer, so they stand before the stored ones.
    if (stored) this.keepLatest([...this.keywords, ...stored]);
  }

  async add(keyword: string): Promise<void> {
    this.keepLatest([keyword, ...this.keywords]);
    await userKeyValueCache.putKeyValue(this.key, [...this.keywords]);
  }

  /**
   * An arrow function, since the page hands it over as a bare callback and it needs `this`.
   */
  readonly clear = async (): Promise<void> => {
    const answer = await showConfirmDialog('确定删除全部搜索记录？');
    if (answer === 'left') return;
    await userKeyValueCache.removeKeyValue(this.key);
    this.keepLatest([]);
  };

  private keepLatest(keywords: readonly string[]): void {
    // A Set keeps the first place of a repeated value: adding a to [b, a] gives [a, b, a] and then
    // [a, b].
    this.keywords = [...new Set(keywords)].slice(0, this.size);
    this.notify();
  }
}
