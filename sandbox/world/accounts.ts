import type { SmsVerificationType } from '#/proto/gen/peltra/auth_pb';

/** Records that only exist once people use the app. */

export interface Session {
  /** The token that every call carries. */
  id: string;
  personId: string;
  chatSignature: string;
}

export interface SmsChallenge {
  id: string;
  cellphone: string;
  type: SmsVerificationType;
  code: string;
  expiresAt: number;
}

/** A web page that waits until its code is scanned. */
export interface QrTicket {
  id: string;
  expiresAt: number;
  confirmedBy: string;
}

/** A WeChat account whose owner has just allowed the app to read it. */
export interface WeixinCode {
  id: string;
  nickname: string;
  avatar: string;
  expiresAt: number;
  /** The person who has bound it. */
  usedBy?: string;
}

export interface Upload {
  id: string;
  ownerId: string;
  /** A secret of the signed URL, which is valid for one upload. */
  key: string;
  expiresAt: number;
  contentType: string;
  contentLength: number;
  contentMd5: string;
  isStored: boolean;
  width: number;
  height: number;
}
