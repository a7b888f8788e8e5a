import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { isBusy } from '../editing/editorStore.ts';
import { Alert } from './Alert.tsx';

type LeaveAlertProps = {
  onStay(): void;
  onDiscard(): void;
  onSave(): void;
};

export function LeaveAlert({ onStay, onDiscard, onSave }: LeaveAlertProps) {
  const isWaiting = useDenEditor().useState(isBusy);
  return (
    <Alert
      label="Unsaved changes"
      sign="⚠"
      title="You have unsaved changes"
      onClose={onStay}
      buttons={
        <>
          <Button onClick={onStay}>Keep editing</Button>
          <Button kind="danger" disabled={isWaiting} onClick={onDiscard}>
            Discard
          </Button>
          <Button kind="primary" disabled={isWaiting} onClick={onSave}>
            Save room
          </Button>
        </>
      }
    >
      Your changes will be lost if you leave now. Save the room to keep them.
    </Alert>
  );
}
