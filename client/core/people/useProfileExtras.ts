import type { ProfileExtras } from '#contract/people/profiles.ts';
import { useLoaded } from '../asking/useLoaded.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { profileExtrasCache } from './profileExtras.ts';

export async function loadProfileExtras(userId: string): Promise<ProfileExtras> {
  const extras = await api.profileExtras(userId);
  profileExtrasCache.set(userId, extras);
  return extras;
}

/** Somebody's extras: those known at once, then fresh ones, and again whenever somebody has edited their profile. */
export function useProfileExtras(userId: string) {
  const { data: extras = null, ...loaded } = useLoaded(userId, {
    load: () => loadProfileExtras(userId),
    getErrorText: failure => getFailureText(failure, 'Could not load profile customization.'),
    known: profileExtrasCache.get(userId),
    // Only friends may leave notes.
    follow: reload => subscribeHubEvents({ DirectoryChanged: reload, FriendsChanged: reload }),
  });
  return { extras, ...loaded };
}
