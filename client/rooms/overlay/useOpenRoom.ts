import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { takesText } from '#core/settings/keybinds.ts';
import { focusMain, mayWriteOn } from '#ui/layers/focus/focusNear.ts';
import { findOpeners } from '#ui/layers/layerStack.ts';
import { createLoungeScene } from '../scene/createLoungeScene.ts';
import { denServices } from './denInRoom.ts';
import type { LoungeProps } from './loungeProps.ts';
import { openRoom } from './openRoom.ts';
import { useRoomViewStore } from './roomView.ts';
import { useIsRoomBehind } from './useIsRoomBehind.ts';

type Elements = {
  readonly stage: RefObject<HTMLDivElement | null>;
  /** The button that takes out the tablet. */
  readonly tablet: RefObject<HTMLButtonElement | null>;
  openMemories(withPhoto: boolean): void;
  closeMemories(): void;
};

/** Enters the room when its view is mounted, and leaves it with that. */
export function useOpenRoom(props: LoungeProps, { stage, tablet, ...memories }: Elements): void {
  const { channelId, channelName, roomTheme } = props;
  const view = useRoomViewStore();
  const room = useRef<ReturnType<typeof openRoom>>(null);
  const now = useEffectEvent(() => props);

  // Before anything is painted, so that the rest of the app is out of reach by then.
  useLayoutEffect(() => {
    // A den has a loader before it, whose button is gone by the end.
    const openers = findOpeners();
    useRoom.getState().enter({ id: channelId, name: now().channelName, close: () => now().onClose() });
    return () => {
      useRoom.getState().exit(channelId);
      // What opened the room can take the focus again only when the app has heard of it.
      requestAnimationFrame(() => {
        const opener = openers.find(one => one.checkVisibility());
        if (document.activeElement !== document.body) return;
        if (opener instanceof HTMLElement && mayWriteOn(opener)) opener.focus();
        else focusMain();
      });
    };
  }, [channelId]);
  useLayoutEffect(() => {
    const { room } = useRoom.getState();
    if (room?.id === channelId) useRoom.setState({ room: { ...room, name: channelName } });
  }, [channelId, channelName]);

  const open = useEffectEvent((container: HTMLElement) => {
    const { userId, den } = props;
    return openRoom({
      container,
      view,
      channelId,
      userId,
      theme: roomTheme,
      den: den && denServices(den, { den: () => now().den, ...memories }),
      createScene: createLoungeScene,
      people: () => now().usersById,
      onSession: session => now().onSession?.(session),
      onOver() {
        const { onOver, onClose } = now();
        if (onOver) onOver();
        else onClose();
      },
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another room is another stay
  useEffect(() => {
    if (!stage.current) return;
    const opened = open(stage.current);
    room.current = opened;
    return opened.close;
  }, [stage, channelId]);

  const shownTheme = useRef(roomTheme);
  useEffect(() => {
    if (roomTheme === shownTheme.current) return;
    // Several changes within one frame build one room.
    const frame = requestAnimationFrame(() => {
      shownTheme.current = roomTheme;
      room.current?.changeTheme(roomTheme);
    });
    return () => cancelAnimationFrame(frame);
  }, [roomTheme]);

  const isBehind = useIsRoomBehind();
  /** Somebody was writing to the room when something came over it. */
  const hasText = useRef(false);
  useLayoutEffect(() => {
    if (!isBehind) return;
    // What lies over the room may have the focus already. The room itself is inert by now.
    const focused = findOpeners().find(one => one.closest('[inert]'));
    hasText.current = focused !== undefined && takesText(focused);
    if (!(focused instanceof HTMLElement)) return;
    // After a call that came while the user wrote to the room, or a look at the tablet, they go on writing. The next
    // letter must not be first: it would walk, and take the keyboard with it.
    return () => {
      queueMicrotask(() => {
        const { activeElement } = document;
        // Until the next picture, what has just been put out of reach may still have it.
        if (activeElement === document.body || activeElement?.closest('[inert]')) focused.focus();
      });
    };
  }, [isBehind]);

  const isTabletOut = useRoom(state => state.tabletOpen);
  useEffect(() => {
    if (!isTabletOut) return;
    void view.getState().session?.setTablet(true);
    return () => {
      const { session, scene } = view.getState();
      void session?.setTablet(false);
      // Who decorates a den needs the mouse to point.
      if (hasText.current || now().den?.isDecorating) return;
      tablet.current?.focus();
      // The focus comes first: the mouse is captured by what has it.
      setTimeout(() => scene?.resumeMouseLook());
    };
  }, [isTabletOut, view, tablet]);
}
