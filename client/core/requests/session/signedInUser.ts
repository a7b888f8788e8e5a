import { createListeners } from '../../listeners.ts';
import { readStored, writeStored } from '../../storage/storage.ts';

/**
 * Whose session this device holds, for all windows to see: written just before the session's tokens, removed just after
 * them. A session of an earlier version has no name beside it until a page has asked for it.
 */
const KEY = 'quorvel:signedInUser';

/** Why the server has ended that session, if it said so, for the windows that find it gone. The next one clears it. */
const END_KEY = 'quorvel:sessionEnd';

/** Whose page this is. Null until that is known. It outlasts the session. */
let pageUserId: string | null = null;
/** False where the browser stores nothing: then other windows cannot tell this one about a sign-out. */
let isKnownToAll = false;

const belonging = createListeners<[userId: string]>();

/** Calls back once it is known whose page this is, before anything of theirs is shown. */
export function subscribePageUser(callback: (userId: string) => void): void {
  belonging.add(callback);
  if (pageUserId !== null) callback(pageUserId);
}

/** Who is signed in here, also while a page that has just begun still asks for their record. Empty for nobody. */
export const getSignedInUserId = (): string => pageUserId ?? readStored(KEY) ?? '';

/** Somebody is about to be signed in here. */
export function announceUser(userId: string): void {
  pageUserId = null;
  writeStored(END_KEY, null);
  writeStored(KEY, userId);
}

/** From now on this page speaks for that user only. */
export function setPageUser(userId: string): void {
  writeStored(KEY, userId);
  pageUserId = userId;
  isKnownToAll = readStored(KEY) === userId;
  belonging.call(userId);
}

export const saveSessionEndReason = (reason: string | null): void => writeStored(END_KEY, reason);
export const getSessionEndReason = (): string | null => readStored(END_KEY);

/** The session has ended, for every window. */
export const forgetUser = (): void => writeStored(KEY, null);

/** Whether this page's user has been signed out, or somebody else in. Takes the stored refresh token. */
export const isUserReplaced = (refreshToken: string | null): boolean =>
  isKnownToAll && pageUserId !== null && (refreshToken === null || readStored(KEY) !== pageUserId);
