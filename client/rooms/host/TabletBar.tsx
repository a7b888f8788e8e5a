/*
 * Renders the bar of an open tablet and gives the surrounding frame its keyboard behavior. On
 * mounting, it frees the mouse and moves the focus into the frame. While mounted, it keeps Tab
 * inside and closes the tablet on Escape. The frame comes from the parent because the Tab range
 * includes the workspace below the bar.
 */
import { ArrowLeft, House, MessagesSquare, Settings, Tablet } from 'lucide-react';
import { type RefObject, useEffect, useRef } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepTabInside } from '#ui/layers/focus/keepTabInside.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import styles from './tabletBar.module.css';

/**
 * `as const` keeps the action names as literal types. `TabletShortcuts` is derived from them, so a
 * new entry here also requires a callback of that name from the parent.
 */
const SHORTCUTS = [
  { name: 'Home and messages', tip: 'Home, friends and messages', Icon: House, action: 'onHome' },
  { name: 'Servers', tip: 'Browse servers and channels', Icon: MessagesSquare, action: 'onServers' },
  { name: 'Settings', tip: 'User settings', Icon: Settings, action: 'onSettings' },
] as const;

export type TabletShortcuts = Readonly<Record<(typeof SHORTCUTS)[number]['action'], () => void>>;

type TabletBarProps = TabletShortcuts & {
  readonly frame: RefObject<HTMLDivElement | null>;
  readonly roomName: string;
};

/** Shows which room the user is still in, with a button back to it. */
export default function TabletBar({ frame, roomName, ...shortcuts }: TabletBarProps) {
  const back = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // The 3D room may have locked the pointer, which hides the cursor. The optional call covers
    // environments without this method.
    document.exitPointerLock?.();
    // Don't take the focus if the user is already typing, for example after opening a conversation from the room.
    if (!frame.current?.contains(document.activeElement)) back.current?.focus();
    const onKeyDown = (event: KeyboardEvent) => {
      // Leaves out keys that were already handled, keys that belong to an input method's
      // composition, and keys pressed while a layer is open. Otherwise one Escape could close both
      // a layer and the tablet.
      if (event.defaultPrevented || event.isComposing || isLayerOpen() || !frame.current) return;
      keepTabInside(event, frame.current);
      if (event.key !== 'Escape') return;
      // Marks the key as handled for listeners that check `defaultPrevented`, as this one does.
      event.preventDefault();
      useRoom.getState().closeTablet();
    };
    window.addEventListener('keydown', onKeyDown);
    // The listener is on the window, so without this it would go on handling Tab and Escape after
    // the tablet has closed.
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [frame]);
  return (
    <header className={styles.bar}>
      <Tablet />
      <div>
        <b>My tablet</b>
        <small className="truncate">Private · Still in {roomName}</small>
      </div>
      <nav aria-label="Tablet">
        {SHORTCUTS.map(({ name, tip, Icon, action }) => (
          <Button key={name} kind="quiet" aria-label={name} data-tip={tip} onClick={shortcuts[action]}>
            <Icon />
            <span>{name}</span>
          </Button>
        ))}
      </nav>
      <Button ref={back} data-back kind="primary" onClick={useRoom.getState().closeTablet}>
        <ArrowLeft />
        Back to room
      </Button>
    </header>
  );
}
