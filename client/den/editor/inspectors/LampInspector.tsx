/*
 * Shows the brightness, reset and delete controls of the den's hanging lamp. Displayed values come
 * from the edited den by way of denPendant, while changes go back through the editor, so nothing
 * is kept here.
 */
import { RotateCcw } from 'lucide-react';
import { denPendant } from '#rules/den/room/pendant.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { changePendant } from '../editing/roomEdits.ts';
import styles from './inspectors.module.css';
import { Brightness, DeleteButton, Sheet } from './parts.tsx';

export function LampInspector() {
  const { apply, changeFields } = useDenEditor();
  const den = useEditedDen();
  // These are resolved values, whereas den.pendant is the stored field: with nothing stored,
  // Default spot is disabled.
  const { hidden, brightness } = denPendant(den);
  // A hidden lamp gets no inspector, even if it is still the selection.
  if (hidden) return null;
  return (
    <Sheet label="Hanging lamp" emoji="💡" title="Hanging lamp">
      <Brightness
        name="Hanging lamp brightness"
        value={brightness}
        onChange={next => apply(now => changePendant(now, { brightness: next }))}
      />
      <div className={styles.actions}>
        <Button disabled={!den.pendant} onClick={() => changeFields({ pendant: null })}>
          <RotateCcw className="icon-small" />
          Default spot
        </Button>
        <DeleteButton />
      </div>
      <p className="hint">
        Drag it on the plan to move it · Delete removes it, and you can bring it back from the Style tab · Esc
        deselects
      </p>
    </Sheet>
  );
}
