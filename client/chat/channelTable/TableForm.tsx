import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { useAction } from '#core/asking/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';

type TableFormProps = {
  readonly title: string;
  /** Names the change for a late failure. See `useAction`. */
  readonly deed: string;
  readonly wide?: boolean;
  /** What the main button says. */
  readonly submit: string;
  /** The text to show when somebody else has changed it meanwhile. Then it can no longer be saved. */
  readonly staleText: string | false;
  /** Ends once the table has been loaded again. A failure is shown in the form, which stays. */
  save(): Promise<unknown>;
  /** Called when the written text is discarded. */
  forget?(): void;
  /** Loads the table again. */
  reload(): Promise<void>;
  onClose(): void;
  children(isBusy: boolean): ReactNode;
};

/** A form that changes something of a shared table. */
export function TableForm({ title, deed, wide, submit, staleText, ...props }: TableFormProps) {
  const { save, forget, reload, onClose, children } = props;
  const { busy, error, run } = useAction();
  const isStale = staleText !== false && !busy;

  const onSubmit = async () => {
    if (isStale) return;
    if (await run({ deed }, save)) onClose();
    // It may tell that somebody else was faster.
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
          <Button
            kind="quiet"
            disabled={busy}
            onClick={() => {
              // When it can only be closed, that gives nothing up.
              if (!isStale) forget?.();
              onClose();
            }}
          >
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
      {[isStale && staleText, error].filter(Boolean).map(text => (
        <p key={`${text}`} className="hint error" role="alert">
          {text}
        </p>
      ))}
    </Dialog>
  );
}
