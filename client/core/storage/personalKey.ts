import { getSignedInUserId, subscribePageUser } from '../requests/session/signedInUser.ts';
import { readStored, writeStored } from './storage.ts';

/**
 * What this browser keeps for one user, not for all who use it. Once there was only one of each: that goes to the first who
 * signs in.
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

/** Under which key the signed-in person's own is stored. */
export function getPersonalKey(key: (typeof PERSONAL)[number], userId = getSignedInUserId()): string {
  return userId === '' ? key : `${key}:${userId}`;
}

subscribePageUser(userId => {
  for (const key of PERSONAL) {
    const shared = readStored(key);
    if (shared === null) continue;
    const own = getPersonalKey(key, userId);
    // In this order: a nearly full storage has no room for a ringtone twice.
    writeStored(key, null);
    if (readStored(own) === null) writeStored(own, shared);
  }
});
