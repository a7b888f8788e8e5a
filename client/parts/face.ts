import type { PublicUser } from '#contract/people/session.ts';
import { mediaUrl } from '#core/platform/origins.ts';

/** What an avatar shows of a person; a question mark for somebody who is not known yet. */
export const faceOf = (person: PublicUser | undefined) => ({
  name: person?.displayName ?? '?',
  src: person?.avatarUrl && mediaUrl(person.avatarUrl),
  color: person?.accentColor,
});
