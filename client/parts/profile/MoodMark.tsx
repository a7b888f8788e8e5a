/*
 * Draws a mood's emoji as one labelled image, so that a screen reader hears the mood's name
 * instead of the emoji's own.
 */
import styles from './marks.module.css';

type MoodMarkProps = {
  /** The stored mood. Named moods are animated. */
  mood: string;
  emoji: string;
  label: string;
  size: number;
};

export const MoodMark = ({ mood, emoji, label, size }: MoodMarkProps) => (
  <span
    className={styles.mood}
    data-mood={mood}
    style={{ fontSize: size }}
    role="img"
    title={`Feeling ${label.toLowerCase()}`}
    aria-label={`Mood: ${label}`}
  >
    {emoji}
  </span>
);
