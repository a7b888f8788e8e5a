import { accountEndpoints } from '#contract/people/account.ts';
import { type AuthResult, type GoogleInviteAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { createLatestCheck, ignoreFailure } from '../../async.ts';
import { API_BASE } from '../../platform/origins.ts';
import { getEndpointCall } from '../endpointCall.ts';
import { fetchAnswer } from '../fetchAnswer.ts';
import { makeApi } from '../makeApi.ts';
import { connectionToken, hasSession, tryRefresh, withoutRefresh } from './refresh.ts';
import { readRefreshToken, readTrustedDeviceToken, writeTrustedDeviceToken } from './tokenStorage.ts';
import {
  forgetRefreshToken,
  getAccessToken,
  setAccessToken,
  startNextGeneration,
  storeTokenSet,
} from './tokens.ts';

const { login, completeMfaLogin, verifyRegistration, redeemInvite, googleComplete, googleSignup, ...others } =
  makeApi(sessionEndpoints);

/** Sends a last request, which continues after the page has reloaded. */
function sendLast({ path, options }: ReturnType<typeof getEndpointCall>, accessToken: string | null): void {
  const headers = { ...options.headers, ...(accessToken && { Authorization: `Bearer ${accessToken}` }) };
  const sent = fetchAnswer(API_BASE + path, { ...options, headers, keepalive: true });
  void ignoreFailure(sent, 'this device has already deleted the session');
}

/** Thrown if the user has left this sign-in for something else. */
export const SIGN_IN_ABANDONED = new Error('The user has left this sign-in.');

const startSignIn = createLatestCheck();

/** Stores the tokens if the response starts a session. Rejects if the user has left this sign-in in the meantime. */
async function openSession<Answer extends AuthResult | GoogleInviteAnswer>(
  ask: () => Promise<Answer>,
): Promise<Answer> {
  const isAwaited = startSignIn();
  const answer = await ask().catch(failure => {
    throw isAwaited() ? failure : SIGN_IN_ABANDONED;
  });
  const isSession = 'accessToken' in answer;
  if (!isAwaited()) {
    if (isSession) void ignoreFailure(others.logout(answer.refreshToken), 'its tokens were never stored');
    throw SIGN_IN_ABANDONED;
  }
  if (isSession) {
    await storeTokenSet(answer, startNextGeneration(), answer.user.id);
    if (answer.trustedDeviceToken)
      await writeTrustedDeviceToken(answer.trustedDeviceToken, answer.user.userName);
  }
  return answer;
}

export const sessionCalls = {
  login: (userName: string, password: string) =>
    openSession(async () => login(userName, password, await readTrustedDeviceToken(userName))),
  completeMfaLogin: (...details: Parameters<typeof completeMfaLogin>) =>
    openSession(() => completeMfaLogin(...details)),
  verifyRegistration: (...details: Parameters<typeof verifyRegistration>) =>
    openSession(() => verifyRegistration(...details)),
  redeemInvite: (...details: Parameters<typeof redeemInvite>) => openSession(() => redeemInvite(...details)),
  googleComplete: (state: string, code: string) =>
    openSession(async () => googleComplete(state, code, await readTrustedDeviceToken())),
  googleSignup: (...details: Parameters<typeof googleSignup>) => openSession(() => googleSignup(...details)),
  /** Ignores the response to the current sign-in. */
  leaveSignIn: () => void startSignIn(),

  googleEnabled: () =>
    others.googleConfig().then(
      ({ enabled }) => enabled,
      () => false,
    ),
  /** The URL to open in the system's browser. With `app`, the user returns to the desktop app afterwards. */
  googleStartUrl: (state: string, app = false) =>
    `${API_BASE}/api/auth/google/start?${new URLSearchParams({ state, ...(app && { app: '1' }) })}`,

  /**
   * Ends the session on this device, and then on the server. This works even if the device is offline or the window closes
   * in the meantime. `pushEnded` resolves to this device's push token, if it has one.
   */
  logout: (pushEnded: Promise<string | null> = Promise.resolve(null)): Promise<void> =>
    withoutRefresh(async () => {
      const generation = startNextGeneration();
      const accessToken = getAccessToken();
      setAccessToken(null);
      const refreshToken = await readRefreshToken().catch(() => null);
      await ignoreFailure(forgetRefreshToken(generation), 'the server ends that session');
      const pushToken = await pushEnded;
      if (pushToken) sendLast(getEndpointCall(accountEndpoints.removePushToken, [pushToken]), accessToken);
      if (refreshToken) sendLast(getEndpointCall(sessionEndpoints.logout, [refreshToken]), null);
    }),

  tryRefresh,
  connectionToken,
  hasSession,
};
