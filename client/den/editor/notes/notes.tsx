/*
 * Shows the notes that float over the room: two alerts that ask before work is lost, and a status
 * message about an unsaved room size. All of them take their position from one hook, which
 * measures the room header and measures again when the window is resized. The alerts share a frame
 * that handles the layer, focus and closing, and leave the consequences to the callbacks and
 * buttons they are given.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { denHalfSize } from '#rules/den/room/size.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { isBusy } from '../editing/editorStore.ts';
import { deleteAllItems } from '../editing/itemEdits.ts';
import styles from './notes.module.css';

/**
 * Distance from the top in pixels, used for the first render and whenever no room header is found.
 */
const TOP_WITHOUT_HEADER = 110;
const GAP = 10;

/** Where a note begins: right below the header of the room that the editor stands in. */
function useNoteTop(): number {
  const [top, setTop] = useState(TOP_WITHOUT_HEADER);
  // A layout effect runs before the browser paints, so the note doesn't appear at the fallback
  // height first and then jump.
  useLayoutEffect(() => {
    const measure = () => {
      const header = document.querySelector('[data-room-header]');
      // A header that ends at 63.6 pixels puts the note at 74: 63.6 plus the gap of 10, rounded.
      setTop(header ? Math.round(header.getBoundingClientRect().bottom + GAP) : TOP_WITHOUT_HEADER);
    };
    measure();
    // In the next frame the room has taken its new place.
    let frame = 0;
    const onResize = () => {
      // Dropping the pending frame means that a burst of resize events leads to one measurement,
      // not one for each event.
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(measure);
    };
    window.addEventListener('resize', onResize);
    // The frame has to be cancelled too, or a measurement could still run after the note is gone.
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

const Note = ({ sign, title, children }: NoteProps) => (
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
function Alert({ label, onClose, buttons, ...note }: AlertProps) {
  const panel = useRef<HTMLDivElement>(null);
  const top = useNoteTop();
  // Only enabled buttons qualify for the first focus, which is why the harmless button comes first
  // and is never disabled in either alert.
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

type LeaveAlertProps = {
  onStay(): void;
  onDiscard(): void;
  onSave(): void;
};

export function LeaveAlert({ onStay, onDiscard, onSave }: LeaveAlertProps) {
  // While the editor is busy, Discard and Save room are disabled, but Keep editing still works.
  const isWaiting = useDenEditor().useState(isBusy);
  return (
    <Alert
      label="Unsaved changes"
      sign="⚠"
      title="You have unsaved changes"
      onClose={onStay}
      buttons={
        <>
          <Button onClick={onStay}>Keep editing</Button>
          <Button kind="danger" disabled={isWaiting} onClick={onDiscard}>
            Discard
          </Button>
          <Button kind="primary" disabled={isWaiting} onClick={onSave}>
            Save room
          </Button>
        </>
      }
    >
      Your changes will be lost if you leave now. Save the room to keep them.
    </Alert>
  );
}

export function DeleteAllAlert({ onClose }: { onClose: () => void }) {
  // The editor's hook is renamed because useState already stands for React's own in these imports.
  const { useState: useEditor, apply, endTool } = useDenEditor();
  const isWaiting = useEditor(isBusy);
  const { items } = useEditedDen();
  // Makes the deletion a normal edit through apply, which is what lets the text promise Undo. It
  // then ends the active tool, so that no tool stays on over the emptied room, and closes the
  // alert last.
  const deleteAll = () => {
    apply(deleteAllItems);
    endTool();
    onClose();
  };
  return (
    <Alert
      label="Delete all pieces"
      sign="🗑"
      title={`Delete all ${items.length} pieces?`}
      onClose={onClose}
      buttons={
        <>
          <Button onClick={onClose}>Keep them</Button>
          <Button kind="danger" disabled={isWaiting} onClick={deleteAll}>
            Delete all
          </Button>
        </>
      }
    >
      This removes every piece of furniture and decor from the room. Walls, the TV and the room style stay.
      You can Undo, or Cancel without saving to get them back.
    </Alert>
  );
}

/** Says that a room of another size is only a plan yet. */
export function SizeNote() {
  const change = useDenEditor().sizeChange();
  // The edited den already has the new size, so the change is subtracted to get the side that is
  // still in force. A plan of 12 m with a change of 4 gives 8 m; a plan of 8 m with a change of -4
  // gives 12 m.
  const side = 2 * denHalfSize(useEditedDen()) - change;
  return change === 0 ? null : <SizeNoteCard isLarger={change > 0} side={side} />;
}

/**
 * Being a separate component, it measures the header and listens for resizing only while there is
 * a note to show.
 */
function SizeNoteCard({ isLarger, side }: { isLarger: boolean; side: number }) {
  const top = useNoteTop();
  return (
    <Overlay>
      <div className={`float ${styles.note} ${styles.small}`} style={{ top }} role="status">
        <Note sign="⚠" title={isLarger ? 'Room expanded, but not saved yet' : 'Smaller room, not saved yet'}>
          Press <b>Save room</b> to {isLarger ? 'unlock the new space' : 'apply the new size'}. Until then the
          room is still {side} × {side} m and you can't walk into the new area.
        </Note>
      </div>
    </Overlay>
  );
}
