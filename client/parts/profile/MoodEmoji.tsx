import { moodShown } from '#core/people/moods.ts';
import styles from './marks.module.css';

interface MoodEmojiProps {
  /** A named mood, which moves, or any emoji, which does not. */
  mood: string | null;
  /** In pixels. */
  size?: number;
}

/** How somebody feels, beside their name. */
export function MoodEmoji({ mood, size = 18 }: MoodEmojiProps) {
  const shown = moodShown(mood);
  if (!shown) return null;
  return (
    <span
      className={styles.mood}
      data-mood={mood}
      style={{ fontSize: size }}
      role="img"
      title={`Feeling ${shown.label.toLowerCase()}`}
      aria-label={`Mood: ${shown.label}`}
    >
      {shown.emoji}
    </span>
  );
}
