import { useEffect } from 'react';
import { isStrayKey, unlessTyped } from '../strayTyping.ts';
import { voice } from '../voiceLink.ts';
import {
  canWrite,
  isCapturingKeybind,
  isEditableTarget,
  KEYBIND_ACTIONS,
  matchesKeybind,
} from './keybinds.ts';
import { useSettings } from './settings.ts';

/** Of the joined voice channel, else of the active call. */
const talkControls = () => voice().channelControls() ?? voice().callControls();

/** A key that may be meant for something else than its shortcut. */
function isTaken(event: KeyboardEvent, isLayerOpen: () => boolean): boolean {
  const isWriting = canWrite(event);
  // With V, a field pastes.
  if (isEditableTarget(event.target)) return isWriting || event.code === 'KeyV' || event.defaultPrevented;
  return isWriting && (event.defaultPrevented || isLayerOpen() || isStrayKey(event));
}

function press(event: KeyboardEvent): void {
  const { keybinds } = useSettings.getState();
  const id = Object.keys(keybinds).find(one => matchesKeybind(event, keybinds[one]));
  // Stored settings may name actions of another version.
  const action = KEYBIND_ACTIONS.find(known => known.id === id)?.id;
  if (!action || !talkControls()) return;
  event.preventDefault();
  event.stopPropagation();
  const act = () => talkControls()?.[action]();
  if (canWrite(event)) unlessTyped(() => talkControls()?.opens(action) ?? null, act);
  else act();
}

/** The window's one keybind listener; the workspace mounts it. Behind a layer, keys that could write something rest. */
export function useKeybinds(isLayerOpen: () => boolean): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCapturingKeybind() && !event.repeat && !isTaken(event, isLayerOpen)) press(event);
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [isLayerOpen]);
}
