import { sessionEndpoints, type TokenSet } from '#contract/people/session.ts';
import { ignoreFailure, singleFlight, wait } from '../../async.ts';
import { createListeners } from '../../listeners.ts';
import { API_BASE } from '../../platform/origins.ts';
import { withWindowLock } from '../../platform/windowLock.ts';
import { parseStored } from '../../storage/storage.ts';
import { getEndpointCall } from '../endpointCall.ts';
import { Failure, UNREACHABLE_TEXT } from '../failure.ts';
import { fetchAnswer } from '../fetchAnswer.ts';
import { getSessionEndReason, isUserReplaced, saveSessionEndReason } from './signedInUser.ts';
import { readRefreshToken } from './tokenStorage.ts';
import {
  forgetRefreshToken,
  getAccessToken,
  getSessionGeneration,
  hasFreshAccessToken,
  setAccessToken,
  startNextGeneration,
  storeTokenSet,
} from './tokens.ts';

export const SESSION_EXPIRED = 'Your session expired. Please sign in again.';

const sessionExpired = createListeners();

/** Calls back when the server has ended the session. Returns a function that unsubscribes. */
export const subscribeSessionExpired = sessionExpired.add;

const userReplaced = createListeners<[reason: string | null]>();

/**
 * Calls back when this page's user was signed out in another window, or someone else signed in there. `reason` is only set
 * if the server has ended the session.
 */
export const subscribeUserReplaced = userReplaced.add;

/** Checks if this page's user is still signed in on this device. If not, ends the session of this page. */
export async function checkUser(): Promise<void> {
  if (isUserReplaced(await readRefreshToken())) handleUserReplaced();
}

/** This page gets no more tokens, because it would act as another user. */
function handleUserReplaced(): void {
  startNextGeneration();
  setAccessToken(null);
  userReplaced.emit(getSessionEndReason());
}

/** True if a session is stored on this device. */
export const hasSession = async () => Boolean(await readRefreshToken());

/**
 * A refresh token works only once. If two windows refresh at the same moment, one of them waits here and then
 * finds the other's new token.
 */
const refreshOnce = singleFlight(() => {
  const generation = getSessionGeneration();
  return withWindowLock('refresh', 40_000, () => refresh(generation));
});

let isSigningOut = false;

/** Runs a step of signing out. A request that is refused in the meantime must neither renew the session nor expire it. */
export async function withoutRefresh(step: () => Promise<void>): Promise<void> {
  isSigningOut = true;
  try {
    await step();
  } finally {
    isSigningOut = false;
  }
}

/** Maximum time that requests wait for a new token. The exchange continues, and later requests wait for the same one. */
const MAX_WAIT_MS = 8_000;

/** Exchanges the stored refresh token for new tokens. Returns true if there is a valid access token afterwards. */
export async function tryRefresh(): Promise<boolean> {
  if (isSigningOut) return false;
  return Promise.race([refreshOnce(), wait(MAX_WAIT_MS).then(() => false)]);
}

/**
 * Call this after a 401. Returns true if there is a newer token than the refused one, so that the request can be repeated.
 * Returns false if the session is over. Rejects if the session can't be renewed now but isn't over, because the 401 says
 * nothing about the request itself.
 */
export async function renewToken(refused: string | null): Promise<boolean> {
  const held = getAccessToken();
  if ((held !== null && held !== refused) || (await tryRefresh())) return true;
  if (refused !== null && getAccessToken() === refused) throw new Failure('unsent', UNREACHABLE_TEXT);
  return false;
}

/** Returns the token for a connection to a hub, or an empty text if the session can't be renewed. */
export async function connectionToken(): Promise<string> {
  if (hasFreshAccessToken() || (await tryRefresh())) return getAccessToken() ?? '';
  return '';
}

async function refresh(generation: number): Promise<boolean> {
  const sent = await readRefreshToken();
  if (generation !== getSessionGeneration()) return false;
  if (isUserReplaced(sent)) handleUserReplaced();
  if (!sent || generation !== getSessionGeneration()) return false;

  const answer = await exchange(sent);
  const isRefused = answer?.status === 400 || answer?.status === 401;
  if (!answer?.ok && !isRefused) return false;

  if (isRefused && (await hasNewToken(sent))) return refresh(generation);
  // In the meantime, the user may have signed in or out, here or in another window.
  if ((await readRefreshToken()) !== sent || generation !== getSessionGeneration()) return false;
  if (answer.ok) {
    const tokens = parseTokens(answer.body);
    return tokens !== null && storeTokenSet(tokens, generation);
  }
  await expireSession();
  return false;
}

/**
 * True if another window has already used this token. The new token that it has stored may appear here a moment later.
 * Without waiting for that, the slower window would sign out all of them.
 */
async function hasNewToken(sent: string): Promise<boolean> {
  for (let check = 0; check < 20; check += 1) {
    if ((await readRefreshToken()) !== sent) return true;
    await wait(50);
  }
  return false;
}

/**
 * Returns null if there are no tokens. A proxy may have answered instead of the server, and the
 * stored token must survive that.
 */
function parseTokens(body: string): TokenSet | null {
  const answer = Object(parseStored(body));
  return typeof answer.refreshToken === 'string' ? answer : null;
}

/** Returns null if the server could not be reached in time. */
async function exchange(refreshToken: string) {
  const { path, options } = getEndpointCall(sessionEndpoints.refresh, [refreshToken]);
  try {
    return await fetchAnswer(API_BASE + path, options);
  } catch {
    return null;
  }
}

async function expireSession(): Promise<void> {
  const generation = startNextGeneration();
  setAccessToken(null);
  // Without a reason, the other windows would think that the user has signed out, and delete the drafts.
  saveSessionEndReason(SESSION_EXPIRED);
  await ignoreFailure(forgetRefreshToken(generation), 'the server refuses that token anyway');
  if (generation === getSessionGeneration()) sessionExpired.emit();
}
