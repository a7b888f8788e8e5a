import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';

type TableFormProps = {
  readonly title: string;
  readonly wide?: boolean;
  /** Label of the main button. */
  readonly submit: string;
  /** Shown if someone else has changed the table in the meantime. The form can then no longer be saved. */
  readonly staleText: string | false;
  /** Resolves once the table has been reloaded. If it rejects, the form stays open and shows the error. */
  save(): Promise<unknown>;
  reload(): Promise<void>;
  onClose(): void;
  children(isBusy: boolean): ReactNode;
};

export function TableForm({ title, wide, submit, staleText, ...props }: TableFormProps) {
  const { save, reload, onClose, children } = props;
  const { busy, error, run } = useAction();
  const isStale = staleText !== false && !busy;
  const problem = isStale ? staleText : error;

  const onSubmit = async () => {
    if (isStale) return;
    if (await run({ errorText: 'Something went wrong.' }, save)) onClose();
    // Reload the table after a failure, because someone else may have changed it.
    else void reload();
  };
  return (
    <Dialog
      title={title}
      wide={wide}
      busy={busy}
      end={
        <IconButton label="Close" disabled={busy} onClick={onClose}>
          <X />
        </IconButton>
      }
      actions={
        <>
          <Button kind="quiet" disabled={busy} onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" kind="primary" disabled={isStale} busy={busy && 'Saving...'}>
            {submit}
          </Button>
        </>
      }
      onSubmit={onSubmit}
      onClose={onClose}
    >
      {children(busy)}
      {problem && (
        <p className="hint error" role="alert">
          {problem}
        </p>
      )}
    </Dialog>
  );
}
