/*
 * Lets people browse the log folders: a tap on a folder goes one level down, a tap on a file opens
 * its lines in a bottom sheet with the newest first, and a long press on a file offers to send it
 * to WeChat. The view model holds the open folder and its entries; the components read them and
 * call back into it. The text of a file is read only when it is tapped, so the list stays light.
 */
import { FileText, Folder } from 'lucide-react';
import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { useLongPress } from '#/widgets/gesture/useLongPress';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { offerActions } from '#/widgets/sheet/actionSheet';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { runActionWithErrorToast } from '#/widgets/toast/runActionWithErrorToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { shareFileToWeChat } from '#/widgets/wechat/weChat';
import { splitIntoLines } from './fileTexts';
import { type LogEntry, LogViewerViewModel } from './LogViewerViewModel';
import styles from './logViewer.module.css';

const sheetHeight = 700;
const maxTitleLength = 8;

/** For developers: shows the logs of workouts on this phone. */
export default function LogViewerPage() {
  const model = usePageViewModel(() => new LogViewerViewModel());
  const close = useClosePage<void>();
  // Inside a subfolder, going back opens the parent. At the root the guard is off, and the button
  // in the bar closes the page instead.
  useBackGuard(model.openParent, !model.isAtRoot);
  const bar = (
    <PageAppBar
      title="一起日志查看"
      onBack={() => (model.isAtRoot ? close() : model.openParent())}
    />
  );
  return (
    <Page bar={bar}>
      <LogEntries model={model} />
    </Page>
  );
}

function LogEntries({ model }: { model: LogViewerViewModel }) {
  const { entries, hasFailed, openRoot } = model;
  // Checked before the entries, since a failed first read leaves them undefined and the page would
  // stay blank. The button tries the root again.
  if (hasFailed) return <EmptyStateView title="无法读取日志" onAction={openRoot} />;
  if (!entries) return null;
  if (entries.length === 0) return <EmptyStateView title="暂无日志" />;
  return (
    <ItemList
      className={styles.entries}
      items={entries}
      row={EntryRow}
      getKey={({ name }) => name}
      model={model}
      gap={8}
    />
  );
}

function EntryRow({ item, model }: RowProps<LogEntry, LogViewerViewModel>) {
  // A long press on a folder does nothing.
  const press = useLongPress(() => {
    if (item.kind === 'file') offerSharing(item.file);
  });
  const Icon = item.kind === 'file' ? FileText : Folder;
  const open = () =>
    runActionWithErrorToast(() =>
      item.kind === 'file' ? showContent(item.file) : model.openFolder(item.folder),
    );
  return (
    <button type="button" className={styles.entry} onClick={open} {...press}>
      <Icon size={24} aria-hidden />
      <span>
        {item.name}
        {item.kind === 'file' && <small>{item.description}</small>}
      </span>
    </button>
  );
}

/**
 * Returns undefined after telling the user, so callers just stop. Any failure ends here, for
 * example when the file was deleted after the folder was listed.
 */
async function readFile(entry: FileSystemFileHandle): Promise<File | undefined> {
  try {
    // The await is needed: without it a rejection would leave the function without passing the
    // catch.
    return await entry.getFile();
  } catch {
    showTextToast('文件不存在');
    return undefined;
  }
}

async function showContent(entry: FileSystemFileHandle): Promise<void> {
  const file = await readFile(entry);
  if (!file) return;
  // Lines may repeat, so the index becomes the key of the row.
  const lines = splitIntoLines(await file.text()).map((text, index) => ({ text, index }));
  // Not awaited, so the action that opened the sheet ends without waiting for it. The title keeps
  // 8 characters: "workout-12.log" becomes "workout-".
  void showTitledBottomSheet(
    entry.name.slice(0, maxTitleLength),
    sheetHeight,
    <ItemList
      className={styles.lines}
      items={lines}
      row={LineRow}
      getKey={({ index }) => String(index)}
      model={null}
    />,
  );
}

const LineRow = ({ item }: RowProps<{ text: string }>) => (
  <p className={styles.line}>{item.text}</p>
);

const offerSharing = (entry: FileSystemFileHandle) =>
  offerActions([
    {
      label: '发送到微信',
      run: async () => {
        // Reads the file only when the action is chosen, not at the long press.
        const file = await readFile(entry);
        if (file) await shareFileToWeChat(file);
      },
    },
  ]);
