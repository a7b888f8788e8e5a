import { type DragEvent, useLayoutEffect, useRef, useState } from 'react';
import { createId } from '#core/records/createId.ts';

/** A drag sends events many times a second. After this time without one, it has ended elsewhere. */
const SILENCE_MS = 700;

/**
 * Marks everything that is dragged from this page. Browsers offer the page's own pictures as files, so an accidental
 * drag would attach a copy.
 */
const FROM_HERE = `application/x-quorvel-${createId()}`;

const markDrag = ({ dataTransfer }: globalThis.DragEvent) => dataTransfer?.setData(FROM_HERE, 'true');

const hasFiles = ({ dataTransfer: { types } }: DragEvent) =>
  types.includes('Files') && !types.includes(FROM_HERE);

type FileDropTarget = {
  canAccept(): boolean;
  onFiles(files: FileList): void;
};

/** Accepts files that are dropped on an element. Also returns whether files are being dragged over it. */
export function useFileDrop({ canAccept, onFiles }: FileDropTarget) {
  const [isDragging, setDragging] = useState(false);
  const timer = useRef(0);
  useLayoutEffect(() => {
    document.addEventListener('dragstart', markDrag);
    return () => {
      document.removeEventListener('dragstart', markDrag);
      clearTimeout(timer.current);
    };
  }, []);

  const end = () => {
    clearTimeout(timer.current);
    setDragging(false);
  };
  return {
    isDragging,
    handlers: {
      onDragOver(event: DragEvent) {
        if (!hasFiles(event)) return;
        // Needed even where files are refused. Otherwise the browser would leave the app and open the files.
        event.preventDefault();
        if (!canAccept()) {
          event.dataTransfer.dropEffect = 'none';
          return;
        }
        setDragging(true);
        clearTimeout(timer.current);
        timer.current = window.setTimeout(end, SILENCE_MS);
      },
      onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
        if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) end();
      },
      onDrop(event: DragEvent) {
        if (!hasFiles(event)) return;
        event.preventDefault();
        end();
        onFiles(event.dataTransfer.files);
      },
    },
  };
}
