/*
 * Shows the signed-in user with their avatar and status, and opens the status menu from the same
 * button. The status is derived from the shared presence sets like anybody else's, so it reads as
 * offline until the user's own id is in the online list.
 */
import { useState } from 'react';
import { PRESENCE_LABELS, presenceOf, usePresenceSets } from '../../../core/presence/presence.ts';
import { useAuth } from '../../../core/session/auth.ts';
import { Avatar } from '../../../ui/people/Avatar.tsx';
import { PresenceDot } from '../../../ui/people/PresenceDot.tsx';
import { faceOf } from '../people/face.ts';
import { nameplateStyle } from '../people/nameplate.ts';
import { StatusMenu } from './StatusMenu.tsx';

/** The signed-in user, at the foot of the column. */
export function UserChip() {
  const user = useAuth(state => state.user);
  const presence = usePresenceSets();
  // The clicked button itself is the state: it serves as the menu's anchor, and null means closed.
  // A second click on the button sets it back to null.
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  if (!user) return null;
  const status = presenceOf(user.id, presence);
  const label = PRESENCE_LABELS[status];
  return (
    <div className="me" style={nameplateStyle(user.nameplateUrl)}>
      <button
        type="button"
        className="who"
        aria-haspopup="menu"
        aria-expanded={menuAt !== null}
        onClick={event => setMenuAt(menuAt ? null : event.currentTarget)}
      >
        <Avatar {...faceOf(user)}>
          <PresenceDot status={status} label={label} />
        </Avatar>
        <span className="grow">
          <b className="cut">{user.displayName}</b>
          <small>{label}</small>
        </span>
      </button>
      {menuAt && <StatusMenu at={menuAt} onClose={() => setMenuAt(null)} />}
    </div>
  );
}
