/*
 * Wraps the workspace in one div that is plain, hidden behind a 3D room, or shown as a modal
 * dialog with a bar on top. The room store decides which. The children keep their place in the
 * same div in each case, so opening or closing the tablet doesn't remount them.
 */
import { type ComponentProps, useRef } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { useIsCoveredByCallOrRoom } from '#core/navigation/useIsCovered.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './roomWorkspace.module.css';
import type { TabletShortcuts } from './TabletBar.tsx';

/**
 * Loaded separately. The import of `TabletShortcuts` above is for the type only, so it doesn't
 * pull in the bar's code.
 */
const TabletBar = lazyComponent(() => import('./TabletBar.tsx'), 'soon');

type RoomWorkspaceProps = ComponentProps<'div'> & TabletShortcuts;

/** Contains the workspace. In a 3D room, it is hidden until the user opens it as their tablet. */
export function RoomWorkspace(props: RoomWorkspaceProps) {
  // The three callbacks are taken out because `rest` is spread onto the div, which must get only
  // its own props.
  const { className, children, onHome, onServers, onSettings, ...rest } = props;
  // A call can cover the workspace as well as a room. Both make it inert, but only a covering room
  // also applies the hidden style.
  const isBehind = useIsCoveredByCallOrRoom();
  const isHidden = useRoom(isRoomCovering);
  // Undefined unless the tablet is open and there is a room, so one value tells both whether this
  // is a tablet and what to show in its bar.
  const roomName = useRoom(({ room, tabletOpen }) => (tabletOpen ? room?.name : undefined));
  const isTablet = roomName !== undefined;
  const frame = useRef<HTMLDivElement>(null);
  return (
    <div
      {...rest}
      ref={frame}
      className={joinClasses('workspace', className, isHidden && styles.hidden, isTablet && styles.tablet)}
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
