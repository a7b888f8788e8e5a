/*
 * Shows how many photos would go with a board and answers the edit that waits in the store as
 * `pendingEdit`: true lets it go ahead, false drops it.
 */
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { Alert } from './Alert.tsx';

/** Asks before a photo board is removed, because photos of friends may hang on it. */
export function PhotosAlert() {
  const { useDenEditorState, resolvePendingEdit } = useDenEditor();
  const photos = useDenEditorState(({ pendingEdit }) => pendingEdit?.photos ?? 0);
  // Shared by the first button and the Escape key, so closing the alert counts as a no.
  const keep = () => resolvePendingEdit(false);
  return (
    <Alert
      label="Photos on the board"
      sign="📷"
      title={formatCount(photos, 'photo will be removed too', 'photos will be removed too')}
      onClose={keep}
      buttons={
        <>
          <Button onClick={keep}>Keep them</Button>
          <Button kind="danger" onClick={() => resolvePendingEdit(true)}>
            Delete
          </Button>
        </>
      }
    >
      Deleting a photo board removes its photos. You can Undo, or Cancel without saving to get them back.
    </Alert>
  );
}
