import type { PublicUser } from '#contract/people/session.ts';
import { getMediaUrl } from '#core/platform/origins.ts';

/** Returns the details for a person's avatar. Someone who isn't loaded yet has a question mark. */
export const getAvatarProps = (person: PublicUser | undefined) => ({
  name: person?.displayName ?? '?',
  src: person?.avatarUrl && getMediaUrl(person.avatarUrl),
  color: person?.accentColor,
});
