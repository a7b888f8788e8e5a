/*
 * Offers three ways on from unsaved changes; the parent decides what each one does, and the
 * editor's state decides which buttons can be pressed.
 */
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { Alert } from './Alert.tsx';

type LeaveAlertProps = {
  onStay(): void;
  onDiscard(): void;
  onSave(): void;
};

export function LeaveAlert({ onStay, onDiscard, onSave }: LeaveAlertProps) {
  const { useDenEditorState } = useDenEditor();
  // An upload blocks only "Save room", so changes can still be discarded during it. A running save
  // blocks "Discard" as well, which leaves just "Keep editing".
  const isUploading = useDenEditorState(state => state.isUploading);
  const isSaving = useDenEditorState(state => state.isSaving);
  return (
    <Alert
      label="Unsaved changes"
      sign="⚠"
      title="You have unsaved changes"
      onClose={onStay}
      buttons={
        <>
          <Button onClick={onStay}>Keep editing</Button>
          <Button kind="danger" disabled={isSaving} onClick={onDiscard}>
            Discard
          </Button>
          <Button kind="primary" disabled={isUploading || isSaving} onClick={onSave}>
            Save room
          </Button>
        </>
      }
    >
      Your changes will be lost if you leave now. Save the room to keep them.
    </Alert>
  );
}
