/*
 * Ends the editor panel with Cancel and Save room, along with any error and the progress of an
 * upload. The buttons follow the editor's state, while leaving and saving are up to the parent's
 * callbacks. An error from the parent takes precedence over an upload error.
 */
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import styles from './panel.module.css';

type FooterProps = {
  readonly error: string;
  onCancel(): void;
  onSave(): void;
};

export function Footer({ error, onCancel, onSave }: FooterProps) {
  const { useDenEditorState, isDirty } = useDenEditor();
  const isUploading = useDenEditorState(state => state.isUploading);
  const isSaving = useDenEditorState(state => state.isSaving);
  const uploadError = useDenEditorState(state => state.uploadError);
  // Only affects emphasis: Save room stands out when there are changes and no upload is running,
  // but it can be pressed without changes too.
  const isChanged = useDenEditorState(isDirty);
  return (
    <footer className={styles.footer}>
      {(error || uploadError) && <OutcomeLine isError text={error || uploadError} />}
      {isUploading && (
        <p className={styles.uploading} role="status">
          Uploading image…
        </p>
      )}
      <Button disabled={isUploading || isSaving} onClick={onCancel}>
        Cancel
      </Button>
      <Button
        kind={isChanged && !isUploading ? 'primary' : undefined}
        disabled={isUploading}
        busy={isSaving && 'Saving...'}
        onClick={onSave}
      >
        Save room
      </Button>
    </footer>
  );
}
