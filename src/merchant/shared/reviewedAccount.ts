/*
 * Sorts accounts by their status into open, refused or neither, and prepares the arguments for the
 * page about a refusal, with a general reason when the answer gives none.
 */
import type { GetMerchantInfoResponse } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import type { MerchantStatusPageArgs } from '../routes';

/**
 * Each of these counts as a failed review, whatever its name suggests.
 */
const refusals = [
  MerchantStatus.CERTIFICATED,
  MerchantStatus.REGISTERED,
  MerchantStatus.UPLOAD_PIC,
];

/** Money can only be withdrawn from an open account. */
export const isAccountOpen = (info: GetMerchantInfoResponse | undefined): boolean =>
  info?.merchantInfo?.status === MerchantStatus.NORMAL;

/**
 * A missing account or status counts as unspecified, which is neither refused nor open.
 */
export const isMerchantReviewFailed = (info: GetMerchantInfoResponse | undefined): boolean =>
  refusals.includes(info?.merchantInfo?.status ?? MerchantStatus.UNSPECIFIED);

/** The arguments for the page about a refused account. */
export const describeRefusal = (
  { merchantInfo, merchantType, failReason }: GetMerchantInfoResponse,
  source: string,
): MerchantStatusPageArgs => ({
  reason: failReason || '账户资料验证失败，请重新提交资料',
  source,
  isUploadPic: merchantInfo?.status === MerchantStatus.UPLOAD_PIC,
  merchantType,
});
