import { useEffect } from 'react';
import { type VoiceControls, voice } from '../voiceLink.ts';
import { DEFAULT_KEYBINDS, isCapturingKeybind, isEditableTarget, matchesKeybind } from './keybinds.ts';
import { useSettings } from './settings.ts';

const isAction = (id: string): id is keyof VoiceControls => Object.hasOwn(DEFAULT_KEYBINDS, id);

/** Steers the joined voice channel, else the active call. False when there is neither, or no such action. */
export function runKeybindAction(action: string): boolean {
  const controls = voice().channelControls() ?? voice().callControls();
  if (!controls || !isAction(action)) return false;
  controls[action]();
  return true;
}

function onKeyDown(event: KeyboardEvent) {
  if (isCapturingKeybind() || event.repeat || isEditableTarget(event.target)) return;
  const { keybinds } = useSettings.getState();
  const action = Object.keys(keybinds).find(id => matchesKeybind(event, keybinds[id]));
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
