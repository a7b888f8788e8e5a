import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';

type RestartDialogProps = { onConfirm(): void; onClose(): void };

/** Asks for confirmation before a restart that would lose something. See `wouldLoseData`. */
export const RestartDialog = (props: RestartDialogProps) => (
  <ConfirmDialog title="Restart Quorvel?" confirm="Restart" {...props}>
    Unsent files and unsaved changes will be lost. Your message drafts are kept.
  </ConfirmDialog>
);
