import type { PublicUser } from '../../../../contract/people/session.ts';
import { mediaUrl } from '../../../core/origins.ts';

/** What an avatar shows of a person. */
export const faceOf = ({ displayName, avatarUrl, accentColor }: PublicUser) => ({
  name: displayName,
  src: avatarUrl && mediaUrl(avatarUrl),
  color: accentColor,
});
