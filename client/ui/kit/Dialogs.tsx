/*
 * Shows a dialog drawn in place and four that open over the page: a confirmation, a dangerous one,
 * a form and a long text. Dialogs keeps the name of the open one in a single state, so two can't
 * be open together, and passes the same close function to each. Deletion adds its own state to act
 * out a request that first fails and then succeeds.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { Field } from '../controls/Field.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { ConfirmDialog } from '../layers/ConfirmDialog.tsx';
import { Dialog } from '../layers/Dialog.tsx';
import { Section } from './Section.tsx';

/**
 * Four lines are enough for the long dialog, which repeats them to 40 paragraphs. The remainder
 * picks the rule: paragraph index 5 gives 5 % 4 = 1, the second one.
 */
const RULES = [
  'Whoever cooks does not wash up.',
  'The lamp stays on until the last one leaves.',
  'Spoilers go behind a spoiler, also for films that are older than you.',
  'Gerald the cactus is a member and is greeted.',
];

export function Dialogs() {
  // Undefined means that no dialog is open. Each dialog is rendered only while its name is set
  // here, so closing unmounts it and its state is lost. That is why Deletion fails again after it
  // has been closed and reopened.
  const [open, setOpen] = useState<'name' | 'restart' | 'delete' | 'long'>();
  const close = () => setOpen(undefined);
  return (
    <Section title="Dialog">
      <div className="float dialog">
        <header>
          <h2 className="heading">Restart Quorvel?</h2>
        </header>
        <div className="in">
          <p>This fully relaunches the app. Any ongoing call will end and unsaved changes may be lost.</p>
        </div>
        <footer className="actions">
          <Button kind="quiet">Cancel</Button>
          <Button kind="primary">Restart</Button>
        </footer>
      </div>
      <div className="kit-row">
        <Button onClick={() => setOpen('restart')}>Confirm</Button>
        <Button onClick={() => setOpen('delete')}>Danger</Button>
        <Button onClick={() => setOpen('name')}>Form</Button>
        <Button onClick={() => setOpen('long')}>Long</Button>
      </div>
      {open === 'restart' && (
        <ConfirmDialog title="Restart Quorvel?" confirm="Restart" onConfirm={close} onClose={close}>
          This fully relaunches the app. Any ongoing call will end and unsaved changes may be lost.
        </ConfirmDialog>
      )}
      {open === 'delete' && <Deletion onClose={close} />}
      {open === 'name' && (
        <Dialog
          title="Create a server"
          onClose={close}
          onSubmit={close}
          wide
          actions={
            <>
              <Button kind="quiet" onClick={close}>
                Cancel
              </Button>
              <Button kind="primary" type="submit">
                Create
              </Button>
            </>
          }
        >
          <p>A place for your people. You can change everything later.</p>
          <Field label="Name" placeholder="The Back Porch" />
        </Dialog>
      )}
      {open === 'long' && (
        <Dialog
          title="House rules"
          onClose={close}
          end={
            <IconButton label="Close" onClick={close}>
              <X />
            </IconButton>
          }
          actions={
            <Button kind="primary" onClick={close}>
              Understood
            </Button>
          }
        >
          {Array.from({ length: 40 }, (_, line) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines never move
            <p key={line}>{RULES[line % RULES.length]}</p>
          ))}
        </Dialog>
      )}
    </Section>
  );
}

/** The action fails the first time, as if the server couldn't be reached. */
function Deletion({ onClose }: { onClose(): void }) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  // Each call sees the error of the render it was created in. On the first click that is empty, so
  // after 1200 ms the message appears. On the second click it holds the message, so the timer
  // closes the dialog.
  const remove = () => {
    setIsBusy(true);
    // Takes the old message off the screen during the new attempt. It doesn't change the constant
    // this call has captured, so the test in the timer still sees the earlier failure.
    setError('');
    setTimeout(() => {
      if (error) onClose();
      setIsBusy(false);
      setError('Could not reach the server.');
    }, 1200);
  };
  return (
    <ConfirmDialog
      title="Delete The Back Porch?"
      confirm="Delete server"
      danger
      busy={isBusy && 'Deleting…'}
      error={error}
      onConfirm={remove}
      onClose={onClose}
    >
      Its channels and everything said in them are gone for good.
    </ConfirmDialog>
  );
}
