import { Avatar } from './Avatar.tsx';

type FacesProps = {
  people: readonly { id: string; name: string; src?: string | null; color?: string | null }[];
  size: number;
};

/** A few overlapping avatars. Name the people in the text beside them. */
export function Faces({ people, size }: FacesProps) {
  return (
    <span className="faces" aria-hidden="true">
      {people.map(({ id, ...person }) => (
        <Avatar key={id} {...person} size={size} />
      ))}
    </span>
  );
}
