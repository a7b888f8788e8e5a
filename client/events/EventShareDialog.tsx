/*
 * Offers an event's link in a dialog, to be copied with the button or selected by hand in the
 * field. Both use the same `link` value, so what is shown is what gets copied.
 */
import { X } from 'lucide-react';
import type { ServerEvent } from '#contract/places/events.ts';
import { eventLink } from '#core/navigation/eventLinks.ts';
import { useCopied } from '#core/page/useCopied.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './events.module.css';

type EventShareDialogProps = {
  event: ServerEvent;
  onClose(): void;
};

export function EventShareDialog({ event, onClose }: EventShareDialogProps) {
  // `isCopied` only changes the button's label; the button can still be pressed again.
  const { isCopied, copy } = useCopied();
  const link = eventLink(event.id);
  return (
    <Dialog
      title="All set. Now share your event!"
      className={styles.share}
      onClose={onClose}
      above={<span aria-hidden="true">🎉</span>}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      <p>Copy the event link below to invite people to your event.</p>
      <Field
        aria-label="Event link"
        readOnly
        value={link}
        onFocus={({ currentTarget }) => {
          // Focusing the field selects the whole link, so the keyboard's copy command works at
          // once. `readOnly` prevents edits but, unlike `disabled`, still allows focus and
          // selection.
          currentTarget.select();
          // Keeps the start of the link visible after selecting it.
          currentTarget.scrollLeft = 0;
        }}
        end={
          <Button kind="primary" size="small" onClick={() => copy(link)}>
            {isCopied ? 'Copied!' : 'Copy'}
          </Button>
        }
      />
    </Dialog>
  );
}
