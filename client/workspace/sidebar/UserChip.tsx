/*
 * Draws the user's own strip at the bottom of the sidebar. The avatar, name and status form one
 * button for the profile card, and the buttons for mute, deafen and settings follow. The chip
 * keeps no state of its own: the sound buttons work through mainButtons, and the status is worked
 * out on each render from the connection, the presence and the account.
 */
import { Settings } from 'lucide-react';
import { openDialog } from '#core/navigation/screens.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { PRESENCE_LABELS, presenceOf, useIsPresenceKnown, usePresenceSets } from '#core/people/presence.ts';
import { useAuth } from '#core/session/auth.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { nameplateStyle } from '#parts/nameplate.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { DeafenButton, MuteButton } from '#voice/controls/OwnSoundButtons.tsx';
import { pressMainButton, useMainButton } from '#voice/stores/muting/mainButtons.ts';
import { useIsConnectionLost } from '../notices/useIsConnectionLost.ts';
import styles from './userChip.module.css';

export function UserChip() {
  const user = useAuth(state => state.user);
  const presence = usePresenceSets();
  const isKnown = useIsPresenceKnown();
  const isLost = useIsConnectionLost();
  const isPhone = useMediaQuery();
  const isMuted = useMainButton('muted');
  const isDeafened = useMainButton('deafened');
  // Has to come after the hooks, whose order may not change between renders. Everything below can
  // then rely on a user.
  if (!user) return null;
  // Until it is known who is online, show the status from the user's account, because everyone would seem to be offline.
  const knownStatus = isKnown ? presenceOf(user.id, presence) : user.status;
  // A lost connection wins over both sources. While connected, the account's status is shown
  // first, and the result of presenceOf replaces it once presence is known. The avatar and the
  // label below take this same value, so they can't disagree.
  const status = isLost ? 'offline' : knownStatus;
  return (
    <div className={styles.chip} style={nameplateStyle(user.nameplateUrl)}>
      <button
        type="button"
        className={styles.status}
        title="Edit profile"
        aria-haspopup="dialog"
        onClick={({ currentTarget }) =>
          openDialog('profileCard', { person: user, anchor: currentTarget.getBoundingClientRect() })
        }
      >
        <AvatarWithPresence person={user} status={status} />
        <span className="grow">
          <b className="truncate">{user.displayName}</b>
          <small>{PRESENCE_LABELS[status]}</small>
        </span>
      </button>
      <MuteButton isOff={isMuted} onClick={() => pressMainButton('muted')} />
      <DeafenButton isOff={isDeafened} onClick={() => pressMainButton('deafened')} />
      <IconButton
        label="User Settings"
        // On phones, the settings open with the list of pages.
        onClick={() => openDialog('settings', isPhone ? {} : { page: 'profile' })}
      >
        <Settings />
      </IconButton>
    </div>
  );
}
