/*
 * Opens two bottom sheets around the same `IdentityForm`. One sends the entered document to the
 * backend, the other hands it to a callback of its caller. The form gets its wording and its
 * `send` as props, so the sheets differ only in texts, title and what a submit does.
 */
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { IdentityForm, type IdentityFormTexts } from './IdentityForm';
import type { IdentityDocument } from './identityInput';

const addingTexts: IdentityFormTexts = {
  hints: { name: '请填写姓名', number: { idCard: '请填写身份证号', passport: '请填写护照号' } },
  missing: {
    name: { idCard: '请输入姓名', passport: '请输入姓名' },
    number: { idCard: '请输入身份证号', passport: '请输入护照号' },
  },
  birthday: '生日',
  submit: '确定',
  done: '创建成功',
};

/**
 * Unlike the texts for adding, the message for a missing name depends on the document here: with a
 * passport, it asks for the name in the passport.
 */
const claimingTexts: IdentityFormTexts = {
  hints: {
    name: '填写真实姓名',
    number: { idCard: '身份证号不要填错哦', passport: '护照号不要填错哦' },
  },
  missing: {
    name: { idCard: '请输入真实姓名', passport: '请输入真实护照姓名' },
    number: { idCard: '请输入有效的身份证号', passport: '请输入有效护照号' },
  },
  birthday: '出生日期',
  submit: '领取保障',
  done: '领取成功',
};

/**
 * Shared by both sheets, because they hold the same form.
 */
const height = 520;

/** Resolves when the sheet closes. The person may be stored even if the response was lost. */
export const showAddIdentitySheet = () =>
  showAppBottomSheet<void>(
    <IdentityForm
      texts={addingTexts}
      send={(choice) =>
        peltraClient().callAddIdentityInfo({ choice }, { timeoutMs: onceOnlyTimeoutMs })
      }
    />,
    { title: '新增报名人身份信息', height },
  );

/** Insures the person of the form. Resolves when the sheet closes. */
export const showClaimantSheet = (insure: (choice: IdentityDocument) => Promise<void>) =>
  showAppBottomSheet<void>(<IdentityForm texts={claimingTexts} send={insure} />, {
    title: '领取人身份信息',
    height,
  });
