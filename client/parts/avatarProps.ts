import type { PublicUser } from '#contract/people/session.ts';
import { getMediaUrl } from '#core/platform/origins.ts';

/** Returns the avatar props for a person. If the person isn't loaded yet, the avatar shows a question mark. */
export const getAvatarProps = (person: PublicUser | undefined) => ({
  name: person?.displayName ?? '?',
  src: person?.avatarUrl && getMediaUrl(person.avatarUrl),
  color: person?.accentColor,
});
