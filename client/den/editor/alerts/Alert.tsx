import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './alerts.module.css';

const TOP_WITHOUT_HEADER = 110;
const GAP = 10;

/**
 * Returns the distance in pixels from the top of the window to alerts and notes: they start just below the room's header.
 */
export function useNoteTop(): number {
  const [top, setTop] = useState(TOP_WITHOUT_HEADER);
  useLayoutEffect(() => {
    const measure = () => {
      const header = document.querySelector('[data-room-header]');
      setTop(header ? Math.round(header.getBoundingClientRect().bottom + GAP) : TOP_WITHOUT_HEADER);
    };
    measure();
    // Measure in the next frame, when the room has its new layout.
    let frame = 0;
    const onResize = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(measure);
    };
    window.addEventListener('resize', onResize);
    return () => {
      cancelAnimationFrame(frame);
      window.removeEventListener('resize', onResize);
    };
  }, []);
  return top;
}

type NoteProps = {
  readonly sign: string;
  readonly title: string;
  readonly children: ReactNode;
};

export const Note = ({ sign, title, children }: NoteProps) => (
  <>
    <i aria-hidden="true">{sign}</i>
    <div>
      <b className={`heading ${styles.title}`}>{title}</b>
      <p>{children}</p>
    </div>
  </>
);

type AlertProps = NoteProps & {
  readonly label: string;
  /** Called for the Escape key. The first button should do the same. */
  onClose(): void;
  /** Put the safe button first: it gets the focus. */
  readonly buttons: ReactNode;
};

/** Asks before something is lost. The room stays visible. */
export function Alert({ label, onClose, buttons, ...note }: AlertProps) {
  const panel = useRef<HTMLDivElement>(null);
  const top = useNoteTop();
  useLayer(panel, { onClose, focusFirst: 'button:not(:disabled)' });
  return (
    <Overlay>
      <div
        ref={panel}
        className={`float ${styles.note}`}
        style={{ top }}
        role="alertdialog"
        aria-label={label}
        tabIndex={-1}
      >
        <Note {...note} />
        <footer>{buttons}</footer>
      </div>
    </Overlay>
  );
}
