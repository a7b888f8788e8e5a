/*
 * Renders a small delete button that opens a confirmation dialog, and calls `onDelete` only after
 * the user confirms. `isAsking` decides whether the dialog is mounted, while `useAction` supplies
 * the busy state and the error that the dialog shows.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';

type DeleteSharedButtonProps = {
  name: string;
  className: string | undefined;
  onDelete(): Promise<unknown>;
};

/** Deletes something that its creator shares with a whole server, such as a sticker. Asks for confirmation first. */
export function DeleteSharedButton({ name, className, onDelete }: DeleteSharedButtonProps) {
  const [isAsking, setIsAsking] = useState(false);
  const { busy, error, run } = useAction();
  const remove = async () => {
    // Closes the dialog only if `run` gives a truthy result. Otherwise it stays open, so that the
    // user can read the error there and confirm again.
    if (await run({ errorText: `Could not delete ${name}.` }, onDelete)) setIsAsking(false);
  };
  return (
    <>
      <button
        type="button"
        className={className}
        data-tip="Delete"
        aria-label={`Delete ${name}`}
        onClick={() => setIsAsking(true)}
      >
        <X className="icon-tiny" />
      </button>
      {isAsking && (
        <ConfirmDialog
          title={`Delete ${name}?`}
          confirm="Delete"
          danger
          busy={busy && 'Deleting…'}
          error={error}
          onClose={() => setIsAsking(false)}
          onConfirm={remove}
        >
          This deletes it for everyone on this server.
        </ConfirmDialog>
      )}
    </>
  );
}
