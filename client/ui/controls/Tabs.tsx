import type { KeyboardEvent, ReactNode } from 'react';
import { classes } from '../classes.ts';

interface TabsProps<Value extends string> {
  /** What the tabs switch. */
  label: string;
  value: Value;
  onChange(value: NoInfer<Value>): void;
  tabs: readonly (readonly [Value, ReactNode])[];
  className?: string;
}

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/** Tabs over the panel below them. The arrow keys switch; the Tab key goes on into the panel. */
export function Tabs<Value extends string>({ label, value, onChange, tabs, className }: TabsProps<Value>) {
  const switchByKey = (event: KeyboardEvent<HTMLElement>) => {
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    const index = (tabs.findIndex(([tab]) => tab === value) + step + tabs.length) % tabs.length;
    const next = tabs[index];
    if (next) onChange(next[0]);
    const button = event.currentTarget.children[index];
    if (button instanceof HTMLElement) button.focus();
  };
  return (
    <div className={classes('seg', className)} role="tablist" aria-label={label} onKeyDown={switchByKey}>
      {tabs.map(([tab, text]) => (
        <button
          key={tab}
          type="button"
          role="tab"
          aria-selected={tab === value}
          tabIndex={tab === value ? 0 : -1}
          onClick={() => onChange(tab)}
        >
          {text}
        </button>
      ))}
    </div>
  );
}
