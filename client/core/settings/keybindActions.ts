import { useEffect } from 'react';
import { voice } from '../voiceLink.ts';
import { isCapturingKeybind, isEditableTarget, KEYBIND_ACTIONS, matchesKeybind } from './keybinds.ts';
import { useSettings } from './settings.ts';

/** Steers the joined voice channel, else the active call. False when there is neither, or no such action. */
function runKeybindAction(id: string): boolean {
  const controls = voice().channelControls() ?? voice().callControls();
  // Stored settings may name actions of another version.
  const action = KEYBIND_ACTIONS.find(known => known.id === id);
  if (!controls || !action) return false;
  controls[action.id]();
  return true;
}

function onKeyDown(event: KeyboardEvent) {
  if (isCapturingKeybind() || event.repeat) return;
  const { keybinds } = useSettings.getState();
  const action = Object.keys(keybinds).find(id => matchesKeybind(event, keybinds[id]));
  if (isEditableTarget(event.target)) {
    // In text fields they do nothing. The browser must not open its own tools for them either; V still pastes.
    const isInTalk = voice().channelControls() ?? voice().callControls();
    if (action && isInTalk && event.code !== 'KeyV') event.preventDefault();
    return;
  }
  if (action && runKeybindAction(action)) {
    event.preventDefault();
    event.stopPropagation();
  }
}

/** The window's one keybind listener; the workspace mounts it. */
export function useKeybinds(): void {
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
