/**
 * The combo for each action id: the modifiers in a fixed order and the key's physical code, as in `Ctrl+Shift+KeyM`. Empty
 * if the action has no shortcut.
 */
export type KeybindMap = Readonly<Record<string, string>>;

/**
 * All actions that can have a shortcut, as listed in the settings. Each runs the control with the same name, which the
 * voice channel and the call must both have.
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

/** Returns the combo of a key press, or null while only modifiers are pressed. */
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

/** True if this key can type something, alone or with Shift or AltGr. AltGr arrives as Ctrl with Alt. */
export const canWrite = ({ key, ctrlKey, metaKey, altKey }: KeyPress): boolean =>
  !/^F\d/.test(key) && (altKey ? ctrlKey || !/^[a-z\d]$/i.test(key) : !(ctrlKey || metaKey));

let capturing = false;

/** Call this with true while the user records a new shortcut, so that existing shortcuts do nothing. */
export function setCapturingKeybind(on: boolean): void {
  capturing = on;
}

export const isCapturingKeybind = (): boolean => capturing;

/** True for every field, including checkboxes and sliders. */
export function isEditableTarget(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  return ['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName) || target.isContentEditable;
}

/** True only for fields that take text. */
export const isTextField = (target: EventTarget | null): boolean =>
  isEditableTarget(target) &&
  target instanceof Element &&
  !target.matches('[type=checkbox], [type=radio], [type=range], [type=file]');
