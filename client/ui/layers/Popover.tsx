import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { keepTabInside } from './keepTabInside.ts';
import { useLayer } from './useLayer.ts';
import { useOutsidePress } from './useOutsidePress.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

interface PopoverProps {
  at: Anchor;
  label: string;
  onClose(): void;
  children: ReactNode;
}

/** A small panel beside the control that opened it. Mounted means open; on phones it rises from the bottom. */
export function Popover({ at, label, onClose, children }: PopoverProps) {
  const panel = useRef<HTMLDivElement>(null);
  usePlacement(panel, at, { gap: 8, align: 'center', side: 'below' });
  useOutsidePress(panel, at, onClose);
  useLayer(panel, event => {
    if (event.key === 'Tab' && panel.current) keepTabInside(event, panel.current);
    if (event.key !== 'Escape') return;
    event.preventDefault();
    onClose();
  });
  return createPortal(
    <>
      <div className="scrim phone-only" onClick={onClose} aria-hidden="true" />
      <div ref={panel} className="float popover placed" role="dialog" aria-label={label} tabIndex={-1}>
        {children}
      </div>
    </>,
    document.body,
  );
}
