import { type AuthResult, type GoogleInviteAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { ignoreFailure, within } from '../async.ts';
import { API_BASE } from '../origins.ts';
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

/** Keeps the tokens of an answer that opens a session. Every answer is passed on as it is. */
async function opened<Answer extends AuthResult | GoogleInviteAnswer>(answer: Answer): Promise<Answer> {
  if ('accessToken' in answer) {
    await storeTokenSet(answer, nextGeneration(), answer.user.id);
    if (answer.trustedDeviceToken) await writeTrustedDeviceToken(answer.trustedDeviceToken);
  }
  return answer;
}

/** The calls that open, keep and close the session. */
export const sessionCalls = {
  login: async (userName: string, password: string) =>
    opened(await login(userName, password, await readTrustedDeviceToken())),
  completeMfaLogin: async (challengeToken: string, code: string, trustDevice: boolean) =>
    opened(await completeMfaLogin(challengeToken, code, trustDevice)),
  verifyRegistration: async (token: string, code: string) => opened(await verifyRegistration(token, code)),
  redeemInvite: async (token: string, inviteCode: string) => opened(await redeemInvite(token, inviteCode)),
  googleComplete: async (state: string, code: string) =>
    opened(await googleComplete(state, code, await readTrustedDeviceToken())),
  googleSignup: async (state: string, inviteCode: string, userName: string, displayName: string) =>
    opened(await googleSignup(state, inviteCode, userName, displayName)),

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
