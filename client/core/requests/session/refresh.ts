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

const sessionExpired = createListeners<[reason: string | null]>();

/** Calls back when the server has ended the session, with its reason if it gives one. Gives the function that stops it. */
export const onSessionExpired = sessionExpired.add;

const overtaken = createListeners<[reason: string | null]>();

/** Calls back when another window has found this page's user signed out, with the server's reason, or somebody else in. */
export const subscribeUserReplaced = overtaken.add;

/** Looks whether this page's user is still the one who is signed in on this device. */
export async function checkUser(): Promise<void> {
  if (isUserReplaced(await readRefreshToken())) leave();
}

/** This page gets no token any more: it would act as another user. */
function leave(): void {
  startNextGeneration();
  setAccessToken(null);
  overtaken.call(getSessionEndReason());
}

/** Whether this device remembers a session. */
export const hasSession = async () => Boolean(await readRefreshToken());

/**
 * A refresh token can be spent once. Of two windows that refresh at the same moment, one waits here and then finds
 * the other's new token stored.
 */
const refreshOnce = singleFlight(() => {
  const generation = getSessionGeneration();
  return withWindowLock('refresh', 40_000, () => refresh(generation));
});

let isSigningOut = false;

/** For signing out: a request that is refused meanwhile must not renew the session, nor find that it has expired. */
export async function withoutRefresh(step: () => Promise<void>): Promise<void> {
  isSigningOut = true;
  try {
    await step();
  } finally {
    isSigningOut = false;
  }
}

/** Requests wait no longer than this for a new token. The exchange goes on, and later requests wait for the same one. */
const PATIENCE_MS = 8_000;

/** Exchanges the stored refresh token. Gives true when a fresh access token is now held. */
export async function tryRefresh(): Promise<boolean> {
  if (isSigningOut) return false;
  return Promise.race([refreshOnce(), wait(PATIENCE_MS).then(() => false)]);
}

/**
 * After a 401: gives true when another token than the refused one is now held, so that the request can be repeated, and
 * false when the session is over. Fails when it goes on but can't be renewed now: the 401 says nothing about the request
 * itself.
 */
export async function renewToken(refused: string | null): Promise<boolean> {
  const held = getAccessToken();
  if ((held !== null && held !== refused) || (await tryRefresh())) return true;
  if (refused !== null && getAccessToken() === refused) throw new Failure('unsent', UNREACHABLE_TEXT);
  return false;
}

/** The token to present to a hub; empty when the session cannot be refreshed. */
export async function connectionToken(): Promise<string> {
  if (hasFreshAccessToken() || (await tryRefresh())) return getAccessToken() ?? '';
  return '';
}

async function refresh(generation: number): Promise<boolean> {
  const sent = await readRefreshToken();
  if (generation !== getSessionGeneration()) return false;
  if (isUserReplaced(sent)) leave();
  if (!sent || generation !== getSessionGeneration()) return false;

  const answer = await exchange(sent);
  const isRefused = (answer?.status === 400 || answer?.status === 401) && isOfServer(answer.body);
  if (!answer?.ok && !isRefused) return false;

  if (isRefused && (await isReplaced(sent))) return refresh(generation);
  // The user may have signed in or out meanwhile, here or in another window.
  if ((await readRefreshToken()) !== sent || generation !== getSessionGeneration()) return false;
  if (answer.ok) {
    const tokens = tokensIn(answer.body);
    return tokens !== null && storeTokenSet(tokens, generation);
  }
  await expireSession(reasonIn(answer.body));
  return false;
}

/**
 * Whether another window had spent this token already. Browsers show a window what another one stores only after a
 * moment: without the wait, the slower window would sign them all out.
 */
async function isReplaced(sent: string): Promise<boolean> {
  for (let look = 0; look < 20; look += 1) {
    if ((await readRefreshToken()) !== sent) return true;
    await wait(50);
  }
  return false;
}

/** A proxy that answers in the server's place sends a page. An empty refusal counts, or a dead session would never end. */
const isOfServer = (body: string): boolean => body.trim() === '' || parseStored(body) !== undefined;

/** Null when there are none: a proxy may have answered in the server's place, and the stored token must survive that. */
function tokensIn(body: string): TokenSet | null {
  const answer = Object(parseStored(body));
  return typeof answer.refreshToken === 'string' ? answer : null;
}

/** The server takes a token again until the next one is used, so that a lost answer can be asked for once more. */
const EXCHANGE_AGAIN_AFTER_MS = 8_000;

/** Null when the server could not be reached in time. */
async function exchange(refreshToken: string) {
  const { path, options } = getEndpointCall(sessionEndpoints.refresh, [refreshToken]);
  try {
    return await fetchAnswer(API_BASE + path, options, { againAfterMs: EXCHANGE_AGAIN_AFTER_MS });
  } catch {
    return null;
  }
}

function reasonIn(body: string): string | null {
  const { reason } = Object(parseStored(body));
  return typeof reason === 'string' && reason !== '' ? reason : null;
}

async function expireSession(reason: string | null): Promise<void> {
  const generation = startNextGeneration();
  setAccessToken(null);
  // Without a reason, the other windows would take it for the user's own sign-out, and delete the drafts.
  saveSessionEndReason(reason ?? SESSION_EXPIRED);
  await ignoreFailure(forgetRefreshToken(generation), 'the server refuses that token anyway');
  if (generation === getSessionGeneration()) sessionExpired.call(reason);
}
