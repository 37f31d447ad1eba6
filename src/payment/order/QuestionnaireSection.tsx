/*
 * Renders the row that leads to the questionnaire and, when the person comes back to the page,
 * hands the submitted answers to the parent. It keeps no state: the answers go up through
 * `onAnswer`, and the parent's `isAnswered` decides whether the row says 已填写.
 */
import { ClipboardList } from 'lucide-react';
import { usePageReturn } from '#/navigation/pageHooks';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';
import { openQuestionnaire } from '#/questionnaire/routes';
import { AnswerDraft } from '#/questionnaire/shared/AnswerDraft';
import { FormRow } from '#/widgets/row/FormRow';
import styles from './placeOrder.module.css';
import { SectionHeader } from './SectionHeader';

interface QuestionnaireSectionProps {
  questionnaireId: string;
  isAnswered: boolean;
  /** Called with undefined after a correction that isn't submitted: the order must not get the old answers. */
  onAnswer: (questionnaire: Questionnaire | undefined) => void;
}

export function QuestionnaireSection({
  questionnaireId,
  isAnswered,
  onAnswer,
}: QuestionnaireSectionProps) {
  // The answers are read on return to the page, since the click below only opens the questionnaire
  // and passes no result on.
  usePageReturn(async () => onAnswer(await new AnswerDraft(questionnaireId, '').readSubmitted()));

  return (
    <section className={styles.section}>
      <SectionHeader icon={<ClipboardList size={20} />} title="问卷信息" />
      <div className={styles.field}>
        <FormRow
          title="填写报名信息收集表"
          value={isAnswered && '已填写'}
          hint="去编辑"
          onClick={() => openQuestionnaire({ questionnaireId, participantId: '' })}
        />
      </div>
    </section>
  );
}
