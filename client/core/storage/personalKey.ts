import { getSignedInUserId, subscribePageUser } from '../requests/session/signedInUser.ts';
import { readStored, writeStored } from './storage.ts';

/**
 * Data that this browser stores separately for each user. Earlier versions stored it once for everyone: such data goes to
 * the first user who signs in.
 */
const PERSONAL = [
  'quorvel.emoteWheel',
  'quorvel.ringtone',
  'quorvel.wardrobe',
  'quorvel:announcement-dismissed',
  'quorvel:blocked',
  'quorvel:mutesDirty',
  'quorvel:mutesSynced',
  'quorvel:suggestionsSeen',
  'quorvel:webPush',
] as const;

/** Returns the key under which the signed-in user's own data is stored. */
export function getPersonalKey(key: (typeof PERSONAL)[number], userId = getSignedInUserId()): string {
  return userId === '' ? key : `${key}:${userId}`;
}

subscribePageUser(userId => {
  for (const key of PERSONAL) {
    const shared = readStored(key);
    if (shared === null) continue;
    const own = getPersonalKey(key, userId);
    // Deleted first, because an almost full storage has no room for a second copy of a ringtone.
    writeStored(key, null);
    if (readStored(own) === null) writeStored(own, shared);
  }
});
