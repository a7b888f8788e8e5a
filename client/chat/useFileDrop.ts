import { type DragEvent, useEffect, useRef, useState } from 'react';

/** A drag sends events many times a second: after this long without one, it has ended elsewhere. */
const SILENCE_MS = 700;

const hasFiles = ({ dataTransfer }: DragEvent) => dataTransfer.types.includes('Files');

type FileDropTarget = {
  canTake(): boolean;
  onFiles(files: FileList): void;
};

/** Takes files that are dropped on an element, and tells while some are held over it. */
export function useFileDrop({ canTake, onFiles }: FileDropTarget) {
  const [isDragging, setDragging] = useState(false);
  const timer = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);

  const end = () => {
    clearTimeout(timer.current);
    setDragging(false);
  };
  return {
    isDragging,
    handlers: {
      onDragOver(event: DragEvent) {
        if (!hasFiles(event)) return;
        // Also where they are refused: the browser would open them in place of the app.
        event.preventDefault();
        if (!canTake()) {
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
