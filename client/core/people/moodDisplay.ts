import { EMOJIS } from '../text/emojis.ts';
import { findMood } from './moods.ts';

/**
 * Returns what to show for a stored mood: a named mood, or any emoji of the catalogue with its first keyword as the
 * label. Null for anything else.
 */
export function getMoodDisplay(
  mood: string | null,
): { readonly emoji: string; readonly label: string } | null {
  const named = findMood(mood);
  if (named) return named;
  const other = EMOJIS.find(({ e }) => e === mood);
  return other ? { emoji: other.e, label: other.k.replace(/ .*/, '') } : null;
}
