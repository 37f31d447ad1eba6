import type { SmsVerificationType } from '#/proto/gen/peltra/auth_pb';

/** What only comes into being while people use the app. */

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

/** A web page that waits for somebody to scan its code. */
export interface QrTicket {
  id: string;
  expiresAt: number;
  confirmedBy: string;
}

/** Stands for a WeChat account whose owner has just let the app know it. */
export interface WeixinCode {
  id: string;
  nickname: string;
  avatar: string;
  expiresAt: number;
}

export interface Upload {
  id: string;
  ownerId: string;
  /** Whoever knows it may send the file, once. */
  key: string;
  expiresAt: number;
  contentType: string;
  contentLength: number;
  contentMd5: string;
  isStored: boolean;
  width: number;
  height: number;
}
