/*
 * Holds the frame around the table's controls: a header with the hide button, the title and the
 * game, then the given children with any error below them. A separate component shows an error by
 * itself when there is no panel to hold it.
 */
import { ArrowLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { GlassError, NoteLine } from '#ui/notices/NoteLine.tsx';
import styles from './panel.module.css';

type TablePanelProps = {
  readonly title: string;
  readonly game: string | null;
  readonly status: TableSnapshot['status'] | undefined;
  readonly error: string;
  onHide(): void;
  readonly children: ReactNode;
};

/**
 * An empty error adds no line, and a null game leaves the title alone in the heading. An undefined
 * status leaves out the data-status attribute.
 */
export const TablePanel = ({ title, game, status, error, onHide, children }: TablePanelProps) => (
  <Glass className={styles.panel} role="complementary" aria-label={`${title} panel`} data-status={status}>
    <header>
      <IconButton label="Hide table panel" onClick={onHide}>
        <ArrowLeft />
      </IconButton>
      <h2 className="heading">
        {title} {game && <small>{game}</small>}
      </h2>
    </header>
    <div className={styles.body}>
      {children}
      {error && <NoteLine text={error} isError />}
    </div>
  </Glass>
);

/** Shows an error while the panel is hidden. */
export const TableError = ({ text }: { text: string }) => (
  <GlassError className={styles.error}>{text}</GlassError>
);
