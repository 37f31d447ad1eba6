/*
 * Exports elements keyed by headings, with merchant widgets in fixed states. The photo tiles read
 * from a small model built here, and the button and dialog examples take constants.
 */
import { confirmPapers } from '#/merchant/becoming/MerchantConfirmDialog';
import { IdCardTiles, MerchantPhotoTile } from '#/merchant/becoming/MerchantPhotoTile';
import type { PhotoName } from '#/merchant/becoming/papers';
import { SubmitButton } from '#/merchant/becoming/SubmitButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import { pictures } from './samples';

/**
 * The returned model ignores which photo is asked for, so all tiles sharing it look the same.
 * Without arguments src is undefined, which gives the state before a photo is chosen. Picking only
 * shows the photo's name in a toast, so the tile stays as it was.
 */
const showing = (src?: string, isUploading = false) => ({
  showPhoto: () => ({ src, isUploading }),
  pickPhoto: async (name: PhotoName) => showTextToast(name),
});

const rows = [
  { label: '企业名称', value: '杭州西湖桨板体育文化发展有限公司西溪湿地分公司' },
  { label: '对公银行卡', value: '33050161472700000123' },
];

export const examples = {
  'MerchantPhotoTile: nothing yet': (
    <>
      <IdCardTiles model={showing()} />
      <MerchantPhotoTile name="license" model={showing()} />
    </>
  ),
  'MerchantPhotoTile: on its way': <IdCardTiles model={showing(pictures.wide, true)} />,
  'MerchantPhotoTile: there': <IdCardTiles model={showing(pictures.wide)} />,
  'SubmitButton: with something missing, ready': (
    <>
      <SubmitButton isComplete={false} onClick={async () => showTextToast('请填写本人姓名')} />
      <SubmitButton isComplete onClick={async () => {}} />
    </>
  ),
  MerchantConfirmDialog: <PillButton onClick={() => confirmPapers(rows)}>确认信息</PillButton>,
};
