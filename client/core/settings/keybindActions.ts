import { useEffect } from 'react';
import { runUnlessTyping } from '../input/strayTyping.ts';
import { getVoice, type VoiceControls } from '../navigation/voice.ts';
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
 * Returns the controls of the joined voice channel, or of the active call if there is none. If something is on only in the
 * call, its key turns it off there: a key that hides the user's camera must not show it to the channel.
 */
function getTalkControls(action: KeybindActionId): VoiceControls | null {
  const channel = getVoice().channelControls();
  const call = getVoice().callControls();
  const isOnOnlyInCall = channel?.isOpening(action) && call?.isOpening(action) === false;
  return isOnOnlyInCall ? call : (channel ?? call);
}

/** True for a key without Ctrl or Alt, such as a plain letter. It may belong to a word, or choose from a menu. */
const isPlain = (event: KeyboardEvent): boolean => canWrite(event) && !event.altKey;

/** True if the key may be meant for something other than its shortcut. */
function isForSomethingElse(event: KeyboardEvent, isLayerOpen: () => boolean): boolean {
  // In fields, shortcuts with the V key paste.
  if (isEditableTarget(event.target))
    return canWrite(event) || event.code === 'KeyV' || event.defaultPrevented;
  return isPlain(event) && (event.defaultPrevented || isLayerOpen());
}

function press(event: KeyboardEvent): void {
  const { keybinds } = useSettings.getState();
  const id = Object.keys(keybinds).find(one => matchesKeybind(event, keybinds[one]));
  // The stored settings may contain actions of another version.
  const action = KEYBIND_ACTIONS.find(one => one.id === id)?.id;
  const controls = action && getTalkControls(action);
  if (!controls) return;
  const act = () => getTalkControls(action)?.[action]();
  if (isPlain(event)) runUnlessTyping(event, controls.isOpening(action), act);
  else {
    event.preventDefault();
    event.stopPropagation();
    act();
  }
}

/**
 * Handles all keyboard shortcuts of the window. Used once, by the workspace. Plain keys do nothing while a layer is open.
 */
export function useKeybinds(isLayerOpen: () => boolean): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCapturingKeybind() && !event.repeat && !isForSomethingElse(event, isLayerOpen)) press(event);
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [isLayerOpen]);
}
