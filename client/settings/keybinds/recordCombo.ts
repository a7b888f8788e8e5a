import { canWrite, type KeybindMap, keybindFromEvent, setCapturingKeybind } from '#core/settings/keybinds.ts';

/** Returns the shortcuts with `combo` assigned to `action`, and removed from any other action. */
export function withKeybind(keybinds: KeybindMap, action: string, combo: string): KeybindMap {
  const others = Object.entries(keybinds).map(([id, known]) => [id, known === combo ? '' : known]);
  return { ...Object.fromEntries(others), [action]: combo };
}

/**
 * Captures every key press until one makes a complete shortcut. Escape and Tab cancel with null. Tab also moves the focus
 * as usual. It can't be a shortcut on its own, because moving the focus during a call would turn on the microphone. Returns
 * a function that stops recording.
 */
export function recordCombo(onEnd: (combo: string | null) => void): () => void {
  const handleKey = (event: KeyboardEvent) => {
    if (event.key === 'Tab' && canWrite(event)) {
      stop();
      onEnd(null);
      return;
    }
    event.preventDefault();
    event.stopImmediatePropagation();
    const combo = event.key === 'Escape' ? null : keybindFromEvent(event);
    if (combo === null && event.key !== 'Escape') return;
    stop();
    onEnd(combo);
  };
  const stop = () => {
    window.removeEventListener('keydown', handleKey, true);
    setCapturingKeybind(false);
  };
  window.addEventListener('keydown', handleKey, true);
  setCapturingKeybind(true);
  return stop;
}
