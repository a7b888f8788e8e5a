import { EMOJIS } from '../emojis.ts';

/** The named moods. */
export const MOODS = [
  { id: 'cozy', emoji: '☕', label: 'Cozy' },
  { id: 'happy', emoji: '😊', label: 'Happy' },
  { id: 'sleepy', emoji: '😴', label: 'Sleepy' },
  { id: 'excited', emoji: '🎉', label: 'Excited' },
  { id: 'chill', emoji: '🌙', label: 'Chill' },
  { id: 'focused', emoji: '📚', label: 'Focused' },
  { id: 'loved', emoji: '💖', label: 'Loved' },
  { id: 'gaming', emoji: '🕹️', label: 'Gaming' },
] as const;

/** What a stored mood shows: a named one, or any emoji of the catalogue under its first keyword. Null for anything else. */
export function moodShown(mood: string | null): { readonly emoji: string; readonly label: string } | null {
  const named = MOODS.find(({ id }) => id === mood);
  if (named) return named;
  const other = EMOJIS.find(({ e }) => e === mood);
  return other ? { emoji: other.e, label: other.k.replace(/ .*/, '') } : null;
}
