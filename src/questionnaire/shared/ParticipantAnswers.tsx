/*
 * Shows the answers of one participant in a bottom sheet, with a button for each sensitive answer
 * that is still masked. The view model loads the fields together with the ids already revealed;
 * `AnswerList` derives from both which answers get a button. A tap goes back to the model's
 * `reveal`, and the list changes once newly loaded data arrives. `AnswerList` takes plain props,
 * so it also works without this sheet and its model.
 */
import type { ReactNode } from 'react';
import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import type { QuestionnaireField } from '#/proto/gen/questionnaire_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { previewOf } from '#/widgets/media/thumbnails';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import {
  type ParticipantAnswersArgs,
  ParticipantAnswersViewModel,
} from './ParticipantAnswersViewModel';
import styles from './participantAnswers.module.css';

const imageSize = 96;

/** Shows a participant's answers to the organiser. `person` is the view of the participant. */
export const showParticipantAnswers = (args: ParticipantAnswersArgs, person: ReactNode) =>
  showTitledBottomSheet('', 660, <ParticipantAnswers args={args} person={person} />);

function ParticipantAnswers({ args, person }: { args: ParticipantAnswersArgs; person: ReactNode }) {
  const model = usePageViewModel(() => new ParticipantAnswersViewModel(args));
  // `person` stands outside the host, so it is visible while the answers are loading, too.
  return (
    <div className={styles.sheet}>
      {person}
      <ViewModelHost model={model} loading={<AnswersSkeleton />}>
        {({ fields, isFilled, revealedIds }) =>
          isFilled ? (
            <AnswerList fields={fields} revealedIds={revealedIds} onReveal={model.reveal} />
          ) : (
            <EmptyStateView title="TA还没有填写报名信息" />
          )
        }
      </ViewModelHost>
    </div>
  );
}

interface AnswerListProps {
  fields: readonly QuestionnaireField[];
  revealedIds: readonly string[];
  /**
   * Typed as `unknown` because the result is ignored; a method that returns a promise fits as
   * well.
   */
  onReveal: (questionId: string) => unknown;
}

export const AnswerList = ({ fields, revealedIds, onReveal }: AnswerListProps) => (
  <dl className={styles.answers}>
    {fields.map((field) => {
      const { questionId, sensitive } = field;
      // For a sensitive question `phone`, `revealedIds` of `[]` gives a button and `['phone']`
      // gives none. An answer that isn't sensitive never gets one.
      const isMasked = sensitive && !revealedIds.includes(questionId);
      return (
        <Answer
          key={questionId}
          field={field}
          onReveal={isMasked ? () => onReveal(questionId) : undefined}
        />
      );
    })}
  </dl>
);

interface AnswerProps {
  field: QuestionnaireField;
  /** Set for an answer that the backend masks until it is requested. */
  onReveal: (() => unknown) | undefined;
}

function Answer({ field: { choice }, onReveal }: AnswerProps) {
  // A field without a kind has neither a question nor an answer to show. The check also lets the
  // type of `choice.value` be narrowed below.
  if (choice.case === undefined) return null;
  const { question } = choice.value;
  // Undefined when there is nothing to reveal, which both layouts below rely on. The label names
  // the question, since several buttons with the same text can be on the sheet.
  const reveal = onReveal && (
    <button
      type="button"
      className={styles.reveal}
      aria-label={`显示${question}`}
      onClick={onReveal}
    >
      显示
    </button>
  );
  if (choice.case === 'imageQuestion') {
    // The button takes the place of the pictures until they are revealed.
    return (
      <div className={styles.pictures}>
        <dt>{question}</dt>
        <dd>{reveal ?? <AnswerImages images={choice.value.answerImages} />}</dd>
      </div>
    );
  }
  // A text keeps its place even while masked: what the backend sent is shown, with the button
  // after it.
  return (
    <div className={styles.text}>
      <dt>{question}</dt>
      <dd>{choice.value.answer}</dd>
      {reveal}
    </div>
  );
}

function AnswerImages({ images }: { images: ObjectInfo[] }) {
  // The viewer gets the whole list and the index of the tapped picture, so `items` must keep the
  // order of `images`.
  const items = images.map(mediaItemFromObjectInfo);
  return images.map((image, index) => (
    <button
      key={image.id}
      type="button"
      aria-label={`第${index + 1}张图片`}
      onClick={({ currentTarget }) => openMediaViewer(items, index, currentTarget)}
    >
      <AppImage src={previewOf(image)} width={imageSize} height={imageSize} radius={8} />
    </button>
  ));
}

/**
 * Reuses the classes of the real list and of a text answer, so that the placeholders are laid out
 * like the answers that replace them.
 */
const AnswersSkeleton = () => (
  <Skeleton count={4} gap={12} className={styles.answers}>
    <div className={styles.text}>
      <SkeletonText width={96} />
      <SkeletonText width={120} />
    </div>
  </Skeleton>
);
