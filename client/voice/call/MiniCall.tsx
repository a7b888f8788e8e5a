/*
 * Shows the call as a window that can be moved and resized over the rest of the app. Its position
 * and size are kept in the call store as `smallRect`: moving the bar and dragging a handle both
 * write there through `moveSmall`, and the bar renders from it. The place therefore survives when
 * the window is removed and shown again. The window never closes itself directly. It changes the
 * store's docked state or ends the call, and its parent decides what to show next.
 */
import { Expand, MessageCircle, Monitor } from 'lucide-react';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { PublicUser } from '#contract/people/session.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { useAuth } from '#core/session/auth.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { MovableBar } from '#ui/layers/MovableBar.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { usePublishedHeight } from '#ui/usePublishedHeight.ts';
import { LeaveButton } from '../controls/LeaveButton.tsx';
import { PipButton } from '../controls/PipButton.tsx';
import { TalkDeafenButton, TalkMuteButton } from '../controls/TalkButtons.tsx';
import { toggleFullscreen, useIsFullscreen } from '../fullscreen.ts';
import { MutedByYou } from '../stage/MutedByYou.tsx';
import { PersonMarks } from '../stage/PersonMarks.tsx';
import { StreamVideo } from '../stage/StreamVideo.tsx';
import type { TalkTile } from '../stage/tiles.ts';
import { setWatching } from '../stage/watching.ts';
import { useCall } from '../stores/call.ts';
import { AlsoHeard } from './AlsoHeard.tsx';
import styles from './callScreen.module.css';
import { useCallStatus } from './callStatus.ts';
import { EDGES, type Edge, type Rect, resizeRect } from './floatingRect.ts';

type MiniCallProps = {
  other: PublicUser;
  tiles: readonly TalkTile[];
};

/** Returns the most useful tile for the small window: a shared screen, or else the other person. */
const getMainTile = (tiles: readonly TalkTile[]) =>
  tiles.find(({ connectionId, kind }) => connectionId !== null && kind === 'screen') ??
  tiles.find(({ connectionId }) => connectionId !== null) ??
  tiles[0];

/**
 * Also has to undo `minimized`, which `setDocked(false)` takes care of.
 */
const enlarge = () => useCall.getState().setDocked(false);

/**
 * Reads the id at the click, so that the event names the conversation the call has now. The call
 * is docked first, and without an id no conversation is opened.
 */
function openConversation() {
  const { conversationId, setDocked } = useCall.getState();
  setDocked(true);
  if (conversationId) emitWindowEvent('quorvel:open-dm', conversationId);
}

/** The call in a small window, which the user can put anywhere while looking at something else. */
export function MiniCall(props: MiniCallProps) {
  const bar = <Bar {...props} />;
  // Shown over a voice channel in full screen, too. Users who mute themselves there can see that they may
  // still be heard in the call.
  const channel = useIsFullscreen() ? channelInFullscreen() : null;
  // The empty dependency list makes this run when the window goes away, not when it switches
  // between the page and the channel. The status is read at that moment: after a call that has
  // ended, it is no longer 'active' and the channel stays in full screen.
  useEffect(
    () => () => {
      // The call is now shown larger. Exit the channel's full screen, which would cover it.
      if (useCall.getState().status === 'active' && channelInFullscreen()) toggleFullscreen(null);
    },
    [],
  );
  // In full screen the browser shows just that element and its contents, so the bar has to be
  // rendered inside the channel. Switching between the two places mounts a new `Bar`, which loses
  // its local state but not `smallRect`.
  return channel ? createPortal(bar, channel) : bar;
}

/**
 * Null unless the channel itself is the element in full screen, so a film in full screen doesn't
 * count. The query doesn't cause a render when its result changes. `useIsFullscreen` in `MiniCall`
 * does that.
 */
const channelInFullscreen = () => document.querySelector('[data-voice-channel]:fullscreen');

