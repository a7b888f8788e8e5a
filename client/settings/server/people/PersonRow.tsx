import type { ReactNode } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { faceOf } from '#parts/face.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './people.module.css';

type PersonRowProps = {
  person: ServerMember;
  /** What can be done with them. */
  children?: ReactNode;
};

export const PersonRow = ({ person, children }: PersonRowProps) => (
  <li className={styles.person}>
    <Avatar {...faceOf(person)} size={36} />
    <span className="grow">
      <b className="truncate">
        {person.displayName}
        {person.isOwner && ' 👑'}
        {person.isBot && (
          <>
            {' '}
            <Tag>BOT</Tag>
          </>
        )}
      </b>
      <small className="truncate">@{person.userName}</small>
    </span>
    {children}
  </li>
);
