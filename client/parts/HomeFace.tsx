import type { PublicUser } from '#contract/people/session.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { getAvatarProps } from './avatarProps.ts';

type HomeFaceProps = {
  /** Undefined until the person is loaded. */
  person: PublicUser | undefined;
  size?: number;
  speaking?: boolean;
  className?: string;
};

/** A person's avatar, with their full name on hover. */
export function HomeFace({ person, ...rest }: HomeFaceProps) {
  const face = getAvatarProps(person);
  return <Avatar {...face} title={face.name} {...rest} />;
}
