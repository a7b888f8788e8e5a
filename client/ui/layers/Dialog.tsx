import { type ReactNode, useId, useRef } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '../classes.ts';
import { keepTabInside } from './keepTabInside.ts';
import { useLayer } from './useLayer.ts';

interface DialogProps {
  title: ReactNode;
  /** Called by the Escape key and by a press beside the dialog. */
  onClose(): void;
  /** While its work is under way, a dialog stays. */
  busy?: boolean;
  wide?: boolean;
  children: ReactNode;
}

/** Mounted means open. */
export function Dialog({ title, onClose, busy, wide, children }: DialogProps) {
  const titleId = useId();
  const panel = useRef<HTMLDivElement>(null);
  const close = () => {
    if (!busy) onClose();
  };
  const isNewest = useLayer(panel, event => {
    if (panel.current) keepTabInside(event, panel.current);
    if (event.key !== 'Escape') return;
    event.preventDefault();
    close();
  });
  // A press beside the dialog that closes a menu in it does not close the dialog as well.
  const pressedAsNewest = useRef(false);
  return createPortal(
    <div className="modal">
      <div
        className="scrim"
        onPointerDown={() => {
          pressedAsNewest.current = isNewest();
        }}
        onClick={() => pressedAsNewest.current && close()}
        aria-hidden="true"
      />
      <div
        ref={panel}
        className={classes('float dialog scroll', wide && 'wide')}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
      >
        <h2 className="h" id={titleId}>
          {title}
        </h2>
        {children}
      </div>
    </div>,
    document.body,
  );
}

/** The buttons at the end of a dialog, the main one last. */
export function DialogActions({ children }: { children: ReactNode }) {
  return <div className="acts">{children}</div>;
}
