/*
 * Shows the refund policy and lets the organiser attach a questionnaire to the campaign. The
 * questionnaire is written on a page of its own, and its result arrives either through the awaited
 * call or through useLateResult; both lead to takeQuestions, which puts it into the draft. Where
 * the mode locks the questionnaire, the row gets the reason and the delete button is left out.
 */
import { ClipboardList, X } from 'lucide-react';
import { useLateResult } from '#/navigation/pageHooks';
import {
  type CreatedQuestionnaire,
  openQuestionnaireEditor,
  questionnaireEditorRoute,
} from '#/questionnaire/routes';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import type { EditorViewModel } from '../EditorViewModel';
import { isLocked } from '../groups/gates';
import { lockedText, passGate } from '../groups/passGate';
import { RefundPolicyRow } from '../groups/RefundPolicyRow';
import styles from './editor.module.css';

/** The refund rule and the questionnaire, which all groups share. */
export function CampaignRules({ model }: { model: EditorViewModel }) {
  const { mode, draft } = model.state;
  const { questionnaireId, requireQuestionnaire: isPrerequisite } = draft;
  const isFixed = isLocked('questionnaire', mode);

  // Sets the id and the flag in one change. The delete button resets both as well, so that the
  // flag doesn't outlive its questionnaire.
  const takeQuestions = (created: CreatedQuestionnaire) =>
    model.changeDraft({
      questionnaireId: created.questionnaireId,
      requireQuestionnaire: created.isPrerequisite,
    });
  // Takes a result that doesn't come back through the await in writeQuestions.
  useLateResult(questionnaireEditorRoute, takeQuestions);

  async function writeQuestions() {
    // Passes no group, because the questionnaire belongs to the whole campaign.
    if (!(await passGate(model, 'questionnaire'))) return;
    const { draftName: campaignDraft } = model;
    const args = { isPrerequisite, questionnaireId, campaignDraft };
    const created = await openQuestionnaireEditor(args);
    // Coming back without a result keeps the questionnaire that the draft already has.
    if (created) takeQuestions(created);
  }

  return (
    <FormSection hasLines>
      <RefundPolicyRow model={model} />
      <FormRow
        title="问卷收集"
        hint="选填"
        onClick={writeQuestions}
        lockedReason={isFixed ? lockedText : undefined}
      />
      {questionnaireId && (
        <div className={styles.questionnaire}>
          <ClipboardList size={20} aria-hidden />
          <span>默认报名信息收集表</span>
          {!isFixed && (
            <button
              type="button"
              aria-label="删除问卷"
              onClick={() =>
                model.changeDraft({ questionnaireId: undefined, requireQuestionnaire: false })
              }
            >
              <X size={16} aria-hidden />
            </button>
          )}
        </div>
      )}
    </FormSection>
  );
}
