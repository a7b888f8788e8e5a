import { type AuthResult, type GoogleInviteAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { ignoreFailure, latestOnly, within } from '../async.ts';
import { API_BASE } from '../platform/origins.ts';
import { makeApi } from './makeApi.ts';
import { connectionToken, hasSession, tryRefresh, withoutRefresh } from './refresh.ts';
import { readRefreshToken, readTrustedDeviceToken, writeTrustedDeviceToken } from './tokenStorage.ts';
import {
  currentGeneration,
  forgetRefreshToken,
  nextGeneration,
  setAccessToken,
  storeTokenSet,
} from './tokens.ts';

const { login, completeMfaLogin, verifyRegistration, redeemInvite, googleComplete, googleSignup, ...others } =
  makeApi(sessionEndpoints);

/** Nobody waits longer than this to be signed out. */
const TELL_WITHIN_MS = 5_000;

/** How a sign-in ends that the person has left for something else. */
export const SIGN_IN_LEFT = new Error('The person did not wait for this sign-in.');

const beginOpening = latestOnly();

/** Keeps the tokens of an answer that opens a session. Every answer is passed on as it is, unless nobody waits for it. */
async function open<Answer extends AuthResult | GoogleInviteAnswer>(
  ask: () => Promise<Answer>,
): Promise<Answer> {
  const isAwaited = beginOpening();
  const answer = await ask().catch(failure => {
    throw isAwaited() ? failure : SIGN_IN_LEFT;
  });
  const isOpened = 'accessToken' in answer;
  if (!isAwaited()) {
    if (isOpened) void ignoreFailure(others.logout(answer.refreshToken), 'nobody holds its tokens');
    throw SIGN_IN_LEFT;
  }
  if (isOpened) {
    await storeTokenSet(answer, nextGeneration(), answer.user.id);
    if (answer.trustedDeviceToken) await writeTrustedDeviceToken(answer.trustedDeviceToken);
  }
  return answer;
}

/** The calls that open, keep and close the session. */
export const sessionCalls = {
  login: (userName: string, password: string) =>
    open(async () => login(userName, password, await readTrustedDeviceToken())),
  completeMfaLogin: (...details: Parameters<typeof completeMfaLogin>) =>
    open(() => completeMfaLogin(...details)),
  verifyRegistration: (...details: Parameters<typeof verifyRegistration>) =>
    open(() => verifyRegistration(...details)),
  redeemInvite: (...details: Parameters<typeof redeemInvite>) => open(() => redeemInvite(...details)),
  googleComplete: (state: string, code: string) =>
    open(async () => googleComplete(state, code, await readTrustedDeviceToken())),
  googleSignup: (...details: Parameters<typeof googleSignup>) => open(() => googleSignup(...details)),
  /** The answer that is still to come signs nobody in. */
  leaveSignIn: () => void beginOpening(),

  googleEnabled: () =>
    others.googleConfig().then(
      ({ enabled }) => enabled,
      () => false,
    ),
  /** Opened in the system's browser; `app` brings the user back into the desktop app. */
  googleStartUrl: (state: string, app = false) =>
    `${API_BASE}/api/auth/google/start?${new URLSearchParams({ state, ...(app && { app: '1' }) })}`,

  /** Ends the session here even when the server cannot be told. */
  logout: (): Promise<void> =>
    withoutRefresh(async () => {
      const generation = nextGeneration();
      const refreshToken = await readRefreshToken();
      if (refreshToken) {
        const told = within(TELL_WITHIN_MS, others.logout(refreshToken));
        await ignoreFailure(told, 'the user leaves either way');
      }
      if (generation === currentGeneration()) setAccessToken(null);
      await forgetRefreshToken(generation);
    }),

  tryRefresh,
  connectionToken,
  hasSession,
};
