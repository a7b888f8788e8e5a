/*
 * Renders the room as a dialog, with the controls around a stage element that is handed to
 * useOpenRoom. The session, scene, messages and similar state come from the room view store, while
 * the count that opens the memories panel is kept here. Voice tiles are read once and passed to
 * both the scene and the television. Escape passes through one handler that undoes a single step
 * per press and closes the room last.
 */
import { useRef, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { isEditableTarget } from '#core/settings/keybinds.ts';
import { tablesForTheme } from '#rules/rooms/themes.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { keepTabInside } from '#ui/layers/focus/keepTabInside.ts';
import { isLayerOpen, pressBackInside } from '#ui/layers/layerStack.ts';
import { useIdleHide } from '#voice/controls/useIdleHide.ts';
import { useTalkTiles } from '#voice/stage/useTalkTiles.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { UserMenu } from '#voice/UserMenu.tsx';
import { RoomChatPanel } from '../chat/RoomChatPanel.tsx';
import { CameraViews } from './controls/CameraViews.tsx';
import { RoomHeader } from './controls/RoomHeader.tsx';
import { RoomToolbar } from './controls/RoomToolbar.tsx';
import { ScenePrompts } from './controls/ScenePrompts.tsx';
import { HintLine, StatusLine } from './controls/StatusLine.tsx';
import { useAvatarMenu } from './controls/useAvatarMenu.ts';
import { useRoomKeys } from './controls/useRoomKeys.ts';
import styles from './lounge.module.css';
import type { LoungeProps } from './loungeProps.ts';
import { useRoomView, useRoomViewStore } from './roomView.ts';
import { SharedScreens } from './television/SharedScreens.tsx';
import { TvBox } from './television/TvBox.tsx';
import { useTvScreen } from './television/useTvScreen.ts';
import { useIsRoomCovered } from './useIsRoomCovered.ts';
import { useOpenRoom } from './useOpenRoom.ts';
import { useSceneUpdates } from './useSceneUpdates.ts';

// Loaded on demand, because not every visit needs them.
const TableGames = lazyComponent(() => import('../boards/TableGames.tsx'));
/**
 * Loads the countdown, which mounts the memories panel itself once it is over.
 */
const Memories = lazyComponent(() => import('../memories/PhotoCountdown.tsx'));

/** The controls stay visible while the toolbar has the mouse or the focus, or a list is open. */
const IN_USE = [
  '.lounge-overlay [role="toolbar"]:is(:hover, :focus-within)',
  '.lounge-overlay [aria-haspopup][aria-expanded="true"]',
].join();

export function RoomFrame(props: LoungeProps) {
  const { channelId, channelName, roomTheme, userId, usersById, den, headerExtras, children } = props;
  const { onClose, onRequestLeave, onMemories } = props;
  // For reading the scene at the moment a photo is taken, which may be later than the last render.
  const store = useRoomViewStore();
  const session = useRoomView(view => view.session);
  const scene = useRoomView(view => view.scene);
  const isTvFocused = useRoomView(view => view.isTvFocused);
  const messages = useRoomView(view => view.messages);
  const memoriesVersion = useRoomView(view => view.memoriesVersion);

  const frame = useRef<HTMLElement>(null);
  const stage = useRef<HTMLDivElement>(null);
  const tablet = useRef<HTMLButtonElement>(null);
  // Handed to TableGames and called on Escape. A result of true means that a piece was put back
  // and the key is used up. While it is null, Escape goes on to the next step.
  const putBack = useRef<() => boolean>(null);
  // While something covers the room, the dialog is inert and not modal, and the scene takes no
  // input.
  const isBehind = useIsRoomCovered();
  /** False while decorating, because the editor beside the room must stay reachable by keyboard. */
  const isAlone = !den?.isDecorating;
  const isSeen = useRoomView(view => view.isSeen);
  const isIdle = useIdleHide(!isBehind && isSeen, IN_USE);

  /** Number of photos requested since the memories panel was opened. Null while the panel is closed. */
  const [photosAsked, setPhotosAsked] = useState<number | null>(null);
  // The count is also the key of the panel. A photo requested while it is closed turns null into
  // 1, and another turns 1 into 2, which mounts it anew and counts down again. Opening without a
  // photo gives 0 if it was closed, and leaves an open panel as it is.
  const openMemories = (withPhoto: boolean) => setPhotosAsked(asked => (asked ?? 0) + (withPhoto ? 1 : 0));
  const closeMemories = () => setPhotosAsked(null);
  useOpenRoom(props, { stage, tablet, openMemories, closeMemories });
  const tiles = useTalkTiles('voice');
  useSceneUpdates({ tiles, people: usersById, den, isInputOn: !isBehind });
  const menu = useAvatarMenu(usersById);
  const tv = useTvScreen(tiles);

  // Takes native events, because it is called from the section and also handed to useRoomKeys.
  // Skipped are keys that something inside has already handled, such as Escape in a caption field,
  // keys that belong to text composition, and all keys while a layer is open.
  const handleKey = (event: KeyboardEvent) => {
    if (event.defaultPrevented || event.isComposing || isLayerOpen() || !frame.current) return;
    if (isAlone) keepTabInside(event, frame.current);
    if (event.key !== 'Escape') return;
    // Marks the key as handled, so that the same event reaching this handler again does not undo a
    // second step.
    event.preventDefault();
    // Each press of Escape does only one of these steps: leave a text field, put back a selected piece, leave
    // the game, close the room.
    if (scene && isEditableTarget(event.target)) scene.focus();
    else if (!putBack.current?.() && !pressBackInside(frame.current)) onClose();
  };
  // While decorating, handleKey runs only for keys that bubble up to the section, so Escape
  // pressed elsewhere on the page doesn't close the room through it.
  useRoomKeys(frame, isAlone ? handleKey : undefined);
  const disconnect = () => {
    // The parent takes over completely here: this function then neither leaves the call nor closes
    // the room.
    if (onRequestLeave) return onRequestLeave();
    // Not awaited, so the room closes without waiting until the call has been left.
    void useVoice.getState().leave();
    onClose();
  };

  // A den with an empty list keeps it and gets no table games. The tables of the theme apply only
  // if there is no den or it has no list.
  const tables = den?.tables ?? tablesForTheme(roomTheme);
  return (
    <section
      ref={frame}
      className={joinClasses(
        'lounge-overlay stage',
        den && 'den-overlay',
        isIdle && 'lounge-ui-idle',
        isTvFocused && styles.watching,
        styles.room,
      )}
      role="dialog"
      aria-modal={(isAlone && !isBehind) || undefined}
      aria-label={`3D Lounge in ${channelName}`}
      inert={isBehind}
      onKeyDown={({ nativeEvent }) => handleKey(nativeEvent)}
    >
      <div ref={stage} className={styles.stage} {...menu.handlers} />
      <ScenePrompts />
      <RoomHeader
        channelName={channelName}
        theme={roomTheme}
        userId={userId}
        people={usersById}
        isOwnDen={den !== undefined && channelId === userId}
        extras={headerExtras}
        onClose={onClose}
      />
      <TvBox userId={userId} isShared={tv.isShown} onWatch={tv.takeOff} />
      {TableGames && session && scene && tables.length > 0 && (
        <TableGames session={session} scene={scene} usersById={usersById} tables={tables} putBack={putBack} />
      )}
      <footer className={styles.foot}>
        <SharedScreens tv={tv} userId={userId} people={usersById} />
        <StatusLine />
        <RoomChatPanel session={session} messages={messages} usersById={usersById} userId={userId} />
        {photosAsked !== null && (
          <Memories
            // Starts again with each photo.
            key={photosAsked}
            roomId={channelId}
            userId={userId}
            reloadKey={memoriesVersion}
            takePhoto={async () => (await store.getState().scene?.snapshot()) ?? null}
            onLoaded={onMemories}
            autoSnap={photosAsked > 0}
            onClose={closeMemories}
          />
        )}
        <HintLine />
        <RoomToolbar
          tablet={tablet}
          onClose={onClose}
          onDisconnect={disconnect}
          memories={
            den && {
              isOpen: photosAsked !== null,
              // Opening by hand turns null into 0, so the panel appears at once, without a
              // countdown. Closing goes back to null, so the next requested photo counts from 1
              // again.
              toggle() {
                if (photosAsked !== null) return closeMemories();
                den.onBoard(-1);
                openMemories(false);
              },
            }
          }
        />
        <CameraViews />
      </footer>
      {menu.target && <UserMenu talkKind="voice" target={menu.target} onClose={menu.close} />}
      {children}
    </section>
  );
}
