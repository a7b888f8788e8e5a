import { useEffect, useEffectEvent } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { isEditableTarget } from '#core/settings/keybinds.ts';

/** A 3D room lies in front of everything, and has keys of its own. */
function isRoomInFront(): boolean {
  const { room, tabletOpen } = useRoom.getState();
  return room !== null && !tabletOpen;
}

/** Single keys that work while a screen is there: `m` also with Shift, `Escape` by its name. Typing is never one. */
export function useKeyShortcuts(enabled: boolean, actions: Readonly<Record<string, () => void>>): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, altKey, repeat, isComposing } = event;
    if (event.defaultPrevented || isComposing || ctrlKey || metaKey || altKey || repeat) return;
    if (isRoomInFront() || isEditableTarget(document.activeElement)) return;
    const action = actions[key.length === 1 ? key.toLowerCase() : key];
    if (!action) return;
    event.preventDefault();
    action();
  });
  useEffect(() => {
    if (!enabled) return;
    const onKeyDown = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [enabled]);
}
