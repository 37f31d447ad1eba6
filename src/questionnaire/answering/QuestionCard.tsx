/*
 * Renders one question as a text field, a list of choices or a grid of images, depending on the
 * case of its `choice`; for another case the section stays empty. The parts keep no state of their
 * own. Text and choices go through `answerQuestion`, images are added and removed through the
 * model, and the new answer comes back in the props once the model has set the changed
 * questionnaire.
 */
import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type {
  ImageQuestion,
  QuestionnaireField,
  SingleChoiceQuestion,
  TextQuestion,
} from '#/proto/gen/questionnaire_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { WrappingField } from '#/widgets/input/WrappingField';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { previewOf } from '#/widgets/media/thumbnails';
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import addUrl from '../assets/ic_add_image.svg';
import removeUrl from '../assets/ic_remove.svg';
import { letterOfChoice } from '../shared/letterOfChoice';
import { maxImages } from './answers';
import type { QuestionnaireViewModel } from './QuestionnaireViewModel';
import styles from './questionnaire.module.css';

const maxAnswerLength = 100;
/**
 * Shared by the add button and the previews, so that both have the same size in the grid.
 */
const imageSize = 96;

interface QuestionCardProps {
  field: QuestionnaireField;
  model: QuestionnaireViewModel;
}

/** One question with its answer. The page scrolls to it by its id. */
export function QuestionCard({ field: { questionId, choice }, model }: QuestionCardProps) {
  // Binds the question's id, so that the text and choice parts only have to report a string.
  const answer = (text: string) => model.answerQuestion(questionId, text);
  return (
    <section id={questionId} className={styles.card}>
      {choice.case === 'text' && <TextAnswer question={choice.value} onAnswer={answer} />}
      {choice.case === 'singleChoice' && <ChoiceAnswer question={choice.value} onAnswer={answer} />}
      {choice.case === 'imageQuestion' && (
        <ImageAnswer questionId={questionId} question={choice.value} model={model} />
      )}
    </section>
  );
}

interface AnswerProps<Question> {
  question: Question;
  onAnswer: (answer: string) => void;
}

/**
 * The input has the id of the text part, since `questionId` is already the id of the section
 * around it. The label points to the input by the same id.
 */
function TextAnswer({ question: { id, question, answer }, onAnswer }: AnswerProps<TextQuestion>) {
  return (
    <>
      <label className={styles.question} htmlFor={id}>
        {question}
      </label>
      <WrappingField
        id={id}
        className={styles.answer}
        value={answer}
        onChange={onAnswer}
        maxLength={maxAnswerLength}
        placeholder={`请填写${question}`}
      />
    </>
  );
}

/**
 * The answer is the text of a choice, not its letter or index. With the choices 会 and 不会 and the
 * answer 不会, the second row is chosen; an empty answer matches neither.
 */
function ChoiceAnswer({ question, onAnswer }: AnswerProps<SingleChoiceQuestion>) {
  return (
    <div className={styles.choices} role="radiogroup" aria-label={question.question}>
      <p className={styles.question}>{question.question}</p>
      {question.choices.map((choice, index) => (
        <ChoiceRow
          key={choice}
          isChosen={choice === question.answer}
          onChoose={() => onAnswer(choice)}
        >
          <span className={styles.letter}>{letterOfChoice(index)}.</span>
          {choice}
        </ChoiceRow>
      ))}
    </div>
  );
}

interface ImageAnswerProps {
  questionId: string;
  question: ImageQuestion;
  model: QuestionnaireViewModel;
}

function ImageAnswer({ questionId, question, model }: ImageAnswerProps) {
  const { answerImages } = question;
  // Has the same order as `answerImages`, so the index of a tapped preview also opens that image
  // in the viewer.
  const items = answerImages.map(mediaItemFromObjectInfo);
  // Limits how many images can be picked at once. With 7 of 9 images there is room for 2; with 9
  // the room is 0 and the add button disappears.
  const room = maxImages - answerImages.length;
  return (
    <>
      <p className={styles.question}>{question.question}</p>
      <div className={styles.images}>
        {room > 0 && (
          <button
            type="button"
            aria-label="添加图片"
            disabled={model.isUploading}
            onClick={() => model.pickQuestionnaireImages(questionId, room)}
          >
            <img src={addUrl} width={imageSize} height={imageSize} alt="" />
          </button>
        )}
        {answerImages.map((image, index) => (
          <div key={image.url} className={styles.image}>
            <button
              type="button"
              aria-label={`第${index + 1}张图片`}
              onClick={({ currentTarget }) => openMediaViewer(items, index, currentTarget)}
            >
              <AppImage src={previewOf(image)} width={imageSize} height={imageSize} radius={8} />
            </button>
            <button
              type="button"
              className={styles.remove}
              aria-label={`删除第${index + 1}张图片`}
              onClick={() => model.removeAnswerImage(questionId, image)}
            >
              <img src={removeUrl} width={20} height={20} alt="" />
            </button>
          </div>
        ))}
      </div>
    </>
  );
}
