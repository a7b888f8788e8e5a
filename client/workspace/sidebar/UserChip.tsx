import { useState } from 'react';
import { PRESENCE_LABELS, presenceOf, useIsPresenceKnown, usePresenceSets } from '#core/people/presence.ts';
import { useAuth } from '#core/session/auth.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { nameplateStyle } from '#parts/nameplate.ts';
import { StatusMenu } from '#parts/profile/StatusMenu.tsx';
import styles from './userChip.module.css';

/** The signed-in user, at the foot of the column. */
export function UserChip() {
  const user = useAuth(state => state.user);
  const presence = usePresenceSets();
  const isKnown = useIsPresenceKnown();
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  if (!user) return null;
  // Until it is known who is here, everybody would be offline.
  const status = presence.online.has(user.id) || isKnown ? presenceOf(user.id, presence) : user.status;
  return (
    <div className={styles.chip} style={nameplateStyle(user.nameplateUrl)}>
      <button
        type="button"
        className={styles.status}
        aria-haspopup="menu"
        aria-expanded={menuAt !== null}
        onClick={event => setMenuAt(menuAt ? null : event.currentTarget)}
      >
        <AvatarWithPresence person={user} status={status} />
        <span className="grow">
          <b className="cut">{user.displayName}</b>
          <small>{PRESENCE_LABELS[status]}</small>
        </span>
      </button>
      {menuAt && <StatusMenu at={menuAt} onClose={() => setMenuAt(null)} />}
    </div>
  );
}
