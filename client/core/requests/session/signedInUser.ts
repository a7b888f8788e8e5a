import { createListeners } from '../../listeners.ts';
import { readStored, writeStored } from '../../storage/storage.ts';

/**
 * The id of the user whose session is stored on this device. All windows can read it. Written just before the session's
 * tokens, and removed just after them. Sessions from earlier versions have no id until a page has loaded the user.
 */
const KEY = 'quorvel:signedInUser';

/** Why the server has ended the last session, for windows that notice it later. The next session clears this. */
const END_KEY = 'quorvel:sessionEnd';

/** The user that this page belongs to, even after their session has ended. Null until that is known. */
let pageUserId: string | null = null;
/** False if the browser can't store anything. Then this page doesn't notice a sign-out in another window. */
let isStored = false;

const userKnown = createListeners<[userId: string]>();

/** Calls back when it is known which user the page belongs to, before any of their data is shown. */
export function subscribePageUser(callback: (userId: string) => void): void {
  userKnown.add(callback);
  if (pageUserId !== null) callback(pageUserId);
}

/**
 * Returns the id of the signed-in user, even if the page has just started and is still loading their record.
 * Empty if nobody is signed in.
 */
export const getSignedInUserId = (): string => pageUserId ?? readStored(KEY) ?? '';

/** Call this just before a user is signed in on this device. */
export function announceUser(userId: string): void {
  pageUserId = null;
  writeStored(END_KEY, null);
  writeStored(KEY, userId);
}

/** Call this when the page's user is known. From then on, the page belongs to this user only. */
export function setPageUser(userId: string): void {
  writeStored(KEY, userId);
  pageUserId = userId;
  isStored = readStored(KEY) === userId;
  userKnown.emit(userId);
}

export const saveSessionEndReason = (reason: string | null): void => writeStored(END_KEY, reason);
export const getSessionEndReason = (): string | null => readStored(END_KEY);

/** Removes the stored user id, so that the session ends in all windows. */
export const forgetUser = (): void => writeStored(KEY, null);

/** True if this page's user was signed out, or someone else signed in. `refreshToken` is the stored one. */
export const isUserReplaced = (refreshToken: string | null): boolean =>
  isStored && pageUserId !== null && (refreshToken === null || readStored(KEY) !== pageUserId);
