import { create } from '@bufbuild/protobuf';
import { authClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import {
  GetSMSVerificationCodeRequestSchema,
  LoginRequestSchema,
  type LoginResponse,
  SmsVerificationType,
} from '#/proto/gen/peltra/auth_pb';
import { registerService } from '#/services/locator';
import { AppSession } from '#/services/session';

let login: Promise<LoginResponse> | undefined;

/** For widgets that call the backend: the sandbox answers only somebody who is logged in. */
export function logInToSandbox(): Promise<LoginResponse> {
  login ??= logIn();
  return login;
}

async function logIn(): Promise<LoginResponse> {
  requestContext.initRequestContext(`${location.origin}/api/`, () => {});
  const type = SmsVerificationType.REGISTER_LOGIN;
  const { challengeToken } = await authClient().callGetSMSVerificationCode(
    create(GetSMSVerificationCodeRequestSchema, { cellphone: '13800000000', type }),
  );
  const loginResponse = await authClient().callLogin(
    create(LoginRequestSchema, {
      choice: { case: 'sms', value: { challengeToken, verifyCode: '1234' } },
    }),
  );
  const { sessionId: token } = loginResponse;
  requestContext.setApiToken(token);
  registerService(AppSession, { token, loginResponse } as AppSession);
  return loginResponse;
}
