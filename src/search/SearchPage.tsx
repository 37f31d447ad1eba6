/*
 * Runs the search page. Text from the field and keywords tapped in the history both go through
 * search(), which starts the request and records the keyword. What stands below the bar depends on
 * model.results: the tabs while it is set, the history otherwise. Emptying the field resets the
 * results and so leads back to the history. The keywords have their own model, so a reset leaves
 * them alone.
 */
import { Search } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { useFocusAtRest, useLeavePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { TextField } from '#/widgets/input/TextField';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ClubPostSearchModel } from './ClubPostSearchModel';
import type { SearchRouteArgs } from './routes';
import { ResultSummary, SearchResultTabs } from './SearchResultTabs';
import styles from './search.module.css';
import { SearchHistory } from './shared/SearchHistory';
import { SearchHistoryModel } from './shared/SearchHistoryModel';

export default function SearchPage({ args }: PageProps<SearchRouteArgs>) {
  const model = usePageViewModel(() => new ClubPostSearchModel(args.cityCode));
  const history = usePageViewModel(() => new SearchHistoryModel('searched_club', 10));
  const [text, setText] = useState('');
  /** `landings` is the key of the tabs: with a new one, they start at `tab`. */
  const [{ tab, landings }, setView] = useState({ tab: 0, landings: 0 });
  const field = useRef<HTMLInputElement>(null);
  const focusField = () => field.current?.focus({ preventScroll: true });
  const summary = useRef<HTMLParagraphElement>(null);

  const leavePage = useLeavePage();
  useFocusAtRest(field);

  // The button of an empty result calls this with '' too, so it does the same as emptying the
  // field by hand. Other changes only update the text: a search starts on submit.
  function changeText(next: string) {
    setText(next);
    if (next) return;
    model.resetSearchResults();
    focusField();
  }

  function submit(event: FormEvent) {
    // Without this, the browser would send the form itself and load a new page.
    event.preventDefault();
    if (!field.current) return;
    // The input method finishes what it is composing. Then the field holds the whole text.
    field.current.blur();
    // Read from the element, since `text` is still the value of the render that made this function
    // and may lack what the blur has just completed.
    const keyword = field.current.value.trim();
    if (keyword) {
      search(keyword);
    } else {
      showTextToast('搜索内容不能为空');
      focusField();
    }
  }

  function search(keyword: string) {
    // Otherwise keyboards and screen readers start again at the top of the page.
    summary.current?.focus({ preventScroll: true });
    void model.searchClubsAndPosts(keyword).then((filledTab) => {
      // No index means that both tabs or neither are empty, or that other results have replaced
      // these. `tab` is the one selected when the search began. For example, on tab 0 with only
      // campaigns found, filledTab is 1: landings goes from 0 to 1, and the new key mounts the
      // tabs again at 1.
      if (filledTab === undefined || filledTab === tab) return;
      // If the user has selected it meanwhile, it keeps its place and the focus.
      setView((view) =>
        view.tab === filledTab ? view : { tab: filledTab, landings: view.landings + 1 },
      );
    });
    // The keyword is remembered without waiting for the search, so one that finds nothing or fails
    // is kept too.
    return history.add(keyword);
  }

  function searchAgain(keyword: string) {
    field.current?.blur();
    setText(keyword);
    // The keyword is handed on directly, because setText changes `text` only for the next render.
    return search(keyword);
  }

  return (
    <Page
      className={styles.page}
      bar={
        <search className={styles.bar}>
          <PageTitle isUnseen>搜索</PageTitle>
          <form className={styles.form} onSubmit={submit}>
            <Search className={styles.icon} size={18} aria-hidden />
            <TextField
              ref={field}
              className={styles.field}
              value={text}
              onChange={changeText}
              canClear
              placeholder="搜俱乐部、活动名称"
              aria-label="搜索"
              enterKeyHint="search"
            />
            {/* The styles show one of them: the first while there is text in the field. */}
            <button type="submit" className={styles.submit}>
              搜索
            </button>
            <button type="button" className={styles.cancel} onClick={leavePage}>
              取消
            </button>
          </form>
        </search>
      }
    >
      <p ref={summary} data-unseen role="status" tabIndex={-1}>
        {model.results && <ResultSummary results={model.results} />}
      </p>
      {model.results ? (
        <SearchResultTabs
          key={landings}
          results={model.results}
          onSearchAgain={() => changeText('')}
          selectedIndex={tab}
          onSelect={(selected) => setView((view) => ({ ...view, tab: selected }))}
        />
      ) : (
        <SearchHistory keywords={history.keywords} onSearch={searchAgain} onClear={history.clear} />
      )}
    </Page>
  );
}
