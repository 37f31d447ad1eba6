/*
 * Edits one question in place: its words, its choices if it has any, and its removal. Nothing is
 * kept here; the changes go to the view model as functions that edit the current `choice`.
 * Official questions show fixed text, but can still be removed. Before a removal, the height of
 * the page is held so that the content doesn't jump under the finger.
 */
import { CircleMinus, Plus } from 'lucide-react';
import { type MouseEvent, useEffect, useRef } from 'react';
import type { QuestionnaireField } from '#/proto/gen/questionnaire_pb';
import { WrappingField } from '#/widgets/input/WrappingField';
import { findScroller } from '#/widgets/list/scroller';
import { showTextToast } from '#/widgets/toast/toasts';
import { letterOfChoice } from '../shared/letterOfChoice';
import styles from './editing.module.css';
import type { QuestionnaireEditorViewModel } from './QuestionnaireEditorViewModel';
import { maxChoices, maxQuestionLength, minChoices, type QuestionKind } from './questions';

/**
 * Keyed by the case of `choice`, so a new kind of question doesn't compile until it has a name and
 * a hint here.
 */
const kinds: Record<QuestionKind, { name: string; hint: string }> = {
  text: { name: '文本', hint: '输入题目/50字以内' },
  singleChoice: { name: '单选', hint: '输入题目/50字以内' },
  imageQuestion: { name: '图片', hint: '输入选项/50字内' },
};

interface EditedQuestionCardProps {
  field: QuestionnaireField;
  index: number;
  model: QuestionnaireEditorViewModel;
}

/** The editor for one question. Questions of the platform can only be removed. */
export function EditedQuestionCard({ field, index, model }: EditedQuestionCardProps) {
  const { questionId, official, choice } = field;
  const card = useRef<HTMLElement>(null);
  const isAdded = questionId === model.addedQuestionId;

  // Runs when this card becomes the one just added: the user can type at once, and `nearest`
  // scrolls only as far as needed to show the card.
  useEffect(() => {
    if (!isAdded) return;
    card.current?.querySelector('textarea')?.focus();
    card.current?.scrollIntoView({ block: 'nearest' });
  }, [isAdded]);

  // Has to come after the hooks, since React needs the same hooks in each render.
  if (!choice.case) return null;
  const { name, hint } = kinds[choice.case];
  const title = `第${index + 1}题`;
  // Passes on an edit instead of a new value, so that the model decides which `choice` it is
  // applied to.
  const change = (edit: (choice: QuestionnaireField['choice']) => void) =>
    model.updateQuestionnaireQuestion(questionId, edit);

  return (
    <section ref={card} id={questionId} className={styles.card} aria-label={title}>
      <div className={styles.line}>
        <span className={styles.kind} data-kind={choice.case}>
          {name}
        </span>
        <Words
          name={title}
          hint={hint}
          isFixed={official}
          value={choice.value.question}
          onChange={(question) =>
            change(({ value }) => {
              if (value) value.question = question;
            })
          }
        />
        <RemoveButton
          name={`删除${title}`}
          onClick={() => model.deleteQuestionnaireQuestion(questionId)}
        />
      </div>
      {choice.case === 'singleChoice' && (
        <Choices
          title={title}
          isFixed={official}
          choices={choice.value.choices}
          onChange={(edit) =>
            change((changed) => {
              // The edit gets the `choice` from the model, whose type is open again, so the case
              // has to be checked once more inside the callback.
              if (changed.case === 'singleChoice') {
                changed.value.choices = edit(changed.value.choices);
              }
            })
          }
        />
      )}
    </section>
  );
}

interface ChoicesProps {
  title: string;
  isFixed: boolean;
  choices: readonly string[];
  onChange: (edit: (choices: string[]) => string[]) => void;
}

function Choices({ title, isFixed, choices, onChange }: ChoicesProps) {
  function add() {
    // The add button stays enabled at the limit, so that a tap can explain why nothing is added.
    if (choices.length >= maxChoices) showTextToast(`最多支持 ${maxChoices} 个选项`);
    else onChange((present) => [...present, '']);
  }

  return (
    <>
      {choices.map((choice, index) => {
        // Letters follow the position. After B is removed from A, B and C, the former C is shown
        // as B. As the letter is also the key, the row of B stays and takes over the text.
        const letter = letterOfChoice(index);
        const name = `${title}选项${letter}`;
        return (
          <div key={letter} className={styles.line}>
            <span className={styles.letter}>{letter}.</span>
            <Words
              name={name}
              hint="输入选项/50字以内"
              isFixed={isFixed}
              value={choice}
              onChange={(words) => onChange((present) => present.with(index, words))}
            />
            {!isFixed && choices.length > minChoices && (
              <RemoveButton
                // A new button for the next choice: a double tap must not remove two.
                key={choices.length}
                name={`删除${name}`}
                onClick={() => onChange((present) => present.toSpliced(index, 1))}
              />
            )}
          </div>
        );
      })}
      {!isFixed && (
        <button type="button" className={styles.addChoice} onClick={add}>
          <Plus size={20} aria-hidden />
          添加选项
        </button>
      )}
    </>
  );
}

interface WordsProps {
  name: string;
  hint: string;
  value: string;
  isFixed: boolean;
  onChange: (words: string) => void;
}

function Words({ name, hint, value, isFixed, onChange }: WordsProps) {
  // Fixed words are a plain paragraph, so they can't be focused or edited.
  if (isFixed) return <p className={styles.words}>{value}</p>;
  return (
    <WrappingField
      className={styles.words}
      aria-label={name}
      placeholder={hint}
      maxLength={maxQuestionLength}
      value={value}
      onChange={onChange}
    />
  );
}

function RemoveButton({ name, onClick }: { name: string; onClick: () => void }) {
  function remove({ currentTarget }: MouseEvent) {
    const content = currentTarget.closest<HTMLElement>(`.${styles.content}`);
    // Must run before `onClick`, while the content still has its height from before the removal.
    if (content) keepHeightInSight(content);
    onClick();
  }
  return (
    <button type="button" className={styles.remove} aria-label={name} onClick={remove}>
      <CircleMinus size={20} aria-hidden />
    </button>
  );
}

/**
 * Near its end, a page that got shorter would put the button above under the finger. The empty room at the end
 * disappears as the user scrolls up.
 */
function keepHeightInSight(content: HTMLElement): void {
  const scroller = findScroller(content);
  let height = content.offsetHeight;
  const keep = () => {
    // The height can only shrink. With content of 1500, a scroll position of 700 and a view of
    // 600, it becomes 1300; scrolling up to 500 makes it 1100, and scrolling down again doesn't
    // bring it back.
    height = Math.min(height, scroller.scrollTop + scroller.clientHeight);
    content.style.setProperty('--kept-height', `${height}px`);
  };
  // Sets the height once right away, since the removal follows before any scroll event.
  keep();
  // Assigned as a property, so the next removal replaces this handler instead of adding a second
  // one with an outdated height.
  scroller.onscroll = keep;
}
