import type { PublicUser } from '#contract/people/session.ts';
import { mediaUrl } from '#core/platform/origins.ts';

/** Returns the details for a person's avatar. Someone who isn't loaded yet has a question mark. */
export const faceOf = (person: PublicUser | undefined) => ({
  name: person?.displayName ?? '?',
  src: person?.avatarUrl && mediaUrl(person.avatarUrl),
  color: person?.accentColor,
});
