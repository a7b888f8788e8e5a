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

/** Sends a last request that outlives the page, which is about to reload. */
function tellLast({ path, options }: ReturnType<typeof getEndpointCall>, accessToken: string | null): void {
  const headers = { ...options.headers, ...(accessToken && { Authorization: `Bearer ${accessToken}` }) };
  const told = fetchAnswer(API_BASE + path, { ...options, headers, keepalive: true });
  void ignoreFailure(told, 'nobody holds that session any more');
}

/** The failure of a sign-in that the person has left for something else. */
export const SIGN_IN_ABANDONED = new Error('The person did not wait for this sign-in.');

const beginOpening = createLatestCheck();

/** Keeps the tokens of an answer that opens a session. Every answer is passed on as it is, unless nobody waits for it. */
async function open<Answer extends AuthResult | GoogleInviteAnswer>(
  ask: () => Promise<Answer>,
): Promise<Answer> {
  const isAwaited = beginOpening();
  const answer = await ask().catch(failure => {
    throw isAwaited() ? failure : SIGN_IN_ABANDONED;
  });
  const isOpened = 'accessToken' in answer;
  if (!isAwaited()) {
    if (isOpened) void ignoreFailure(others.logout(answer.refreshToken), 'nobody holds its tokens');
    throw SIGN_IN_ABANDONED;
  }
  if (isOpened) {
    await storeTokenSet(answer, startNextGeneration(), answer.user.id);
    if (answer.trustedDeviceToken)
      await writeTrustedDeviceToken(answer.trustedDeviceToken, answer.user.userName);
  }
  return answer;
}

/** The calls that open, keep and close the session. */
export const sessionCalls = {
  login: (userName: string, password: string) =>
    open(async () => login(userName, password, await readTrustedDeviceToken(userName))),
  completeMfaLogin: (...details: Parameters<typeof completeMfaLogin>) =>
    open(() => completeMfaLogin(...details)),
  verifyRegistration: (...details: Parameters<typeof verifyRegistration>) =>
    open(() => verifyRegistration(...details)),
  redeemInvite: (...details: Parameters<typeof redeemInvite>) => open(() => redeemInvite(...details)),
  googleComplete: (state: string, code: string) =>
    open(async () => googleComplete(state, code, await readTrustedDeviceToken())),
  googleSignup: (...details: Parameters<typeof googleSignup>) => open(() => googleSignup(...details)),
  /** The answer to the sign-in under way is ignored. */
  leaveSignIn: () => void beginOpening(),

  googleEnabled: () =>
    others.googleConfig().then(
      ({ enabled }) => enabled,
      () => false,
    ),
  /** Opened in the system's browser; `app` brings the user back into the desktop app. */
  googleStartUrl: (state: string, app = false) =>
    `${API_BASE}/api/auth/google/start?${new URLSearchParams({ state, ...(app && { app: '1' }) })}`,

  /**
   * Ends the session here, and then tells the server. Closing the window meanwhile, or having no connection, changes
   * nothing of that. `pushEnded` gives the text by which the server knows this device, if it pushes to it.
   */
  logout: (pushEnded: Promise<string | null> = Promise.resolve(null)): Promise<void> =>
    withoutRefresh(async () => {
      const generation = startNextGeneration();
      const accessToken = getAccessToken();
      setAccessToken(null);
      const refreshToken = await readRefreshToken().catch(() => null);
      await ignoreFailure(forgetRefreshToken(generation), 'the server ends that session');
      const pushToken = await pushEnded;
      if (pushToken) tellLast(getEndpointCall(accountEndpoints.removePushToken, [pushToken]), accessToken);
      if (refreshToken) tellLast(getEndpointCall(sessionEndpoints.logout, [refreshToken]), null);
    }),

  tryRefresh,
  connectionToken,
  hasSession,
};
