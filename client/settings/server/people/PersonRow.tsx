/*
 * Renders one person as a list item with avatar, names and marks for owners and bots, so it
 * belongs inside a list element. The caller's controls follow the names.
 */
import type { ReactNode } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import type { Outcome } from '#core/actions/useAction.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './people.module.css';

type PersonRowProps = {
  /**
   * `isOwner` is optional so that people who aren't shown as server members fit too. Without it
   * there is no crown.
   */
  person: PublicUser & Partial<Pick<ServerMember, 'isOwner'>>;
  /** Result of the last action for this person. Replaces the user name. */
  outcome?: Outcome | null | undefined;
  /**
   * Controls for this person, at the end of the row.
   */
  children?: ReactNode;
};

export const PersonRow = ({ person, outcome, children }: PersonRowProps) => (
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
      {outcome ? <OutcomeLine {...outcome} /> : <small className="truncate">@{person.userName}</small>}
    </span>
    {children}
  </li>
);
