import { formatList } from '#core/text/format.ts';

/** Lists the people in a voice channel in a few words. `names` contains everyone, with "you" for the user. */
export function getOccupantSummary(names: readonly string[]): string {
  const named = names.length > 3 ? [...names.slice(0, 2), `${names.length - 2} others`] : names;
  const text = formatList(named);
  return text.charAt(0).toLocaleUpperCase() + text.slice(1);
}
