import type { PublicUser } from '#contract/people/session.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { faceOf } from './face.ts';

type HomeFaceProps = {
  /** Missing while nobody knows them yet. */
  person: PublicUser | undefined;
  size?: number;
  speaking?: boolean;
  className?: string;
};

/** Somebody's face, with their whole name under the mouse. */
export function HomeFace({ person, ...rest }: HomeFaceProps) {
  const face = faceOf(person);
  return <Avatar {...face} title={face.name} {...rest} />;
}
