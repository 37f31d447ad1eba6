/*
 * Words the success toast as a renewal if the loaded offer had an end.
 */
import { showTextToast } from '#/widgets/toast/toasts';
import type { ProfessionalPurchaseSelection } from './ProfessionalPurchaseSelection';

export const tellPurchase = ({ viewState }: ProfessionalPurchaseSelection) =>
  showTextToast(viewState.data?.endsAt ? '续费成功' : '专业版已开通');
