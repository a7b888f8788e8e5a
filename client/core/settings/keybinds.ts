/** Action id → combo: the held modifiers in fixed order and the key's physical code, as in `Ctrl+Shift+KeyM`. Empty: unbound. */
export type KeybindMap = Readonly<Record<string, string>>;

export const DEFAULT_KEYBINDS = {
  toggleMute: 'Ctrl+Shift+KeyM',
  toggleDeafen: 'Ctrl+Shift+KeyD',
  toggleCamera: 'Ctrl+Shift+KeyV',
  toggleScreen: 'Ctrl+Shift+KeyK',
  disconnect: 'Ctrl+Shift+KeyH',
} as const satisfies KeybindMap;

export type KeybindActionId = keyof typeof DEFAULT_KEYBINDS;

const MODIFIER_KEYS = ['Control', 'Alt', 'Shift', 'Meta'];

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'metaKey'>;

/** The combo of a key press; null while only modifiers are down. */
export function keybindFromEvent(event: KeyPress): string | null {
  if (MODIFIER_KEYS.includes(event.key)) return null;
  const parts = [
    event.ctrlKey && 'Ctrl',
    event.altKey && 'Alt',
    event.shiftKey && 'Shift',
    event.metaKey && 'Meta',
    event.code,
  ];
  return parts.filter(Boolean).join('+');
}

export function matchesKeybind(event: KeyPress, combo: string | undefined): boolean {
  return Boolean(combo) && keybindFromEvent(event) === combo;
}

let capturing = false;

/** Set while the settings record a new binding, so that pressing an existing one does not act. */
export function setCapturingKeybind(on: boolean): void {
  capturing = on;
}

export const isCapturingKeybind = (): boolean => capturing;

/** Whether key presses on this target are typing. */
export function isEditableTarget(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  return ['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName) || target.isContentEditable;
}
