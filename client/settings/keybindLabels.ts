import type { KeybindActionId } from '#core/settings/keybinds.ts';

type KeybindAction = { readonly id: KeybindActionId; readonly label: string; readonly hint: string };

/** The actions as the settings list them. */
export const KEYBIND_ACTIONS: readonly KeybindAction[] = [
  { id: 'toggleMute', label: 'Toggle mute', hint: 'Mute or unmute your microphone' },
  { id: 'toggleDeafen', label: 'Toggle deafen', hint: 'Stop hearing others (also mutes you)' },
  { id: 'toggleCamera', label: 'Toggle camera', hint: 'Turn your camera on or off' },
  { id: 'toggleScreen', label: 'Toggle screen share', hint: 'Start or stop sharing your screen' },
  { id: 'disconnect', label: 'Disconnect', hint: 'Leave the voice channel or end the call' },
];

const KEY_NAMES: Readonly<Record<string, string>> = {
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
  Escape: 'Esc',
  Backspace: '⌫',
};

/** What a key cap shows for a physical key code. */
export function keyCodeLabel(code: string): string {
  const [, group, rest = ''] = /^(Key|Digit|Numpad)(.+)$/.exec(code) ?? [];
  if (group) return group === 'Numpad' ? `Num ${rest}` : rest;
  return KEY_NAMES[code] ?? code;
}

/** The key caps of a combo; none when it is empty. */
export function keybindLabelParts(combo: string): string[] {
  if (!combo) return [];
  return combo.split('+').map(part => (part === 'Meta' ? 'Win' : keyCodeLabel(part)));
}
