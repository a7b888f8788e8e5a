/*
 * Asks before the room is emptied: confirming applies one edit through the store, ends the current
 * tool and closes the alert, while keeping the pieces only closes it.
 */
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { isBusy } from '../editing/editorStore.ts';
import { deleteAllItems } from '../editing/itemEdits.ts';
import { Alert } from './Alert.tsx';

export function DeleteAllAlert({ onClose }: { onClose: () => void }) {
  const { useDenEditorState: useEditor, apply, endTool } = useDenEditor();
  // The alert is rendered outside the part of the panel that turns inert while the editor is busy,
  // so its delete button has to be disabled separately.
  const isWaiting = useEditor(isBusy);
  const den = useEditedDen();
  const deleteAll = () => {
    apply(deleteAllItems);
    endTool();
    onClose();
  };
  return (
    <Alert
      label="Delete all pieces"
      sign="🗑"
      title={`Delete all ${den.items.length} pieces?`}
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
