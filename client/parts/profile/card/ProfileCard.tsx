/*
 * Shows the full profile card as a modal dialog with a profile tab and an activity tab. It sits
 * beside the element that opened it, or takes its position from the computed corner if there was
 * no anchor. The profile tab ends with an edit button on the user's own card and a quick message
 * box on anyone else's. Whatever leads away from the card calls `onClose`, which is also passed
 * down to both tabs.
 */
import { useRef, useState } from 'react';
import { getScreen, openDialog, type ScreenProps } from '#core/navigation/screens.ts';
import { useLivePerson } from '#core/people/person.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { SheetGrip } from '#ui/layers/SheetGrip.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { usePlacement } from '#ui/layers/usePlacement.ts';
import { getProfileCardPosition } from './cardPosition.ts';
import { ProfileActivityTab } from './ProfileActivityTab.tsx';
import { ProfileCardBody } from './ProfileCardBody.tsx';
import styles from './profileCard.module.css';

type ProfileCardProps = ScreenProps['profileCard'];

/**
 * Stands in for a missing anchor, since `usePlacement` is always given one. It is a constant
 * outside the component, so it stays the same object on each render.
 */
const MIDDLE = { x: 0, y: 0 };

export default function ProfileCard({ person: opened, anchor, onClose }: ProfileCardProps) {
  // `opened` is the person as they were when the dialog was opened. The card renders the live
  // version, so changes show while it is open.
  const person = useLivePerson(opened);
  const isSelf = useAuth(({ user }) => user?.id === person.id);
  const [tab, setTab] = useState<'profile' | 'activity'>('profile');
  const panel = useRef<HTMLDivElement>(null);
  // Focus starts on a tab, not on the first control in the card.
  useLayer(panel, { onClose, focusFirst: '[role="tab"]' });
  // The card moves up if it needs more room, but never down, because its tabs would move away from the mouse.
  const top = useRef(Number.POSITIVE_INFINITY);
  // Only the vertical position is held. Starting from infinity, the first result is always taken:
  // with results of 300, 250 and 280, the card goes to 300, then 250, and stays there. The
  // horizontal position follows each new calculation.
  usePlacement(panel, anchor ?? MIDDLE, (corner, card, view) => {
    const { x, y } = getProfileCardPosition(anchor ?? corner, card, view);
    top.current = Math.min(top.current, y);
    return { x, y: top.current };
  });

  const QuickMessage = getScreen('quickMessage');
  // Closes the card before opening the settings, so that the two dialogs aren't stacked.
  const edit = () => {
    onClose();
    openDialog('settings', { page: 'profile' });
  };
  return (
    <Overlay>
      <div className={joinClasses('modal', anchor && styles.beside)}>
        <div className="scrim" onClick={onClose} aria-hidden="true" />
        <div
          ref={panel}
          className={`float dialog ${styles.card}`}
          role="dialog"
          aria-modal="true"
          aria-label={person.displayName}
          tabIndex={-1}
        >
          <SheetGrip sheet={panel} onClose={onClose} />
          <Tabs
            label="Profile card"
            className={styles.tabs}
            value={tab}
            onChange={setTab}
            tabs={[
              ['profile', 'Profile'],
              ['activity', 'Activity'],
            ]}
          />
          {tab === 'activity' ? (
            <ProfileActivityTab key={person.id} userId={person.id} onClose={onClose} />
          ) : (
            <>
              <ProfileCardBody person={person} onClose={onClose} />
              {isSelf && (
                <Button block className={styles.edit} onClick={edit}>
                  Edit Profile
                </Button>
              )}
              {!isSelf && (
                <div className={styles.quick}>
                  <QuickMessage person={person} onSent={onClose} />
                </div>
              )}
            </>
          )}
        </div>
      </div>
    </Overlay>
  );
}
