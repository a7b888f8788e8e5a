/*
 * Renders the bar above a direct conversation in one of two forms. With onClose it is a panel with
 * the plain title 'Chat' and a close button. Without it, the bar shows the other person with their
 * status and the call buttons. The buttons for pinned messages and the background appear in both
 * forms.
 */
import { Phone, Pin, Video, X } from 'lucide-react';
import { useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { openDialog, type SlotProps } from '#core/navigation/screens.ts';
import { useIsBlocked } from '#core/people/blocks.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { usePresenceStatus } from '#core/people/presence.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import { DmBackgroundControl } from './DmBackgroundControl.tsx';
import styles from './direct.module.css';

/**
 * Loaded through a separate import, because the panel is only rendered after a click on the pin
 * button.
 */
const DmPinsPanel = lazyComponent(() => import('./DmPinsPanel.tsx'));

export type DmHeaderProps = SlotProps['directChat'];

/** The header of a direct conversation: the other person, with buttons for calls, pinned messages and the background. */
export function DmHeader({ conversationId, other, lead, onClose }: DmHeaderProps) {
  const conversation = useConversation();
  const { backgroundUrl } = useConversationAppearance();
  // Every status except 'offline' is written as 'Online'. With a custom status of 'Cooking', the
  // line reads 'Online · Cooking'; an empty one is filtered out together with its dot.
  const status = usePresenceStatus(other);
  const [showsPins, setShowsPins] = useState(false);
  // Passes on the position it is given, so that the member menu opens there for this person.
  const menu = useMenuAt(at => openDialog('memberMenu', { ...at, person: other }));
  return (
    <header className={`column-header ${styles.head}`}>
      {lead}
      {onClose ? (
        <h1 className="heading grow">Chat</h1>
      ) : (
        <>
          <ProfileHover {...menu} person={other} className={styles.person}>
            <AvatarWithPresence person={other} status={status} size={36} />
            <span className="grow">
              <b className="heading truncate">{other.displayName}</b>
              <small className="truncate">
                {[status === 'offline' ? 'Offline' : 'Online', other.customStatus]
                  .filter(Boolean)
                  .join(' · ')}
              </small>
            </span>
          </ProfileHover>
          <CallButtons conversationId={conversationId} other={other} />
        </>
      )}
      <IconButton label="Pinned messages" onClick={() => setShowsPins(true)}>
        <Pin />
      </IconButton>
      <DmBackgroundControl conversationId={conversationId} hasBackground={backgroundUrl !== null} />
      {onClose && (
        <IconButton label="Close chat" onClick={onClose}>
          <X />
        </IconButton>
      )}
      {showsPins && (
        <DmPinsPanel conversation={conversation} other={other} onClose={() => setShowsPins(false)} />
      )}
    </header>
  );
}

/**
 * A component of its own, so that the calls store and the block list are only read in the form of
 * the header that has these buttons.
 */
function CallButtons(call: Pick<DmHeaderProps, 'conversationId' | 'other'>) {
  const { busy, start } = useDirectCalls();
  // useIsBlocked has to stay on the left of the ||. After !start it would be skipped in some
  // renders, and React needs the same hooks in each one. The buttons are absent if the person is
  // blocked or there is no function to start a call.
  if (useIsBlocked(call.other.id) || !start) return null;
  return (
    <>
      <IconButton label="Start voice call" disabled={busy} onClick={() => start({ ...call, video: false })}>
        <Phone />
      </IconButton>
      <IconButton label="Start video call" disabled={busy} onClick={() => start({ ...call, video: true })}>
        <Video />
      </IconButton>
    </>
  );
}
