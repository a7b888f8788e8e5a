import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import styles from './panel.module.css';

type DetailPanelProps = {
  readonly label: string;
  readonly closeLabel: string;
  onClose(): void;
  /** Missing while it loads. */
  readonly head?: { readonly face: ReactNode; readonly title: string; readonly sub: string };
  readonly children: ReactNode;
};

/** The details of a table's row, beside the table. */
export const DetailPanel = ({ label, closeLabel, onClose, head, children }: DetailPanelProps) => (
  <aside className={styles.panel} aria-label={label}>
    <header>
      {head?.face}
      <div className="grow">
        {head && <h2 className="heading truncate">{head.title}</h2>}
        {head && <small>{head.sub}</small>}
      </div>
      <IconButton label={closeLabel} onClick={onClose}>
        <X />
      </IconButton>
    </header>
    <div className={`scroll ${styles.inside}`}>{children}</div>
  </aside>
);

/** A table's page, and the panel that may be open beside it. */
export const WithPanel = ({
  children,
  panel,
}: {
  readonly children: ReactNode;
  readonly panel: ReactNode;
}) => (
  <div className={panel ? styles.split : styles.single}>
    {children}
    {panel}
  </div>
);

/** A label and its value; false where there is nothing to say. */
export type Fact = readonly [string, ReactNode] | false;

export const Facts = ({ facts }: { readonly facts: readonly Fact[] }) => (
  <dl className={styles.facts}>
    {facts.map(
      fact =>
        fact && (
          <div key={fact[0]}>
            <dt>{fact[0]}</dt>
            <dd>{fact[1]}</dd>
          </div>
        ),
    )}
  </dl>
);
