import { ignoreFailure } from '#core/async.ts';
import { useAuth } from '#core/session/auth.ts';

/** Leads back to the sign-in. */
export const signOut = (): Promise<void> =>
  ignoreFailure(useAuth.getState().logout(), 'this device is signed out all the same');
