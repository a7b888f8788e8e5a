import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { isTextField } from '#core/settings/keybinds.ts';
import { canContinueTyping, focusMain } from '#ui/layers/focus/focusNear.ts';
import { findOpeners } from '#ui/layers/layerStack.ts';
import { createLoungeScene } from '../scene/createLoungeScene.ts';
import { createDenServices } from './denInRoom.ts';
import type { LoungeProps } from './loungeProps.ts';
import { openRoom } from './openRoom.ts';
import { useRoomViewStore } from './roomView.ts';
import { useIsRoomCovered } from './useIsRoomCovered.ts';

type Elements = {
  readonly stage: RefObject<HTMLDivElement | null>;
  readonly tablet: RefObject<HTMLButtonElement | null>;
  openMemories(withPhoto: boolean): void;
  closeMemories(): void;
};

/** Enters the room when the component mounts, and leaves when it unmounts. */
export function useOpenRoom(props: LoungeProps, { stage, tablet, ...memories }: Elements): void {
  useEnteredRoom(props);
  useRunningRoom(props, stage, memories);
  const wasTyping = useReturnToTyping();
  // While decorating, the mouse isn't captured again, because the user needs the pointer.
  useTablet(tablet, () => wasTyping.current || props.den?.isDecorating === true);
}

/** Registers the room that the user is in. When they leave, the focus returns to what opened the room. */
function useEnteredRoom(props: LoungeProps): void {
  const { channelId, channelName } = props;
  const getProps = useEffectEvent(() => props);
  // Runs before the first paint, so that the rest of the app is inert from the start.
  useLayoutEffect(() => {
    // In a den, the focused button may belong to the loader, which is removed later. That's why `findOpeners` also returns
    // the elements that had the focus before.
    const openers = findOpeners();
    useRoom
      .getState()
      .enter({ id: channelId, name: getProps().channelName, close: () => getProps().onClose() });
    return () => {
      useRoom.getState().exit(channelId);
      // The element that opened the room can't get the focus until the app has reacted to the exit and is no longer inert.
      requestAnimationFrame(() => {
        const opener = openers.find(one => one.checkVisibility());
        if (document.activeElement !== document.body) return;
        if (opener instanceof HTMLElement && canContinueTyping(opener)) opener.focus();
        else focusMain();
      });
    };
  }, [channelId]);
  useLayoutEffect(() => {
    const { room } = useRoom.getState();
    if (room?.id === channelId) useRoom.setState({ room: { ...room, name: channelName } });
  }, [channelId, channelName]);
}

type Memories = Pick<Elements, 'openMemories' | 'closeMemories'>;

/** Connects to the room and shows it in 3D, always in its current theme. */
function useRunningRoom(props: LoungeProps, stage: Elements['stage'], memories: Memories): void {
  const { channelId, roomTheme } = props;
  const view = useRoomViewStore();
  const room = useRef<ReturnType<typeof openRoom>>(null);
  const getProps = useEffectEvent(() => props);
  const open = useEffectEvent((container: HTMLElement) => {
    const { userId, den } = props;
    return openRoom({
      container,
      view,
      channelId,
      userId,
      theme: roomTheme,
      den: den && createDenServices(den, { den: () => getProps().den, ...memories }),
      createScene: createLoungeScene,
      people: () => getProps().usersById,
      onSession: session => getProps().onSession?.(session),
      onOver() {
        const { onOver, onClose } = getProps();
        if (onOver) onOver();
        else onClose();
      },
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new ID means another room
  useEffect(() => {
    if (!stage.current) return;
    const opened = open(stage.current);
    room.current = opened;
    return opened.close;
  }, [stage, channelId]);

  const shownTheme = useRef(roomTheme);
  useEffect(() => {
    if (roomTheme === shownTheme.current) return;
    // Several changes within one frame only build one scene.
    const frame = requestAnimationFrame(() => {
      shownTheme.current = roomTheme;
      room.current?.changeTheme(roomTheme);
    });
    return () => cancelAnimationFrame(frame);
  }, [roomTheme]);
}

/**
 * Returns the focus to a text field of the room after the user ends a call or closes the tablet. The returned ref is true
 * if the user was typing in the room when the call or the tablet covered it.
 */
function useReturnToTyping(): RefObject<boolean> {
  const isBehind = useIsRoomCovered();
  const wasTyping = useRef(false);
  useLayoutEffect(() => {
    if (!isBehind) return;
    // The call or the tablet may already have the focus, so look for the last focused element in the inert room.
    const focused = findOpeners().find(one => one.closest('[inert]'));
    wasTyping.current = focused !== undefined && isTextField(focused);
    if (!(focused instanceof HTMLElement)) return;
    // Restores the focus before the next key press, which would otherwise make the user walk and
    // move the focus to the scene.
    return () => {
      queueMicrotask(() => {
        const { activeElement } = document;
        // An element that has just become inert may still have the focus until the next frame.
        if (activeElement === document.body || activeElement?.closest('[inert]')) focused.focus();
      });
    };
  }, [isBehind]);
  return wasTyping;
}

/**
 * Shows other people that the user is looking at their tablet. When it closes, the mouse turns the camera again, unless
 * the focus stays elsewhere.
 */
function useTablet(tablet: Elements['tablet'], staysElsewhere: () => boolean): void {
  const view = useRoomViewStore();
  const isFocusElsewhere = useEffectEvent(staysElsewhere);
  const isTabletOut = useRoom(state => state.tabletOpen);
  useEffect(() => {
    if (!isTabletOut) return;
    void view.getState().session?.setTablet(true);
    return () => {
      const { session, scene } = view.getState();
      void session?.setTablet(false);
      if (isFocusElsewhere()) return;
      tablet.current?.focus();
      // Move the focus first, because capturing the mouse focuses the scene.
      setTimeout(() => scene?.resumeMouseLook());
    };
  }, [isTabletOut, view, tablet]);
}
