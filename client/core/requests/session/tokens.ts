import type { TokenSet } from '#contract/people/session.ts';
import { createQueue } from '../../async.ts';
import { getServerTime } from '../../time/serverTime.ts';
import { announceUser, forgetUser, setPageUser } from './signedInUser.ts';
import { clearRefreshToken, writeRefreshToken } from './tokenStorage.ts';

/** The short-lived token that goes with every request. It is never stored. */
let accessToken: string | null = null;
/** In ms since the epoch, by the server's clock; 0 without a token. */
let expiresAt = 0;

export const getAccessToken = () => accessToken;

export function setAccessToken(token: string | null, expiry = 0): void {
  accessToken = token;
  expiresAt = token === null ? 0 : expiry;
}

/** It must last long enough for a hub to connect with it. */
export const hasFreshAccessToken = () => accessToken !== null && expiresAt - getServerTime() > 30_000;

/**
 * Rises with every sign-in, sign-out and refused refresh. What began under an older generation stores nothing,
 * deletes nothing and tells nobody.
 */
let sessionGeneration = 0;

export const getSessionGeneration = () => sessionGeneration;

export function startNextGeneration(): number {
  sessionGeneration += 1;
  return sessionGeneration;
}

/** Every write and deletion of the stored refresh token. */
const withTokenLock = createQueue();

/** Keeps a session's tokens, and whose they are when it is new. Gives false when that session is over. */
export function storeTokenSet(tokens: TokenSet, generation: number, newUserId?: string): Promise<boolean> {
  return withTokenLock(async () => {
    if (generation !== sessionGeneration) return false;
    if (newUserId !== undefined) announceUser(newUserId);
    await writeRefreshToken(tokens.refreshToken);
    if (generation !== sessionGeneration) return false;
    if (newUserId !== undefined) setPageUser(newUserId);
    setAccessToken(tokens.accessToken, Date.parse(tokens.accessTokenExpiresAt));
    return true;
  });
}

/** Deletes the stored refresh token, unless a newer session has begun. */
export function forgetRefreshToken(generation: number): Promise<void> {
  return withTokenLock(async () => {
    if (generation !== sessionGeneration) return;
    await clearRefreshToken();
    forgetUser();
  });
}
