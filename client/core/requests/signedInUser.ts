import { readStored, writeStored } from '../storage.ts';

/**
 * Whose session this device holds, for all windows to see: written just before the session's tokens, removed just after
 * them. A session of an earlier version has no name beside it until a page has asked for it.
 */
const KEY = 'quorvel:signedInUser';

/** Whose page this is. Null until that is known, and where the platform keeps nothing. It outlasts the session. */
let pageUserId: string | null = null;

/** Somebody is about to be signed in here. */
export function announceUser(userId: string): void {
  pageUserId = null;
  writeStored(KEY, userId);
}

/** From now on this page speaks for that user only. */
export function belongTo(userId: string): void {
  writeStored(KEY, userId);
  pageUserId = readStored(KEY);
}

/** The session has ended, for every window. */
export const forgetUser = (): void => writeStored(KEY, null);

/** Whether this page's user has been signed out, or somebody else in. Takes the stored refresh token. */
export const isOvertaken = (refreshToken: string | null): boolean =>
  pageUserId !== null && (refreshToken === null || readStored(KEY) !== pageUserId);
