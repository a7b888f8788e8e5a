import { getSignedInUserId } from '../requests/session/signedInUser.ts';

/** Returns the key for data that this browser stores separately for each user. */
export const getPersonalKey = (key: string): string => `${key}:${getSignedInUserId()}`;
