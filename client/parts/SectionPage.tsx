import type { ReactNode } from 'react';
import styles from './sectionPage.module.css';

type SectionPageProps = {
  icon: ReactNode;
  title: string;
  hint: string;
  /** Controls for the whole page, such as a search field. They don't scroll with the content. */
  end?: ReactNode;
  children: ReactNode;
};

const scrollPageToTop = (mark: Element | null) => mark?.closest('.scroll')?.scrollTo({ top: 0 });

/** Scrolls the page to its top on mount. Render this together with new content. */
export const ScrollToTop = () => <i ref={scrollPageToTop} hidden />;

/**
 * A page of Home, with a header above the scrolling part. On phones, the header has no title, because it is already
 * shown beside the back button.
 */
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
    <div className={`scroll ${styles.body}`}>{children}</div>
  </>
);
