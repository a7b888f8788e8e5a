const KEY_NAMES: Readonly<Record<string, string>> = {
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
  Escape: 'Esc',
  Backspace: '⌫',
};

/** What a key cap shows for a physical key code. */
function keyCodeLabel(code: string): string {
  const [, group, rest = ''] = /^(Key|Digit|Numpad)(.+)$/.exec(code) ?? [];
  if (group) return group === 'Numpad' ? `Num ${rest}` : rest;
  return KEY_NAMES[code] ?? code;
}

/** The key caps of a combo; none when it is empty. */
export function keybindLabelParts(combo: string): string[] {
  if (!combo) return [];
  return combo.split('+').map(part => (part === 'Meta' ? 'Win' : keyCodeLabel(part)));
}
