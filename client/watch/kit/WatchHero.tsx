import type { ReactNode } from 'react';
import { classes } from '#ui/classes.ts';
import styles from './hero.module.css';

type WatchHeroProps = {
  label?: string;
  over: string;
  title: string;
  text: string;
  /** What there is, each with its word. */
  figures: readonly (readonly [figure: number | string, word: string])[];
  figuresLabel?: string;
  /** Fills the right side, and says nothing that the words do not say. */
  picture: ReactNode;
  /** Lower, for what stands above a list. */
  low?: boolean;
  /** Between the text and the figures. */
  children?: ReactNode;
};

/** Heads a shelf with its posters in the evening light. */
export function WatchHero(props: WatchHeroProps) {
  const { label, over, title, text, figures, figuresLabel, picture, low, children } = props;
  return (
    <section className={classes('stage', styles.hero, low && styles.low)} aria-label={label}>
      <div className={styles.about}>
        <span className="over">{over}</span>
        <h2 className="heading">{title}</h2>
        <p>{text}</p>
        {children}
        <ul className={styles.figures} aria-label={figuresLabel}>
          {figures.map(([figure, word]) => (
            <li key={word}>
              <b>{figure}</b> {word}
            </li>
          ))}
        </ul>
      </div>
      <div className={styles.picture} aria-hidden="true">
        {picture}
      </div>
    </section>
  );
}
