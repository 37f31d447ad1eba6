import { ClipboardList } from 'lucide-react';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';
import { openQuestionnaire } from '#/questionnaire/routes';
import { FormRow } from '#/widgets/row/FormRow';
import styles from './placeOrder.module.css';
import { SectionHeader } from './SectionHeader';

interface QuestionnaireSectionProps {
  questionnaireId: string;
  isAnswered: boolean;
  onAnswer: (questionnaire: Questionnaire) => void;
}

export function QuestionnaireSection({
  questionnaireId,
  isAnswered,
  onAnswer,
}: QuestionnaireSectionProps) {
  async function answer() {
    // There is no order yet, so the questionnaire returns the answers, and this page sends them later.
    const answered = await openQuestionnaire({ questionnaireId, participantId: '' });
    if (answered && answered !== true) onAnswer(answered);
  }

  return (
    <section className={styles.section}>
      <SectionHeader icon={<ClipboardList size={20} />} title="问卷信息" />
      <div className={styles.field}>
        <FormRow
          title="填写报名信息收集表"
          value={isAnswered && '已填写'}
          hint="去编辑"
          onClick={answer}
        />
      </div>
    </section>
  );
}
