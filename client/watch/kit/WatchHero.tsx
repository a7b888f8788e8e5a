import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './hero.module.css';

type WatchHeroProps = {
  label?: string;
  overline: string;
  title: string;
  text: string;
  /** Numbers with their labels. */
  stats: readonly (readonly [value: number | string, name: string])[];
  statsLabel?: string;
  /** Fills the right side. Hidden from screen readers, so it must not contain information. */
  picture: ReactNode;
  /** Reduces the height, for use above a list. */
  low?: boolean;
  /** Shown between the text and the numbers. */
  children?: ReactNode;
};

/** The heading of a Watch section, with posters. */
export function WatchHero(props: WatchHeroProps) {
  const { label, overline, title, text, stats, statsLabel, picture, low, children } = props;
  return (
    <section className={joinClasses('stage', styles.hero, low && styles.low)} aria-label={label}>
      <div className={styles.about}>
        <span className="overline">{overline}</span>
        <h2 className="heading">{title}</h2>
        <p>{text}</p>
        {children}
        <ul className={styles.figures} aria-label={statsLabel}>
          {stats.map(([value, name]) => (
            <li key={name}>
              <b>{value}</b> {name}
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
