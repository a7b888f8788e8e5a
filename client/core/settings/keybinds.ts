/** Action id → combo: the held modifiers in fixed order and the key's physical code, as in `Ctrl+Shift+KeyM`. Empty: unbound. */
export type KeybindMap = Readonly<Record<string, string>>;

/**
 * Every action that a key can have, as the settings list them. What it does is the control of the same name: the voice
 * channel and the call have to offer one for each.
 */
export const KEYBIND_ACTIONS = [
  {
    id: 'toggleMute',
    label: 'Toggle mute',
    hint: 'Mute or unmute your microphone',
    defaultCombo: 'Ctrl+Shift+KeyM',
  },
  {
    id: 'toggleDeafen',
    label: 'Toggle deafen',
    hint: 'Stop hearing others (also mutes you)',
    defaultCombo: 'Ctrl+Shift+KeyD',
  },
  {
    id: 'toggleCamera',
    label: 'Toggle camera',
    hint: 'Turn your camera on or off',
    defaultCombo: 'Ctrl+Shift+KeyV',
  },
  {
    id: 'toggleScreen',
    label: 'Toggle screen share',
    hint: 'Start or stop sharing your screen',
    defaultCombo: 'Ctrl+Shift+KeyK',
  },
  {
    id: 'disconnect',
    label: 'Disconnect',
    hint: 'Leave the voice channel or end the call',
    defaultCombo: 'Ctrl+Shift+KeyH',
  },
] as const;

export type KeybindActionId = (typeof KEYBIND_ACTIONS)[number]['id'];

export const DEFAULT_KEYBINDS: KeybindMap = Object.fromEntries(
  KEYBIND_ACTIONS.map(({ id, defaultCombo }) => [id, defaultCombo]),
);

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

/** Whether this key may write something, alone or with Shift or AltGr, which comes as Ctrl with Alt. */
export const canWrite = ({ key, ctrlKey, metaKey, altKey }: KeyPress): boolean =>
  !/^F\d/.test(key) && (altKey || !(ctrlKey || metaKey));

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

/** Whether they write a text there, and choose or turn on nothing. */
export const isTextField = (target: EventTarget | null): boolean =>
  isEditableTarget(target) &&
  target instanceof Element &&
  !target.matches('[type=checkbox], [type=radio], [type=range], [type=file]');
