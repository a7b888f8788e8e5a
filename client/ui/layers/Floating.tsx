import { type ComponentProps, type MouseEvent, useEffect, useEffectEvent, useRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import type { Layer } from './layerStack.ts';
import { Overlay } from './Overlay.tsx';
import type { Placement } from './placement.ts';
import { SheetGrip } from './SheetGrip.tsx';
import { useLayer } from './useLayer.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

type FloatingProps = Omit<ComponentProps<'div'>, 'ref'> & {
  at: Anchor;
  placement: Placement;
  /** Called on Escape, on a press outside and, on phones, on a swipe down. */
  onClose(): void;
  onKey?: Layer['onKey'];
  /** Selector of the element that gets the focus first. */
  focusFirst?: string;
  /** A press outside only closes the panel and doesn't reach the page below. Phones always do this. */
  shielding?: boolean;
};

/** Base of menus and popovers: a panel beside its anchor, or a sheet at the bottom of the screen on phones. */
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
  usePlacement(panel, at, placement);
  const isNewest = useLayer(panel, { onClose, onKey, focusFirst });

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    // Each press outside closes one panel. A press inside a panel that was opened from this one closes neither.
    if (!(target instanceof Element) || panel.current?.contains(target) || !isNewest()) return;
    // The control that opened the panel also closes it. A press on the scrim closes the panel only on click: if the scrim
    // disappeared before the finger is lifted, the tap would reach the page below.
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
      <div {...rest} ref={panel} className={joinClasses('float placed scroll', className)} tabIndex={-1}>
        <SheetGrip sheet={panel} onClose={onClose} />
        {children}
      </div>
    </Overlay>
  );
}
