const KEY_NAMES: Readonly<Record<string, string>> = {
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
  Escape: 'Esc',
  Backspace: '⌫',
};

/** Returns the text on the key cap for a physical key code. */
function getKeyLabel(code: string): string {
  const [, group, rest = ''] = /^(Key|Digit|Numpad)(.+)$/.exec(code) ?? [];
  if (group) return group === 'Numpad' ? `Num ${rest}` : rest;
  return KEY_NAMES[code] ?? code;
}

/** Returns the key caps for a combo. Empty if there is no combo. */
export function keybindLabelParts(combo: string): string[] {
  if (!combo) return [];
  return combo.split('+').map(part => (part === 'Meta' ? 'Win' : getKeyLabel(part)));
}
