import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { Alert } from './Alert.tsx';

type LeaveAlertProps = {
  /** True if the user isn't leaving, but opened a room or voice channel in another window or on another device. */
  readonly isElsewhere?: boolean;
  onStay(): void;
  onDiscard(): void;
  onSave(): void;
};

export function LeaveAlert({ isElsewhere, onStay, onDiscard, onSave }: LeaveAlertProps) {
  const { useDenEditorState } = useDenEditor();
  const isUploading = useDenEditorState(state => state.isUploading);
  const isSaving = useDenEditorState(state => state.isSaving);
  return (
    <Alert
      label="Unsaved changes"
      sign="⚠"
      title={isElsewhere ? "You've moved to another window or device" : 'You have unsaved changes'}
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
      {isElsewhere
        ? "Your changes here aren't saved yet. Save the room to keep them."
        : 'Your changes will be lost if you leave now. Save the room to keep them.'}
    </Alert>
  );
}
