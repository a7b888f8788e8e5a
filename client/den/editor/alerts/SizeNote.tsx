/*
 * Shows a note while the edited room differs in size from the saved one, and nothing while they
 * are equal.
 */
import { denHalfSize } from '#rules/den/room/size.ts';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { Note, useNoteTop } from './Alert.tsx';
import styles from './alerts.module.css';

/** Explains that a new room size only applies once it is saved. */
export function SizeNote() {
  const change = useDenEditor().getSizeChange();
  // Works back to the saved side: with an edited half size of 6 m and a change of 4 m, it is 2 × 6
  // − 4 = 8 m.
  const side = 2 * denHalfSize(useEditedDen()) - change;
  return change === 0 ? null : <SizeNoteCard isLarger={change > 0} side={side} />;
}

/**
 * A component of its own, so that the resize listener in `useNoteTop` exists only while the note
 * is shown.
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
