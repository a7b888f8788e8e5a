import { type ComponentProps, type MouseEvent, type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '../classes.ts';
import { itemForKey } from './menuKeys.ts';
import { useLayer } from './useLayer.ts';
import { useOutsidePress } from './useOutsidePress.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

interface MenuProps {
  /** The button it hangs from, or the point that was pressed. */
  at: Anchor;
  label: string;
  /** Called when an item was chosen, too. */
  onClose(): void;
  /** `MenuItem`s, parted by `<hr />`. */
  children: ReactNode;
}

const ITEMS = '[role^="menuitem"]:enabled';

/** Mounted means open. On phones it rises from the bottom. */
export function Menu({ at, label, onClose, children }: MenuProps) {
  const panel = useRef<HTMLDivElement>(null);
  const items = () => [...(panel.current?.querySelectorAll<HTMLElement>(ITEMS) ?? [])];

  usePlacement(panel, at, { gap: at instanceof Element ? 6 : 0, align: 'start', side: 'below' });
  useOutsidePress(panel, at, onClose);
  useLayer(
    panel,
    event => {
      const all = items();
      const next = itemForKey(
        event.key,
        all.map(item => item.textContent),
        all.findIndex(item => item.matches(':focus')),
      );
      const closes = event.key === 'Escape' || event.key === 'Tab';
      if (next === undefined && !closes) return;
      event.preventDefault();
      if (next !== undefined) all[next]?.focus();
      if (closes) onClose();
    },
    ITEMS,
  );
  const closeAfterChoice = ({ target }: MouseEvent) => {
    if (target instanceof Element && target.closest(ITEMS)) onClose();
  };

  return createPortal(
    <>
      <div className="scrim phone-only" onClick={onClose} aria-hidden="true" />
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the items are buttons, which the keyboard clicks as well */}
      <div
        ref={panel}
        className="float menu placed"
        role="menu"
        aria-label={label}
        tabIndex={-1}
        onClick={closeAfterChoice}
      >
        {children}
      </div>
    </>,
    document.body,
  );
}

interface MenuItemProps extends ComponentProps<'button'> {
  icon?: ReactNode;
  danger?: boolean;
}

export function MenuItem({ icon, danger, children, ...rest }: MenuItemProps) {
  return (
    <button
      type="button"
      role="menuitem"
      tabIndex={-1}
      {...rest}
      className={classes('row-item', danger && 'danger')}
    >
      {icon}
      <span className="grow cut">{children}</span>
    </button>
  );
}
