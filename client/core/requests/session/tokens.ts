import type { TokenSet } from '#contract/people/session.ts';
import { createQueue } from '../../async.ts';
import { getServerTime } from '../../time/serverTime.ts';
import { announceUser, forgetUser, setPageUser } from './signedInUser.ts';
import { clearRefreshToken, writeRefreshToken } from './tokenStorage.ts';

/** The short-lived token that is sent with every request. Never stored. */
let accessToken: string | null = null;
/** In milliseconds since 1970, by the server's clock. 0 without a token. */
let expiresAt = 0;

export const getAccessToken = () => accessToken;

export function setAccessToken(token: string | null, expiry = 0): void {
  accessToken = token;
  expiresAt = token === null ? 0 : expiry;
}

/** True if the token lasts long enough for a hub to connect with it. */
export const hasFreshAccessToken = () => accessToken !== null && expiresAt - getServerTime() > 30_000;

/**
 * Increases with every sign-in, sign-out and refused refresh. Anything that started under an earlier generation must not
 * store, delete or report anything.
 */
let sessionGeneration = 0;

export const getSessionGeneration = () => sessionGeneration;

export function startNextGeneration(): number {
  sessionGeneration += 1;
  return sessionGeneration;
}

/** Runs all writes and deletions of the stored refresh token one after the other. */
const enqueue = createQueue();

/** Stores a session's tokens, and its user if the session is new. Returns false if that session is over. */
export function storeTokenSet(tokens: TokenSet, generation: number, newUserId?: string): Promise<boolean> {
  return enqueue(async () => {
    if (generation !== sessionGeneration) return false;
    if (newUserId !== undefined) announceUser(newUserId);
    await writeRefreshToken(tokens.refreshToken);
    if (generation !== sessionGeneration) return false;
    if (newUserId !== undefined) setPageUser(newUserId);
    setAccessToken(tokens.accessToken, Date.parse(tokens.accessTokenExpiresAt));
    return true;
  });
}

/** Deletes the stored refresh token, unless a newer session has started. */
export function forgetRefreshToken(generation: number): Promise<void> {
  return enqueue(async () => {
    if (generation !== sessionGeneration) return;
    await clearRefreshToken();
    forgetUser();
  });
}
