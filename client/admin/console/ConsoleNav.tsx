import { ShieldCheck } from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { Count } from '#ui/marks/Count.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import { SectionLabel } from '#ui/rows/SectionLabel.tsx';
import styles from './console.module.css';
import { ADMIN_SECTIONS, type AdminNavCounts, type AdminTab, getTabKey } from './sections.ts';

type ConsoleNavProps = {
  readonly current: AdminTab;
  readonly counts: AdminNavCounts;
  onChoose(tab: AdminTab): void;
  /** The console's title, with the time until it locks. */
  readonly head: ReactNode;
};

export const ConsoleGlyph = () => (
  <span className={styles.glyph} aria-hidden="true">
    <ShieldCheck />
  </span>
);

/** Shows the keyboard shortcut of a control. Hidden from screen readers, which read the control's name. */
export const KeyCap = ({ children }: { readonly children: string }) => (
  <span aria-hidden="true">
    <kbd>{children}</kbd>
  </span>
);

export function ConsoleNav({ current, counts, onChoose, head }: ConsoleNavProps) {
  const tabs = useRef<HTMLDivElement>(null);
  // On phones, the tabs scroll sideways, so a tab that was opened by a button elsewhere may be out of view.
  useEffect(() => {
    const tab = current && tabs.current?.querySelector('[aria-current]');
    if (tab) tab.scrollIntoView({ block: 'nearest', inline: 'center' });
  }, [current]);
  return (
    <nav className={`sheet ${styles.nav}`} aria-label="Console sections">
      {head}
      <div ref={tabs} className={`scroll ${styles.tabs}`}>
        {ADMIN_SECTIONS.map(({ name, tabs }) => (
          <div key={name}>
            <SectionLabel>{name}</SectionLabel>
            {tabs.map(({ id, label, Icon }) => {
              const waiting = id === 'reports' || id === 'files' ? counts[id] : 0;
              const key = getTabKey(id);
              return (
                <RowItem
                  key={id}
                  icon={<Icon />}
                  end={waiting > 0 ? <Count n={waiting} /> : key && <KeyCap>{key}</KeyCap>}
                  aria-current={id === current ? 'page' : undefined}
                  onClick={() => onChoose(id)}
                >
                  {label}
                </RowItem>
              );
            })}
          </div>
        ))}
      </div>
      <p className={styles.keys}>
        <kbd>/</kbd> find anything · <kbd>1</kbd>–<kbd>9</kbd> switch
      </p>
    </nav>
  );
}
