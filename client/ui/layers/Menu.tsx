import { type ComponentProps, type MouseEvent, type ReactNode, useState } from 'react';
import { createTypeAhead, findItemForText } from '../controls/lists/typeAhead.ts';
import { joinClasses } from '../joinClasses.ts';
import { RowItem } from '../rows/RowItem.tsx';
import { Floating } from './Floating.tsx';
import { getItemForKey } from './focus/menuKeys.ts';
import { AT_POINT, type Placement } from './placement.ts';
import type { Anchor } from './usePlacement.ts';

type MenuProps = {
  /** The button that opened the menu, or the position that was pressed. */
  at: Anchor;
  label: string;
  /** Also called after an item is chosen. */
  onClose(): void;
  /** Defaults to below the button, or at the pointer. */
  placement?: Placement;
  /** See `Floating`. */
  shielding?: boolean;
  className?: string;
  /** `MenuItem`s, grouped with `<hr />`. */
  children: ReactNode;
};

const BELOW: Placement = { gap: 6, align: 'start', side: 'below' };
const ITEMS = '[role^="menuitem"]:not(:disabled)';
/**
 * Items that may delete something. They don't get the focus when the menu opens or the user types, because Enter or the
 * typed text could be meant for something else.
 */
const DANGEROUS_ITEM = '.danger';

/** A menu that is open while it is rendered. */
export function Menu({ at, label, onClose, placement, shielding, className, children }: MenuProps) {
  const [getTypedText] = useState(createTypeAhead);
  const handleKey = (event: KeyboardEvent, panel: HTMLElement) => {
    const items = [...panel.querySelectorAll<HTMLElement>(ITEMS)];
    const names = items.map(item => (item.matches(DANGEROUS_ITEM) ? '' : item.textContent));
    const current = items.findIndex(item => item.matches(':focus'));
    const typed = getTypedText(event);
    const next = typed ? findItemForText(typed, names, current) : getItemForKey(event.key, names, current);
    // After at least two different letters, a space is part of the typed text and doesn't press the focused item. After a
    // single letter, even if repeated, the space presses the item.
    const isInText = event.key === ' ' && new Set(typed).size > 2;
    if (next === undefined && event.key !== 'Tab' && !isInText) return;
    event.preventDefault();
    if (event.key === 'Tab') onClose();
    else if (next !== undefined) items[next]?.focus();
  };
  const closeAfterChoice = ({ target }: MouseEvent) => {
    if (target instanceof Element && target.closest(ITEMS)) onClose();
  };
  return (
    <Floating
      at={at}
      placement={placement ?? (at instanceof Element ? BELOW : AT_POINT)}
      onClose={onClose}
      onKey={handleKey}
      shielding={shielding}
      focusFirst={`${ITEMS}:not(${DANGEROUS_ITEM})`}
      className={joinClasses('menu', className)}
      role="menu"
      aria-label={label}
      onClick={closeAfterChoice}
    >
      {children}
    </Floating>
  );
}

/** A menu row. Reached with the arrow keys, not with Tab. */
export const MenuItem = (props: ComponentProps<typeof RowItem>) => (
  <RowItem role="menuitem" tabIndex={-1} {...props} />
);
