/*
 * Shows a report in a sheet, with the threads of replies below it and the reply field at the
 * bottom. One view model holds the report, another the replies and the input. The replies are
 * drawn inside the report's host, so they appear once the report is there, while the reply bar
 * stands outside both hosts. A tap on a comment selects it in the replies model and moves the
 * focus to the field through a ref that the page shares with the bar.
 */
import { useId, useRef } from 'react';
import type { PageProps } from '#/navigation/routeDef';
import type { Comment, ListThreadsResponse_Item } from '#/proto/gen/peltra/comment_pb';
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { readTime } from '#/widgets/format/dateTime';
import { Avatar } from '#/widgets/people/Avatar';
import { Sheet } from '#/widgets/sheet/Sheet';
import { SheetCloseButton, SheetHeader } from '#/widgets/sheet/SheetHeader';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { ReplyIntelligenceArgs } from '../routes';
import { PhotoRow } from '../shared/PhotoRow';
import { ThumbUpButton } from '../shared/ThumbUpButton';
import { CommentRow, NameAndTime } from './CommentRow';
import { RepliesViewModel } from './RepliesViewModel';
import { ReplyBar } from './ReplyBar';
import { ReportViewModel } from './ReportViewModel';
import styles from './reports.module.css';

/**
 * The row doesn't scroll here, so with 5 photos it shows 3 and puts "+2" on the third.
 */
const shownPhotos = 3;

/** A report about a route, with its replies. */
export default function ReplyIntelligencePage({ args }: PageProps<ReplyIntelligenceArgs>) {
  const report = usePageViewModel(() => new ReportViewModel(args));
  // Needs only the ids from the arguments, so it doesn't depend on the report being loaded.
  const replies = usePageViewModel(() => new RepliesViewModel(args.routeId, args.reportId));
  const field = useRef<HTMLInputElement>(null);
  const titleId = useId();
  useUnsavedGuard(replies.hasLongInput, replies.isSubmitting, replies.forget);
  // Undefined until the report is loaded, or if it has no creator. The sheet then has the general
  // title, as it does for an empty nickname.
  const { nickname } = report.viewState.data?.intelligence?.creator ?? {};

  // Focuses within the tap itself, because mobile browsers may refuse to open the keyboard later.
  // `preventScroll` keeps the tapped comment where it is instead of scrolling to the field.
  function answer(comment: Comment) {
    replies.answer(comment);
    field.current?.focus({ preventScroll: true });
  }

  return (
    <Sheet titleId={titleId}>
      <SheetHeader
        title={nickname ? `${nickname}的情报` : '路线情报'}
        titleId={titleId}
        trailing={<SheetCloseButton />}
      />
      <div className={styles.report}>
        <div className={styles.talk}>
          <ViewModelHost model={report}>
            {(item) => (
              <>
                <Report item={item} />
                <ViewModelHost
                  model={replies}
                  empty={<p className={styles.silence}>还没有人回复，说说你的看法吧</p>}
                >
                  {(threads) => (
                    <Threads threads={threads} sentId={replies.sentId} onAnswer={answer} />
                  )}
                </ViewModelHost>
              </>
            )}
          </ViewModelHost>
        </div>
        <ReplyBar model={replies} field={field} />
      </div>
    </Sheet>
  );
}

function Report({ item }: { item: ListIntelligenceResponse_Item }) {
  // The defaults cover an item without a report: no text is drawn, and `PhotoRow` draws nothing
  // for an empty list.
  const { creator, createTime, content = '', media = [] } = item.intelligence ?? {};
  return (
    <>
      <div className={styles.head}>
        <Avatar url={creator?.avatarUrl} size={32} />
        <NameAndTime name={creator?.nickname} time={readTime(createTime)} />
        <ThumbUpButton item={item} />
      </div>
      {content && <p className={styles.text}>{content}</p>}
      <PhotoRow photos={media} columns={shownPhotos} />
    </>
  );
}

interface ThreadsProps {
  threads: readonly ListThreadsResponse_Item[];
  /**
   * While it is undefined, no row is marked as sought.
   */
  sentId: string | undefined;
  onAnswer: (comment: Comment) => void;
}

function Threads({ threads, sentId, onAnswer }: ThreadsProps) {
  // Draws the first comment of a thread and the replies to it alike, so a tap on either passes
  // exactly that comment to `onAnswer`.
  const drawComment = (comment: Comment) => (
    <CommentRow
      key={comment.id}
      comment={comment}
      isSought={comment.id === sentId}
      onTap={() => onAnswer(comment)}
    />
  );
  return (
    <>
      <h3 className={styles.count}>{`全部回复·${threads.length}`}</h3>
      <ul>
        {threads.map(({ comment, replies }) => (
          <li key={comment?.id}>
            {comment && drawComment(comment)}
            <div className={styles.answers}>{replies.map(drawComment)}</div>
          </li>
        ))}
      </ul>
    </>
  );
}
