/*
 * Maps keys to player actions, leaving modifier shortcuts, keys pressed in an input and keys
 * without an action alone.
 */
import type { KeyboardEvent } from 'react';
import { getShortcutKey } from '../shortcutKey.ts';

type PlayerActions = {
  onToggle(): void;
  onMute?(): void;
  onFullScreen?(): void;
};

/** Returns the key handler for a player. Sliders inside it handle their own keys. */
export function playerKeys({ onToggle, onMute, onFullScreen }: PlayerActions) {
  const actions: Partial<Record<string, () => void>> = {
    ' ': onToggle,
    k: onToggle,
    m: onMute,
    f: onFullScreen,
  };
  return (event: KeyboardEvent): void => {
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
    if (isShortcut || event.target instanceof HTMLInputElement) return;
    const action = actions[getShortcutKey(event)];
    if (!action) return;
    // Runs for repeats too, so holding the space bar doesn't scroll the page, although the action
    // runs only once.
    event.preventDefault();
    if (!event.repeat) action();
  };
}
