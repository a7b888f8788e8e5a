import { readStored, writeStored } from '../storage.ts';

/**
 * Whose session this device holds, for all windows to see: written just before the session's tokens, removed just after
 * them. A session of an earlier version has no name beside it until a page has asked for it.
 */
const KEY = 'quorvel:signedInUser';

/** Whose page this is; null until that is known, or when the platform keeps nothing. */
let pageUserId: string | null = null;

/** This page, and every window opened from now on, is that user's. */
export function belongTo(userId: string): void {
  writeStored(KEY, userId);
  pageUserId = readStored(KEY);
}

/** The session has ended, for every window. */
export function belongToNobody(): void {
  leaveToOthers();
  writeStored(KEY, null);
}

/** What the device holds is no longer this page's. */
export function leaveToOthers(): void {
  pageUserId = null;
}

/** Whether another window has signed this page's user out, or somebody else in. Takes the stored refresh token. */
export const isOvertaken = (refreshToken: string | null): boolean =>
  pageUserId !== null && (refreshToken === null || readStored(KEY) !== pageUserId);
