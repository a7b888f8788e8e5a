import { type ComponentProps, type MouseEvent, useEffect, useEffectEvent, useRef } from 'react';
import { classes } from '../classes.ts';
import type { Layer } from './layerStack.ts';
import { Overlay } from './Overlay.tsx';
import { keepAnchorVisible, type Placement } from './placement.ts';
import { SheetGrip } from './SheetGrip.tsx';
import { useLayer } from './useLayer.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

type FloatingProps = Omit<ComponentProps<'div'>, 'ref'> & {
  at: Anchor;
  placement: Placement;
  /** Called by the Escape key, by a press outside, and by a flick on phones. */
  onClose(): void;
  onKey?: Layer['onKey'];
  /** What gets the focus at first. */
  focusFirst?: string;
  /** A press beside the panel only closes it, and reaches nothing beneath. On phones that is always so. */
  shielding?: boolean;
};

/** What menus and popovers have in common: a panel beside its anchor, on phones a sheet at the bottom of the screen. */
export function Floating({
  at,
  placement,
  onClose,
  onKey,
  focusFirst,
  shielding,
  className,
  children,
  ...rest
}: FloatingProps) {
  const panel = useRef<HTMLDivElement>(null);
  const scrim = useRef<HTMLDivElement>(null);
  usePlacement(panel, at, keepAnchorVisible(placement));
  const isNewest = useLayer(panel, { onClose, onKey, focusFirst });

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    // A press outside closes one panel at a time, and one in a panel that this one has opened closes neither.
    if (!(target instanceof Element) || panel.current?.contains(target) || !isNewest()) return;
    // The control that opened the panel closes it by itself, and the scrim waits for the whole tap:
    // gone before the finger is lifted, it would let the tap through to what lies beneath.
    const waits = at instanceof Element && at.contains(target);
    if (!waits && target !== scrim.current) onClose();
  });
  useEffect(() => {
    document.addEventListener('pointerdown', closeOnPressOutside);
    return () => document.removeEventListener('pointerdown', closeOnPressOutside);
  }, []);

  const closeByMenuPress = (event: MouseEvent) => {
    event.preventDefault();
    onClose();
  };
  return (
    <Overlay>
      <div
        ref={scrim}
        className={shielding ? 'scrim shield' : 'scrim phone-only'}
        onClick={onClose}
        onContextMenu={closeByMenuPress}
        aria-hidden="true"
      />
      <div {...rest} ref={panel} className={classes('float placed scroll', className)} tabIndex={-1}>
        <SheetGrip sheet={panel} onClose={onClose} />
        {children}
      </div>
    </Overlay>
  );
}
