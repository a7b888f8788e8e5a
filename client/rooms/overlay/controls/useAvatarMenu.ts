import { type PointerEvent, useRef, useState } from 'react';
import type { People } from '#chat/people.ts';
import { useLongPress } from '#ui/layers/useLongPress.ts';
import type { UserMenuTarget } from '#voice/UserMenu.tsx';
import { useRoomViewStore } from '../roomView.ts';

/**
 * The right mouse button also turns the camera, so the menu doesn't open if the mouse moves further than this
 * while the button is held.
 */
const MAX_CLICK_MOVE_PX = 6;
const RIGHT = 2;

/** Opens the menu for a person in the room after a right click or a long press on their character. */
export function useAvatarMenu(people: People) {
  const store = useRoomViewStore();
  const [target, setTarget] = useState<UserMenuTarget | null>(null);
  const pressed = useRef<{ readonly x: number; readonly y: number } | null>(null);

  function open(x: number, y: number) {
    const userId = store.getState().scene?.pickAvatar(x, y);
    if (userId) setTarget({ x, y, userId, name: people.get(userId)?.displayName ?? 'Member' });
  }
  const { handlers = {} } = useLongPress(open);
  return {
    target,
    close: () => setTarget(null),
    handlers: {
      ...handlers,
      onPointerDownCapture({ button, clientX, clientY }: PointerEvent) {
        if (button === RIGHT) pressed.current = { x: clientX, y: clientY };
      },
      onPointerMoveCapture({ clientX, clientY }: PointerEvent) {
        const from = pressed.current;
        if (from && Math.hypot(clientX - from.x, clientY - from.y) > MAX_CLICK_MOVE_PX)
          pressed.current = null;
      },
      onPointerUpCapture({ button, clientX, clientY }: PointerEvent) {
        if (button !== RIGHT || !pressed.current) return;
        pressed.current = null;
        // A captured mouse doesn't point at anyone.
        if (!document.pointerLockElement) open(clientX, clientY);
      },
      onContextMenu: (event: { preventDefault(): void }) => event.preventDefault(),
    },
  };
}