function Bar({ other, tiles }: MiniCallProps) {
  // Empty until the window is first moved or resized. Until then no position or size is passed on,
  // and the stylesheet decides. After a mere move it can hold a position without a size, and
  // `onMove` spreads the old value first to keep a size that was set earlier.
  const rect = useCall(state => state.smallRect);
  const { moveSmall } = useCall.getState();
  const hasConversation = useCall(state => state.conversationId !== null);
  const bar = useRef<HTMLElement>(null);
  const controls = useRef<HTMLDivElement>(null);
  // Don't take the focus in a 3D room, because the keyboard must keep moving the character.
  const [isBesideRoom] = useState(() => useRoom.getState().room !== null);
  // `isBesideRoom` is fixed when the bar mounts, so entering or leaving a room later doesn't
  // change what is asked for here.
  useFocusHandover(controls, !isBesideRoom);
  // Publishes the window's height, so that `TalkDocks` can leave room for it.
  usePublishedHeight(bar, '--small-call');
  // The user's own tile is the last resort. Own camera, other's camera and other's screen give the
  // screen, and without the screen the other's camera. An empty list gives undefined, which leaves
  // the picture empty while the name and the controls still show.
  const tile = getMainTile(tiles);
  const isAtList = useNavigation(({ homeView, mobileDetail }) => homeView && !mobileDetail);
  const isInRoom = useRoom(isRoomCovering);
  // Null when there is nothing to report, and then the name is shown instead.
  const status = useCallStatus(other.displayName);
  // Does both steps, so that a screen chosen here is also shown large.
  const watch = () => {
    if (tile) setWatching('direct', tile, true);
    enlarge();
  };
  return (
    <MovableBar
      ref={bar}
      label={`Call with ${other.displayName}`}
      className={`stage ${styles.mini}`}
      at={rect ?? undefined}
      data-at-list={isAtList || undefined}
      data-in-room={isInRoom || undefined}
      style={{ width: rect?.width, height: rect?.height }}
      onMove={at => moveSmall({ ...rect, ...at })}
      onPress={pressed => {
        // `closest` also finds the picture from the video or avatar inside it. Presses on the name
        // or between the buttons find nothing and leave the window small.
        if (pressed.closest(`.${styles.picture}`)) enlarge();
      }}
    >
      <div className={styles.picture} title="Click to expand · drag to move">
        {tile && <MiniPicture tile={tile} other={other} />}
        {tile?.awaitsWatching && (
          <Button size="small" kind="primary" onClick={watch}>
            <Monitor /> Watch {other.displayName}'s screen
          </Button>
        )}
      </div>
      <div className={`row ${styles.miniName}`}>
        {tile?.connectionId && <PersonMarks talkKind="direct" connectionId={tile.connectionId} />}
        <b className="heading truncate" role="status">
          {status ?? other.displayName}
        </b>
        <MutedByYou userId={other.id} />
      </div>
      <AlsoHeard />
      <div ref={controls} className={styles.miniControls}>
        <PipButton talkKind="direct" />
        <TalkMuteButton talkKind="direct" />
        <TalkDeafenButton talkKind="direct" />
        {hasConversation && (
          <IconButton label="Open direct message" onClick={openConversation}>
            <MessageCircle />
          </IconButton>
        )}
        <IconButton label="Expand call" onClick={enlarge}>
          <Expand />
        </IconButton>
        <LeaveButton label="Leave call" kind="end" onLeave={useCall.getState().endCall} />
      </div>
      {EDGES.map(edge => (
        <Handle key={edge} edge={edge} onResize={moveSmall} />
      ))}
    </MovableBar>
  );
}

function MiniPicture({ tile, other }: { tile: TalkTile; other: PublicUser }) {
  const user = useAuth(state => state.user);
  const isFacingUser = useCall(state => state.cameraFacing === 'user');
  const isOwn = tile.connectionId === null;
  // A stream can already be there while it awaits watching. The avatar stays until the user
  // chooses to watch.
  if (!tile.stream || tile.awaitsWatching)
    return <Avatar {...getAvatarProps(isOwn ? (user ?? undefined) : other)} />;
  // Only the user's own front camera is mirrored, as people expect of their own image. Mirroring a
  // screen or the rear camera would make text unreadable.
  return (
    <StreamVideo
      stream={tile.stream}
      remote={!isOwn}
      mirrored={isOwn && tile.kind === 'camera' && isFacingUser}
    />
  );
}

/** An edge or corner that can be dragged to resize the window. With the keyboard, the window can only be moved. */
function Handle({ edge, onResize }: { edge: Edge; onResize(rect: Rect): void }) {
  // Set from press to release, and undefined when nothing is dragged. A ref is enough, because it
  // never affects what is rendered.
  const held = useRef<{ readonly rect: Rect; readonly x: number; readonly y: number }>(undefined);
  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    const { currentTarget, pointerId, clientX, clientY } = event;
    // The handle must be a direct child of the window's element, because its parent is what gets
    // measured. The measured box is used because the stored rectangle may be empty or lack a size.
    const box = currentTarget.parentElement?.getBoundingClientRect();
    if (!box) return;
    // Keeps the press from reaching the bar, which would take it as a press or a move of the
    // window.
    event.stopPropagation();
    // Moves keep arriving here even when the pointer gets ahead of the thin handle.
    currentTarget.setPointerCapture(pointerId);
    const rect = { x: box.left, y: box.top, width: box.width, height: box.height };
    held.current = { rect, x: clientX, y: clientY };
  };
  const onPointerMove = ({ clientX, clientY }: PointerEvent) => {
    if (!held.current) return;
    const { rect, x, y } = held.current;
    const view = { width: window.innerWidth, height: window.innerHeight };
    // Applies the whole distance since the press to the rectangle from the press, not each small
    // step to the last result. A pointer that goes past the smallest size and comes back therefore
    // meets the edge where it left it. Pressing at x 400 and moving to 450 on the right-hand side
    // always adds 50 to the first width.
    onResize(resizeRect(rect, edge, { x: clientX - x, y: clientY - y }, view));
  };
  // Also runs when the browser cancels the pointer. Otherwise, later moves over the handle would
  // go on resizing.
  const handleRelease = () => {
    held.current = undefined;
  };
  return (
    <i
      className={styles.handle}
      data-edge={edge}
      aria-hidden="true"
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={handleRelease}
      onPointerCancel={handleRelease}
    />
  );
}
