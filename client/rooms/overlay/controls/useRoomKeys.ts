import { type RefObject, useEffect, useEffectEvent } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { isCapturingKeybind, isEditableTarget, matchesKeybind } from '#core/settings/keybinds.ts';
import { useSettings } from '#core/settings/settings.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import { useRoomViewStore } from '../roomView.ts';
import { getEmoteSlots } from './emoteSlots.ts';

/** Returns true if a key is for the room, and not for a text field, a panel or a voice shortcut. */
function isForRoom(event: KeyboardEvent): boolean {
  const { repeat, isComposing, ctrlKey, shiftKey, altKey, metaKey, target } = event;
  if (event.defaultPrevented || repeat || isComposing || ctrlKey || shiftKey || altKey || metaKey)
    return false;
  if (isLayerOpen() || isCapturingKeybind() || isEditableTarget(target)) return false;
  return !Object.values(useSettings.getState().keybinds).some(combo => matchesKeybind(event, combo));
}

/**
 * Handles the room's shortcuts, except those for walking. With `onUnfocusedKey`, they also work while nothing has the
 * focus, for example after a click beside the controls. Each key pressed in that state is also passed to `onUnfocusedKey`.
 */
export function useRoomKeys(
  frame: RefObject<HTMLElement | null>,
  onUnfocusedKey?: (event: KeyboardEvent) => void,
): void {
  const store = useRoomViewStore();
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const { session, isTvFocused, isFirstPerson } = store.getState();
    const isUnfocused = onUnfocusedKey !== undefined && event.target === document.body;
    const isInside = event.target instanceof Node && frame.current?.contains(event.target);
    if (!(isInside || isUnfocused) || frame.current?.inert) return;
    if (isUnfocused) onUnfocusedKey(event);
    if (isTvFocused || !isForRoom(event)) return;
    const emote = getEmoteSlots().find(({ key }) => event.code === `Digit${key}`);
    if (event.code === 'KeyV') store.setState({ isFirstPerson: !isFirstPerson });
    else if (event.code === 'KeyQ') useRoom.getState().openTablet();
    else if (emote) void session?.emote(emote.id);
    else return;
    event.preventDefault();
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
