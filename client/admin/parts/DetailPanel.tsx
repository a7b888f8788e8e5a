/*
 * Lays out the details of one account or server beside a table. `WithPanel` places table and
 * panel, `DetailPanel` takes its header from the loaded data and leaves the body to `LoadedView`,
 * and `Facts` lists labelled values.
 */
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import type { LoadedData } from '#core/loading/useLoaded.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { LoadedView } from './LoadedView.tsx';
import styles from './panel.module.css';

type DetailPanelProps<Details> = {
  readonly of: 'account' | 'server';
  readonly from: LoadedData<Details>;
  head(details: Details): { readonly face: ReactNode; readonly title: string; readonly sub: string };
  onClose(): void;
  readonly children: (details: Details) => ReactNode;
};

/** Details of a table row, shown beside the table. */
export function DetailPanel<Details>({ of, from, head, onClose, children }: DetailPanelProps<Details>) {
  // Undefined until the data is there. The panel then has a general label and no title, but it can
  // already be closed.
  const known = from.data && head(from.data);
  const label = of === 'account' ? 'Account details' : 'Server details';
  return (
    <aside className={styles.panel} aria-label={known ? `${label} for ${known.title}` : label}>
      <header>
        {known?.face}
        <div className="grow">
          {known && <h2 className="heading truncate">{known.title}</h2>}
          {known && <small>{known.sub}</small>}
        </div>
        <IconButton label={`Close ${of} details`} onClick={onClose}>
          <X />
        </IconButton>
      </header>
      <div className={`scroll ${styles.inside}`}>
        <LoadedView from={from}>{children}</LoadedView>
      </div>
    </aside>
  );
}

/**
 * A falsy `panel` selects the single layout, so callers can pass the result of a condition
 * directly.
 */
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

/** A label and its value, or false to show neither. */
export type Fact = readonly [string, ReactNode] | false;

/**
 * The label is also the React key, so labels must be unique within one list. A false entry adds no
 * row: two facts and one false give two rows.
 */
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
