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
  const { useState, isDirty } = useDenEditor();
  const isUploading = useState(state => state.isUploading);
  const isSaving = useState(state => state.isSaving);
  const uploadError = useState(state => state.uploadError);
  const isChanged = useState(isDirty);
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
