import { create } from '@bufbuild/protobuf';
import { authClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import {
  GetSMSVerificationCodeRequestSchema,
  LoginRequestSchema,
  type LoginResponse,
  SmsVerificationType,
} from '#/proto/gen/peltra/auth_pb';

/** For widgets that call the backend: the sandbox answers only somebody who is logged in. */
export async function logInToSandbox(): Promise<LoginResponse> {
  requestContext.initRequestContext(`${location.origin}/api/`, () => {});
  const type = SmsVerificationType.REGISTER_LOGIN;
  const { challengeToken } = await authClient().callGetSMSVerificationCode(
    create(GetSMSVerificationCodeRequestSchema, { cellphone: '13800000000', type }),
  );
  const login = await authClient().callLogin(
    create(LoginRequestSchema, {
      choice: { case: 'sms', value: { challengeToken, verifyCode: '1234' } },
    }),
  );
  requestContext.setApiToken(login.sessionId);
  return login;
}
