import { accountEndpoints } from '#contract/people/account.ts';
import { type AuthResult, type GoogleInviteAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { ignoreFailure } from '../../async.ts';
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

/** Removes keys without a value, because the keys show which kind of response it is. */
const dropEmptyKeys = <Answer extends object>(answer: Answer) =>
  Object.fromEntries(Object.entries(answer).filter(([, value]) => value)) as Answer;

/** Stores the tokens if the response starts a session. */
async function openSession<Answer extends AuthResult | GoogleInviteAnswer>(
  response: Promise<Answer>,
): Promise<Answer> {
  const answer = dropEmptyKeys(await response);
  if ('accessToken' in answer) {
    await storeTokenSet(answer, startNextGeneration(), answer.user.id);
    if (answer.trustedDeviceToken) await writeTrustedDeviceToken(answer.trustedDeviceToken);
  }
  return answer;
}

export const sessionCalls = {
  login: async (userName: string, password: string) =>
    openSession(login(userName, password, await readTrustedDeviceToken())),
  completeMfaLogin: (...details: Parameters<typeof completeMfaLogin>) =>
    openSession(completeMfaLogin(...details)),
  verifyRegistration: (...details: Parameters<typeof verifyRegistration>) =>
    openSession(verifyRegistration(...details)),
  redeemInvite: (...details: Parameters<typeof redeemInvite>) => openSession(redeemInvite(...details)),
  googleComplete: async (state: string, code: string) =>
    openSession(googleComplete(state, code, await readTrustedDeviceToken())),
  googleSignup: (...details: Parameters<typeof googleSignup>) => openSession(googleSignup(...details)),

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
      if (refreshToken) sendLast(getEndpointCall(sessionEndpoints.logout, [refreshToken]), accessToken);
    }),

  tryRefresh,
  connectionToken,
  hasSession,
};
