import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { anchorScroll } from '#ui/anchorScroll.ts';
import { returnToPlace } from './returnToPlace.ts';
import styles from './sectionPage.module.css';

type SectionPageProps = {
  icon: ReactNode;
  title: string;
  hint: string;
  /** What switches or searches the whole page. It stays in view. */
  end?: ReactNode;
  children: ReactNode;
};

const toTop = (mark: Element | null) => mark?.closest('.scroll')?.scrollTo({ top: 0 });

/** Where this appears, something new is shown: the page begins at its top again. */
export const FromTop = () => <i ref={toTop} hidden />;

/** Where this appears, the page goes on where it was left: whoever looks into a conversation comes back to the same films. */
export function FromLastPlace({ of }: { of: string }) {
  const mark = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const page = mark.current?.closest('.scroll');
    return page ? returnToPlace(page, of) : undefined;
  }, [of]);
  return <i ref={mark} hidden />;
}

/** A page of Home, with its head above what scrolls. On phones its name stands beside the way back already. */
export const SectionPage = ({ icon, title, hint, end, children }: SectionPageProps) => (
  <>
    <header className={styles.head}>
      <span className={styles.glyph} aria-hidden="true">
        {icon}
      </span>
      <div className={`grow ${styles.name}`}>
        <h1 className="heading">{title}</h1>
        <p>{hint}</p>
      </div>
      {end}
    </header>
    <div ref={anchorScroll} className={`scroll ${styles.body}`}>
      {children}
    </div>
  </>
);
