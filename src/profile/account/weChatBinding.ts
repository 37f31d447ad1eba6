/*
 * Keeps the flag for a bound WeChat account inside the login response, which exists twice: as an
 * object in the session and as JSON in the config database. Reading uses the stored one, while a
 * change marks both, so that the two agree.
 */
import { create } from '@bufbuild/protobuf';
import { getAuthConfig } from '#/data/stores/configDatabase';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  BindWeixinInfoSchema,
  type LoginResponse,
  LoginResponseSchema,
} from '#/proto/gen/peltra/auth_pb';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';

const readStoredLogin = () =>
  messageFromProtoJson(LoginResponseSchema, getAuthConfig().loginResponseJson);

/**
 * Without a stored login or binding info, the account counts as unbound.
 */
export function isWeChatBound(): boolean {
  return readStoredLogin()?.bindweixinInfo?.bindWeixin ?? false;
}

/** Changes the current session and the stored one. */
export async function setWeChatBound(isBound: boolean): Promise<void> {
  const { loginResponse } = getService(AppSession);
  if (loginResponse) mark(loginResponse, isBound);
  const stored = readStoredLogin();
  // With no stored login there is nothing to save, though the session has been marked already.
  if (!stored) return;
  mark(stored, isBound);
  const config = getAuthConfig();
  config.loginResponseJson = messageToProtoJson(LoginResponseSchema, stored);
  await config.save();
}

function mark(login: LoginResponse, isBound: boolean): void {
  // The nested message may be absent, so it is created before the flag is set.
  login.bindweixinInfo ??= create(BindWeixinInfoSchema);
  login.bindweixinInfo.bindWeixin = isBound;
}
