import { type ComponentProps, useEffect, useEffectEvent, useRef } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '../classes.ts';
import type { Wishes } from './placement.ts';
import { useLayer } from './useLayer.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

interface FloatingProps extends Omit<ComponentProps<'div'>, 'ref'> {
  at: Anchor;
  wishes: Wishes;
  /** Called by the Escape key and by a press outside. */
  onClose(): void;
  /** Every other key; see `useLayer`. */
  onKey(event: KeyboardEvent, panel: HTMLElement): void;
  /** What gets the focus at first. */
  focusFirst?: string;
}

/** What menus and popovers have in common: a panel beside its anchor, on phones at the bottom of the screen. */
export function Floating({ at, wishes, onClose, onKey, focusFirst, className, ...rest }: FloatingProps) {
  const panel = useRef<HTMLDivElement>(null);
  usePlacement(panel, at, wishes);
  useLayer(
    panel,
    event => {
      if (event.key !== 'Escape') {
        if (panel.current) onKey(event, panel.current);
        return;
      }
      event.preventDefault();
      onClose();
    },
    focusFirst,
  );

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    if (!(target instanceof Element) || panel.current?.contains(target)) return;
    // The control that opened the panel closes it by itself, and the scrim waits for the whole tap:
    // gone before the finger is lifted, it would let the tap through to what lies beneath.
    const waits = at instanceof Element && at.contains(target);
    if (!waits && !target.matches('.phone-only')) onClose();
  });
  useEffect(() => {
    document.addEventListener('pointerdown', closeOnPressOutside);
    return () => document.removeEventListener('pointerdown', closeOnPressOutside);
  }, []);

  return createPortal(
    <>
      <div className="scrim phone-only" onClick={onClose} aria-hidden="true" />
      <div {...rest} ref={panel} className={classes('float placed', className)} tabIndex={-1} />
    </>,
    document.body,
  );
}
