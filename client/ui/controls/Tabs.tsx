import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { classes } from '../classes.ts';
import { useScrollEdges } from './useScrollEdges.ts';

type TabsProps<Value extends string> = {
  /** What the tabs switch. */
  label: string;
  /** Undefined while something else takes the panel's place. */
  value: Value | undefined;
  onChange(value: NoInfer<Value>): void;
  /** Each with what it says, and its name where that is not the same. */
  tabs: readonly (readonly [Value, ReactNode, name?: string])[];
  /** One below the other, beside the panel. */
  vertical?: boolean;
  /** The look of another kind of tabs, in place of the bar's. */
  look?: string;
  className?: string;
};

/** Which tab a key leads to. */
const tabForKey = (key: string, current: number, count: number, vertical = false): number | undefined => {
  if (key === (vertical ? 'ArrowUp' : 'ArrowLeft')) return (current + count - 1) % count;
  if (key === (vertical ? 'ArrowDown' : 'ArrowRight')) return (current + 1) % count;
  if (key === 'Home') return 0;
  return key === 'End' ? count - 1 : undefined;
};

/** Tabs over the panel below them. The arrow keys switch; the Tab key goes on into the panel. What does not fit scrolls. */
export function Tabs<Value extends string>(props: TabsProps<Value>) {
  const { label, value, onChange, tabs, vertical, look = 'segmented', className } = props;
  const line = useRef<HTMLDivElement>(null);
  useScrollEdges(line);
  const selected = tabs.findIndex(([tab]) => tab === value);
  useLayoutEffect(() => {
    const bar = line.current;
    const tab = bar?.children[selected];
    if (!bar || !(tab instanceof HTMLElement)) return;
    // Not `scrollIntoView`, which moves the page as well. The neighbour stays in sight, to show that there is more.
    const middle = tab.offsetLeft + tab.offsetWidth / 2;
    bar.scrollTo({ left: middle - bar.clientWidth / 2 });
  }, [selected]);

  const switchByKey = (event: KeyboardEvent<HTMLElement>) => {
    const index = tabForKey(event.key, selected, tabs.length, vertical);
    const next = index === undefined ? undefined : tabs[index];
    if (index === undefined || !next) return;
    event.preventDefault();
    onChange(next[0]);
    const button = event.currentTarget.children[index];
    if (button instanceof HTMLElement) button.focus({ preventScroll: true });
  };
  return (
    <div
      ref={line}
      className={classes(look, className)}
      role="tablist"
      aria-label={label}
      aria-orientation={vertical ? 'vertical' : undefined}
      onKeyDown={switchByKey}
    >
      {tabs.map(([tab, text, name], index) => (
        <button
          key={tab}
          type="button"
          role="tab"
          aria-label={name}
          aria-selected={tab === value}
          tabIndex={index === Math.max(selected, 0) ? 0 : -1}
          onClick={() => onChange(tab)}
        >
          {text}
        </button>
      ))}
    </div>
  );
}
