/*
 * Logs the page in to the sandbox backend once and shares the outcome with all callers. Importing
 * the module registers a profile store; the first call to logInToSandbox starts the login, and the
 * hook tells widgets when it is done.
 */
import { useEffect, useState } from 'react';
import { authClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { type LoginResponse, SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import { registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';

// This store keeps nothing: a read gives undefined even after a write.
registerService(UserProfileStore, {
  getCurrentUserProfile: () => undefined,
  setCurrentUserProfile: async () => {},
  clearCurrentUserProfile: async () => {},
});

/**
 * Holds the promise, not the response, so that calls made while the login is still running join it
 * instead of starting another.
 */
let login: Promise<LoginResponse> | undefined;

/** For widgets that call the backend: the sandbox answers only logged-in users. */
export function logInToSandbox(): Promise<LoginResponse> {
  login ??= logIn();
  return login;
}

/** For widgets that call the backend when they mount: render them when this is true. */
export function useSandboxLogin(): boolean {
  const [isLoggedIn, setIsLoggedIn] = useState(false);
  // Even if the login finished long ago, the first render returns false, because a then callback
  // runs later.
  useEffect(() => {
    logInToSandbox().then(() => setIsLoggedIn(true));
  }, []);
  return isLoggedIn;
}

async function logIn(): Promise<LoginResponse> {
  // The API address must be set before the two calls below, which depend on it.
  requestContext.initRequestContext(`${location.origin}/api/`);
  const type = SmsVerificationType.REGISTER_LOGIN;
  const { challengeToken } = await authClient().callGetSMSVerificationCode({
    cellphone: '13800000000',
    type,
  });
  // The challenge token ties this call to the code requested above, so the order is fixed.
  const loginResponse = await authClient().callLogin({
    choice: { case: 'sms', value: { challengeToken, verifyCode: '1234' } },
  });
  const { sessionId: token } = loginResponse;
  requestContext.setApiToken(token);
  // The cast covers an object with just these two members; reading another member of AppSession
  // gives undefined.
  registerService(AppSession, { token, loginResponse } as AppSession);
  return loginResponse;
}
