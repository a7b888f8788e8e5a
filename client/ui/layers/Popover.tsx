import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Floating } from './Floating.tsx';
import type { Placement } from './placement.ts';
import type { Anchor } from './usePlacement.ts';

type PopoverProps = {
  at: Anchor;
  label: string;
  onClose(): void;
  /** Defaults to below the anchor. */
  placement?: Placement;
  /** Selector of the element that gets the focus first. Defaults to the first field. */
  focusFirst?: string;
  /** In pixels. Longer content scrolls. */
  maxHeight?: number;
  className?: string;
  children: ReactNode;
};

const BELOW: Placement = { gap: 8, align: 'center', side: 'below' };

/** A small panel beside the control that opened it. Open while it is rendered. */
export function Popover({
  at,
  label,
  onClose,
  placement = BELOW,
  focusFirst,
  maxHeight,
  className,
  children,
}: PopoverProps) {
  return (
    <Floating
      at={at}
      placement={placement}
      focusFirst={focusFirst}
      style={{ maxHeight }}
      onClose={onClose}
      className={joinClasses('popover', className)}
      role="dialog"
      aria-label={label}
    >
      {children}
    </Floating>
  );
}
