import { listed } from '#core/format.ts';

/** Who is in a voice channel, in words. `names` holds everybody, oneself as "you". */
export function occupantSummary(names: readonly string[]): string {
  const named = names.length > 3 ? [...names.slice(0, 2), `${names.length - 2} others`] : names;
  const text = listed(named);
  return text.charAt(0).toLocaleUpperCase() + text.slice(1);
}
