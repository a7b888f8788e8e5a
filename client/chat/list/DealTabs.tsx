import { Tabs } from '#ui/controls/Tabs.tsx';
import type { DealFilter, dealCounts } from './deals.ts';
import styles from './list.module.css';

interface DealTabsProps {
  readonly counts: ReturnType<typeof dealCounts>;
  readonly value: DealFilter;
  onChange(filter: DealFilter): void;
}

/** Chooses one kind of deal. Channels without deals have no tabs. */
export function DealTabs({ counts, value, onChange }: DealTabsProps) {
  if (counts.length === 0) return null;
  const tabs = counts.map(({ id, emoji, label, count }) => {
    const text = (
      <>
        {emoji} {label} <small>{count}</small>
      </>
    );
    return [id, text] as const;
  });
  return (
    <Tabs<DealFilter>
      label="Deals"
      className={styles.deals}
      value={value}
      onChange={onChange}
      tabs={[['all', 'All'], ...tabs]}
    />
  );
}
