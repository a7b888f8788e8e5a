/*
 * Shows one button whose label, state and action all come from `useFriendRequest`, with any error
 * below it. An outgoing request loses the primary look and the icon, because the user has already
 * done their part.
 */
import { UserPlus } from 'lucide-react';
import type { PublicUser } from '#contract/people/session.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useFriendRequest } from '../friendRequest.ts';
import styles from './profileCard.module.css';

/** Sends or answers a friend request. For people who aren't friends yet. */
export function FriendButton({ person }: { person: PublicUser }) {
  const { direction, label, busy, error, press } = useFriendRequest(person);
  return (
    <>
      <Button kind={direction === 'outgoing' ? undefined : 'primary'} disabled={busy} onClick={press}>
        {direction !== 'outgoing' && <UserPlus className="icon-small" />}
        {label}
      </Button>
      {error && (
        <p className={`error ${styles.error}`} role="alert">
          {error}
        </p>
      )}
    </>
  );
}
