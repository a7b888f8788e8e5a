import type { ProfileExtras } from '#contract/people/profiles.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { useLoaded } from '../loading/useLoaded.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { profileExtrasCache } from './profileExtras.ts';

export async function loadProfileExtras(userId: string): Promise<ProfileExtras> {
  const extras = await api.profileExtras(userId);
  profileExtrasCache.set(userId, extras);
  return extras;
}

/**
 * Returns a user's profile extras: first the last known ones, then the current ones. Loads them again when
 * someone edits their profile.
 */
export function useProfileExtras(userId: string) {
  const { data: extras = null, ...loaded } = useLoaded(userId, {
    load: () => loadProfileExtras(userId),
    getErrorText: failure => getFailureText(failure, 'Could not load profile customization.'),
    cached: profileExtrasCache.get(userId),
    // Only friends can leave notes, so a change of friends also matters.
    follow: reload => subscribeHubEvents({ DirectoryChanged: reload, FriendsChanged: reload }),
  });
  return { extras, ...loaded };
}
