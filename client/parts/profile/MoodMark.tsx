import styles from './marks.module.css';

type MoodMarkProps = {
  /** As it is stored. A named one moves. */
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
