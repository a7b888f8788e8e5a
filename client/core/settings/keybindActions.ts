import { useEffect } from 'react';
import { unlessTyped } from '../input/strayTyping.ts';
import { getVoice, type VoiceControls } from '../voiceLink.ts';
import {
  canWrite,
  isCapturingKeybind,
  isEditableTarget,
  KEYBIND_ACTIONS,
  type KeybindActionId,
  matchesKeybind,
} from './keybinds.ts';
import { useSettings } from './settings.ts';

/**
 * Of the joined voice channel, else of the active call. What is on in the call alone is turned off there: the key that hides
 * somebody must not show them to the channel.
 */
function talkControls(action: KeybindActionId): VoiceControls | null {
  const channel = getVoice().channelControls();
  const call = getVoice().callControls();
  const isOnInCallAlone = channel?.opens(action) && call?.opens(action) === null;
  return isOnInCallAlone ? call : (channel ?? call);
}

/** A key of its own, such as a plain letter: it may as well belong to a word, or choose from a menu. */
const isPlain = (event: KeyboardEvent): boolean => canWrite(event) && !event.altKey;

/** A key that may be meant for something else than its shortcut. */
function isTaken(event: KeyboardEvent, isLayerOpen: () => boolean): boolean {
  // With V, a field pastes.
  if (isEditableTarget(event.target))
    return canWrite(event) || event.code === 'KeyV' || event.defaultPrevented;
  return isPlain(event) && (event.defaultPrevented || isLayerOpen());
}

function press(event: KeyboardEvent): void {
  const { keybinds } = useSettings.getState();
  const id = Object.keys(keybinds).find(one => matchesKeybind(event, keybinds[one]));
  // Stored settings may name actions of another version.
  const action = KEYBIND_ACTIONS.find(known => known.id === id)?.id;
  if (!action || !talkControls(action)) return;
  event.preventDefault();
  event.stopPropagation();
  const act = () => talkControls(action)?.[action]();
  if (isPlain(event)) unlessTyped(event, () => talkControls(action)?.opens(action) ?? null, act);
  else act();
}

/** The window's one keybind listener; the workspace mounts it. Behind a layer, plain keys rest. */
export function useKeybinds(isLayerOpen: () => boolean): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCapturingKeybind() && !event.repeat && !isTaken(event, isLayerOpen)) press(event);
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [isLayerOpen]);
}
