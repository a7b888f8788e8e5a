/**
 * Returns the key of a shortcut, with letters in lower case. On keyboards for other scripts, such as Greek, the letter
 * comes from the position of the key.
 */
export function getShortcutKey({ key, code }: { readonly key: string; readonly code: string }): string {
  const [, letter] = (/\P{ASCII}/u.test(key) && /^Key(.)$/.exec(code)) || [];
  const name = letter ?? key;
  return name.length === 1 ? name.toLowerCase() : name;
}
