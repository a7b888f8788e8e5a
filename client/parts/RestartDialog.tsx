import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';

type RestartDialogProps = { onConfirm(): void; onClose(): void };

/** Asks before a restart that would take something along: see `wouldLose`. */
export const RestartDialog = (props: RestartDialogProps) => (
  <ConfirmDialog title="Restart Quorvel?" confirm="Restart" {...props}>
    Files that are not sent yet, and changes that are not saved, would be lost. What you have written stays.
  </ConfirmDialog>
);
