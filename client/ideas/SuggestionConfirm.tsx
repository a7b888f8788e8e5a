import { useId, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './ideas.module.css';

/** What cannot be taken back, and waits for the user's word. */
export type SuggestionConfirmRequest = {
  readonly title: string;
  readonly body: string;
  /** What the confirming button says. */
  readonly label: string;
  /** Shows its failure itself: the question is over by then. */
  readonly run: () => Promise<unknown>;
};

export const deleteRequest = (
  title: string,
  run: SuggestionConfirmRequest['run'],
): SuggestionConfirmRequest => ({
  title: 'Delete this suggestion?',
  body: `“${title}” will be removed for everyone, including its votes. This can’t be undone.`,
  label: 'Delete',
  run,
});

type SuggestionConfirmProps = { ask: SuggestionConfirmRequest; onClose(): void };

export function SuggestionConfirm({ ask, onClose }: SuggestionConfirmProps) {
  const bodyId = useId();
  const [isBusy, setBusy] = useState(false);
  const confirm = async () => {
    setBusy(true);
    await ignoreFailure(ask.run(), 'whoever asked shows it');
    onClose();
  };
  return (
    <Dialog
      isAlert
      title={ask.title}
      describedBy={bodyId}
      className={styles.confirm}
      above={<span aria-hidden="true">🗑</span>}
      busy={isBusy}
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" autoFocus disabled={isBusy} onClick={onClose}>
            Keep it
          </Button>
          <Button kind="danger" busy={isBusy && ask.label} onClick={confirm}>
            {ask.label}
          </Button>
        </>
      }
    >
      <p id={bodyId}>{ask.body}</p>
    </Dialog>
  );
}
