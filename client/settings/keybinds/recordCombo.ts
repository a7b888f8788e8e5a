import { canWrite, type KeybindMap, keybindFromEvent, setCapturingKeybind } from '#core/settings/keybinds.ts';

/** The keys with one more binding. Whatever action had the combo before loses it. */
export function withKeybind(keybinds: KeybindMap, action: string, combo: string): KeybindMap {
  const others = Object.entries(keybinds).map(([id, known]) => [id, known === combo ? '' : known]);
  return { ...Object.fromEntries(others), [action]: combo };
}

/**
 * Takes every key press before anything else can, until one makes a combo; the Escape key gives null instead. So does Tab,
 * which still moves the focus: as a key of its own it would turn the microphone on at every step through a call. Gives the
 * function that ends it early.
 */
export function recordCombo(onEnd: (combo: string | null) => void): () => void {
  const take = (event: KeyboardEvent) => {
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
    window.removeEventListener('keydown', take, true);
    setCapturingKeybind(false);
  };
  window.addEventListener('keydown', take, true);
  setCapturingKeybind(true);
  return stop;
}
