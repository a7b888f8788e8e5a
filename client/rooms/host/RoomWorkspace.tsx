import { ArrowLeft, House, MessagesSquare, Settings, Tablet } from 'lucide-react';
import { type ComponentProps, type RefObject, useEffect, useRef } from 'react';
import { useIsBehind } from '#core/navigation/covered.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepTabInside } from '#ui/layers/focus/keepTabInside.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import styles from './roomWorkspace.module.css';

type RoomWorkspaceProps = ComponentProps<'div'> & {
  onHome(): void;
  onServers(): void;
  onSettings(): void;
};

/** The workspace. Out of reach behind a 3D room, until the user takes it out there as their tablet. */
export function RoomWorkspace(props: RoomWorkspaceProps) {
  const { className, children, onHome, onServers, onSettings, ...rest } = props;
  const isBehind = useIsBehind();
  const isHidden = useRoom(isRoomCovering);
  const roomName = useRoom(({ room, tabletOpen }) => (tabletOpen ? room?.name : undefined));
  const isTablet = roomName !== undefined;
  const frame = useRef<HTMLDivElement>(null);
  return (
    <div
      {...rest}
      ref={frame}
      className={classes('workspace', className, isHidden && styles.hidden, isTablet && styles.tablet)}
      // Nobody walks by keyboard through what they cannot see.
      inert={isBehind}
      {...(isTablet && { role: 'dialog', 'aria-modal': true, 'aria-label': 'Personal tablet' })}
    >
      {isTablet && (
        <TabletBar
          frame={frame}
          roomName={roomName}
          onHome={onHome}
          onServers={onServers}
          onSettings={onSettings}
        />
      )}
      {children}
    </div>
  );
}

const SHORTCUTS = [
  { name: 'Home and messages', tip: 'Home, friends and messages', Icon: House, action: 'onHome' },
  { name: 'Servers', tip: 'Browse servers and channels', Icon: MessagesSquare, action: 'onServers' },
  { name: 'Settings', tip: 'User settings', Icon: Settings, action: 'onSettings' },
] as const;

type TabletBarProps = Pick<RoomWorkspaceProps, (typeof SHORTCUTS)[number]['action']> & {
  readonly frame: RefObject<HTMLDivElement | null>;
  readonly roomName: string;
};

/** Tells where the user still is, and leads back there. */
function TabletBar({ frame, roomName, ...shortcuts }: TabletBarProps) {
  const back = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    document.exitPointerLock?.();
    back.current?.focus();
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.defaultPrevented || event.isComposing || isLayerOpen() || !frame.current) return;
      keepTabInside(event, frame.current);
      if (event.key !== 'Escape') return;
      event.preventDefault();
      useRoom.getState().closeTablet();
    };
    window.addEventListener('keydown', onKeyDown);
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
      <Button ref={back} kind="primary" onClick={useRoom.getState().closeTablet}>
        <ArrowLeft />
        Back to room
      </Button>
    </header>
  );
}
