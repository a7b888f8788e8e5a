import type { ReactNode } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './people.module.css';

type PersonRowProps = {
  person: PublicUser & Partial<Pick<ServerMember, 'isOwner'>>;
  /** Why the last action for this person failed. */
  error?: string;
  /** Buttons for this person. */
  children?: ReactNode;
};

export const PersonRow = ({ person, error, children }: PersonRowProps) => (
  <li className={styles.person}>
    <Avatar {...getAvatarProps(person)} size={36} />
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
      {error ? <OutcomeLine isError text={error} /> : <small className="truncate">@{person.userName}</small>}
    </span>
    {children}
  </li>
);
