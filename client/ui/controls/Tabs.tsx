import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { useScrollEdges } from './useScrollEdges.ts';

type TabsProps<Value extends string> = {
  /** Accessible name of the tab bar. */
  label: string;
  /** The selected tab. Undefined while the panel shows something that has no tab. */
  value: Value | undefined;
  onChange(value: NoInfer<Value>): void;
  /** Value, content, and an accessible name if the content isn't clear on its own. */
  tabs: readonly (readonly [Value, ReactNode, name?: string])[];
  /** Stacks the tabs vertically, beside the panel. */
  vertical?: boolean;
  /** Class name for tabs that don't look like the usual bar. */
  variant?: string;
  className?: string;
};

const getTabForKey = (key: string, current: number, count: number, vertical = false): number | undefined => {
  if (key === (vertical ? 'ArrowUp' : 'ArrowLeft')) return (current + count - 1) % count;
  if (key === (vertical ? 'ArrowDown' : 'ArrowRight')) return (current + 1) % count;
  if (key === 'Home') return 0;
  return key === 'End' ? count - 1 : undefined;
};

/**
 * Tabs above or beside their panel. The arrow keys switch tabs, and the Tab key moves into the panel. If the tabs
 * don't fit, their bar scrolls.
 */
export function Tabs<Value extends string>(props: TabsProps<Value>) {
  const { label, value, onChange, tabs, vertical, variant = 'segmented', className } = props;
  const barRef = useRef<HTMLDivElement>(null);
  useScrollEdges(barRef);
  const selected = tabs.findIndex(([tab]) => tab === value);
  useLayoutEffect(() => {
    const bar = barRef.current;
    const tab = bar?.children[selected];
    if (!bar || !(tab instanceof HTMLElement)) return;
    // Not `scrollIntoView`, which also moves the page. Centred, so that the next tab stays visible as a
    // sign that there are more.
    const middle = tab.offsetLeft + tab.offsetWidth / 2;
    bar.scrollTo({ left: middle - bar.clientWidth / 2 });
  }, [selected]);

  const switchByKey = (event: KeyboardEvent<HTMLElement>) => {
    const index = getTabForKey(event.key, selected, tabs.length, vertical);
    const next = index === undefined ? undefined : tabs[index];
    if (index === undefined || !next) return;
    event.preventDefault();
    onChange(next[0]);
    const button = event.currentTarget.children[index];
    if (button instanceof HTMLElement) button.focus({ preventScroll: true });
  };
  return (
    <div
      ref={barRef}
      className={joinClasses(variant, className)}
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
