import type { PublicUser } from '#contract/people/session.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { faceOf } from './face.ts';

type HomeFaceProps = {
  /** Undefined until the person is loaded. */
  person: PublicUser | undefined;
  size?: number;
  speaking?: boolean;
  className?: string;
};

/** A person's avatar, with their full name on hover. */
export function HomeFace({ person, ...rest }: HomeFaceProps) {
  const face = faceOf(person);
  return <Avatar {...face} title={face.name} {...rest} />;
}
