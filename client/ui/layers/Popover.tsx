import type { ReactNode } from 'react';
import { Floating } from './Floating.tsx';
import { keepTabInside } from './keepTabInside.ts';
import type { Anchor } from './usePlacement.ts';

interface PopoverProps {
  at: Anchor;
  label: string;
  onClose(): void;
  children: ReactNode;
}

/** A small panel beside the control that opened it. Mounted means open. */
export function Popover({ at, label, onClose, children }: PopoverProps) {
  return (
    <Floating
      at={at}
      wishes={{ gap: 8, align: 'center', side: 'below' }}
      onClose={onClose}
      onKey={keepTabInside}
      className="popover"
      role="dialog"
      aria-label={label}
    >
      {children}
    </Floating>
  );
}
