/**
 * The key of a shortcut, a letter in lower case. Where the keyboard writes another script, such as Greek, the place of the
 * key tells the letter.
 */
export function shortcutKey({ key, code }: { readonly key: string; readonly code: string }): string {
  const [, letter] = (/\P{ASCII}/u.test(key) && /^Key(.)$/.exec(code)) || [];
  const name = letter ?? key;
  return name.length === 1 ? name.toLowerCase() : name;
}
