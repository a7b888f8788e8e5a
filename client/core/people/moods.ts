/**
 * Defines the named moods and finds one by its id.
 */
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

/**
 * Undefined for null or an unknown id, so `getMoodDisplay` then tries the emoji catalogue.
 */
export const findMood = (mood: string | null) => MOODS.find(({ id }) => id === mood);
