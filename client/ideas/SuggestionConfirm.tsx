/*
 * Asks the user to confirm a deletion before it is carried out. The two `create` functions turn an
 * idea or a column into a request with its texts and a `run` function, and `SuggestionConfirm`
 * shows that request and calls `run` when it is confirmed. The dialog therefore knows nothing
 * about what is being deleted.
 */
import { useId } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { deleteIdea, deleteIdeas } from '#core/suggestions/ideaChanges.ts';
import type { StatusRow } from '#core/suggestions/suggestionRules.ts';
import type { Idea } from '#core/suggestions/suggestions.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './ideas.module.css';

export type SuggestionConfirmRequest = {
  readonly title: string;
  readonly body: string;
  readonly label: string;
  /**
   * A function rather than a promise, so that the deletion starts on confirmation and can be tried
   * again after a failure.
   */
  readonly run: () => Promise<void>;
};

export const createDeleteRequest = ({ id, title }: Idea): SuggestionConfirmRequest => ({
  title: 'Delete this suggestion?',
  body: `“${title}” will be removed for everyone, including its votes. This can’t be undone.`,
  label: 'Delete',
  run: () => deleteIdea(id),
});

export const createClearRequest = (status: StatusRow, inside: readonly Idea[]): SuggestionConfirmRequest => ({
  title: `Clear ${formatCount(inside.length, `${status.label.toLowerCase()} suggestion`)}?`,
  body: 'They will all be removed for everyone. This can’t be undone.',
  label: 'Clear all',
  // `inside` is fixed when the request is created. Ideas that reach the column while the dialog is
  // open are not deleted.
  run: () => deleteIdeas(inside.map(({ id }) => id)),
});

type SuggestionConfirmProps = { ask: SuggestionConfirmRequest; onClose(): void };

export function SuggestionConfirm({ ask, onClose }: SuggestionConfirmProps) {
  // Ties the dialog to its body text, so that screen readers can announce the consequences.
  const bodyId = useId();
  const { busy, error, run } = useAction();
  const confirm = async () => {
    // Closes after a success only. After a failure the dialog stays open with the error, and the
    // button can be pressed again.
    if (await run({ errorText: 'Something went wrong.' }, ask.run)) onClose();
  };
  // The focus starts on "Keep it", so pressing Enter straight away deletes nothing.
  return (
    <Dialog
      isAlert
      title={ask.title}
      describedBy={bodyId}
      className={styles.confirm}
      above={<span aria-hidden="true">🗑</span>}
      busy={busy}
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" autoFocus disabled={busy} onClick={onClose}>
            Keep it
          </Button>
          <Button kind="danger" busy={busy && ask.label} onClick={confirm}>
            {ask.label}
          </Button>
        </>
      }
    >
      <p id={bodyId}>{ask.body}</p>
      {error && <OutcomeLine isError text={error} />}
    </Dialog>
  );
}
