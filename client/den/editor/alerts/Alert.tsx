import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './alerts.module.css';

const TOP_WITHOUT_HEADER = 110;
const GAP = 10;

/** Where a note begins: right below the header of the room that the editor stands in. */
export function useNoteTop(): number {
  const [top, setTop] = useState(TOP_WITHOUT_HEADER);
  useLayoutEffect(() => {
    const measure = () => {
      const header = document.querySelector('[data-room-header]');
      setTop(header ? Math.round(header.getBoundingClientRect().bottom + GAP) : TOP_WITHOUT_HEADER);
    };
    measure();
    // In the next frame the room has taken its new place.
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

/** A sign, a title and what there is to say. */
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
  /** What the Escape key does, and the first of the buttons. */
  onClose(): void;
  /** The safe one first: it has the focus. */
  readonly buttons: ReactNode;
};

/** Asks before something is lost. The room stays in sight. */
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
