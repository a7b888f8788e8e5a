/*
 * Shows a form that sends a report through `api.report`, then a confirmation in its place. The
 * chosen reason and the note live in local state, and `send` combines them with the target that
 * the dialog was opened for. `useAction` supplies the busy flag and the error text, which the form
 * displays while it stays open. Only a request that succeeds sets `isSent`, and that swaps the
 * form for the confirmation.
 */
import { useState } from 'react';
import type { ReportReason } from '#contract/installation/reports.ts';
import { useAction } from '#core/actions/useAction.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { RadioList } from '#ui/controls/RadioList.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';

/**
 * Each pair holds the value that is sent and the label that is shown. The dialog's test picks an
 * option by its position, so a new order changes which reason it sends.
 */
const REPORT_REASON_OPTIONS: readonly (readonly [ReportReason, string])[] = [
  ['spam', 'Spam or advertising'],
  ['harassment', 'Harassment or bullying'],
  ['inappropriate', 'Inappropriate or explicit'],
  ['scam', 'Scam, phishing or a dangerous file'],
  ['other', 'Something else'],
];

type ReportDialogProps = ScreenProps['report'];

/** Reports a person or a message to the owner of the installation. */
export default function ReportDialog({ target, onClose }: ReportDialogProps) {
  // Starts undefined so that no reason is preselected. The send button stays disabled until the
  // user picks one.
  const [reason, setReason] = useState<ReportReason>();
  const [note, setNote] = useState('');
  const [isSent, setIsSent] = useState(false);
  const { busy, error, run } = useAction();

  const send = () =>
    run({ errorText: 'Could not send the report.' }, async () => {
      if (!reason) return;
      // `who` only serves the title, so it is left out of the request. A target of kind 'dm' with
      // messageId 7 and who 'Sammy' is sent as kind, messageId, reason and note.
      const { who, ...subject } = target;
      // A note of only spaces trims to an empty string, which becomes undefined, so a blank note
      // counts as no note.
      await api.report({ ...subject, reason, note: note.trim() || undefined });
      // Must come after the awaited request: if that rejects, this line is skipped and the form
      // keeps the reason and the note for another try.
      setIsSent(true);
    });

  // This early return has to stay below the hooks, because React needs the same hooks in the same
  // order on every render.
  if (isSent) {
    return (
      <Dialog
        title="Report sent"
        onClose={onClose}
        actions={
          <Button kind="primary" onClick={onClose}>
            Done
          </Button>
        }
      >
        <p>
          Thanks. The owner of Quorvel will look at it. They see a copy of what you reported, your note and
          who sent it.
        </p>
      </Dialog>
    );
  }
  return (
    <Dialog
      title={`Report ${target.kind === 'user' ? `@${target.who}` : `this message from ${target.who}`}`}
      onClose={onClose}
      onSubmit={send}
      actions={
        <>
          <Button kind="quiet" disabled={busy} onClick={onClose}>
            Cancel
          </Button>
          <Button kind="primary" type="submit" disabled={!reason} busy={busy && 'Sending…'}>
            Send report
          </Button>
        </>
      }
    >
      <p>
        The owner of Quorvel sees a copy of what you report and your note. The person you report is not told
        who reported them.
      </p>
      <RadioList label="What is wrong?" value={reason} onChange={setReason} choices={REPORT_REASON_OPTIONS} />
      <TextArea
        label="Anything else? (optional)"
        rows={3}
        maxLength={500}
        value={note}
        onChange={event => setNote(event.target.value)}
      />
      {error && <OutcomeLine isError text={error} />}
    </Dialog>
  );
}
