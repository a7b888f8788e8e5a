/*
 * Shows a one-line form that sends a direct message to the given person. Submitting opens the
 * conversation first, because sending needs its ID, and then sends the trimmed text. The delivery
 * step turns expected failures into a text for the user, and null means success.
 */
import { ArrowUp } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { useSocial } from '#core/messages/social.ts';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import styles from './profileCard.module.css';

type QuickMessageProps = {
  person: PublicUser;
  /**
   * Called only after a successful delivery, once the field has been emptied.
   */
  onSent(): void;
};

const MAX_LENGTH = 4_000;

/** A line to somebody without leaving where one is. */
export function QuickMessage({ person: { id, displayName }, onSent }: QuickMessageProps) {
  const [typed, setTyped] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [error, setError] = useState<string | null>(null);
  // The button, the check before sending and the message itself all use the trimmed text, so a
  // field with only spaces can't be sent.
  const text = typed.trim();

  /** Gives what went wrong. */
  const deliver = async (): Promise<string | null> => {
    // Reads the store at the moment of sending, so the form doesn't render again when the store
    // changes.
    const { openDm, sendDm } = useSocial.getState();
    const conversationId = await openDm(id);
    if (conversationId === null) return 'Could not open the conversation.';
    try {
      await sendDm(conversationId, text);
      return null;
    } catch (failure) {
      console.error('Could not send profile message', failure);
      return 'Could not send the message. Please try again.';
    }
  };
  const send = async (event: FormEvent) => {
    event.preventDefault();
    // A form can be submitted without its button, so the button's `disabled` conditions are
    // checked here too.
    if (!text || isSending) return;
    setIsSending(true);
    setError(null);
    const failure = await deliver();
    setError(failure);
    setIsSending(false);
    // After a failure the typed text stays in the field, ready for another try.
    if (failure !== null) return;
    setTyped('');
    onSent();
  };
  return (
    <form className={styles.quick} onSubmit={send}>
      <Field
        value={typed}
        onChange={event => setTyped(event.target.value)}
        maxLength={MAX_LENGTH}
        placeholder={`Message @${displayName}`}
        aria-label={`Message ${displayName}`}
        disabled={isSending}
        end={
          <IconButton
            type="submit"
            label={`Send message to ${displayName}`}
            data-tip="Send"
            disabled={isSending || !text}
          >
            <ArrowUp />
          </IconButton>
        }
      />
      {error && (
        <p className="hint error" role="status">
          {error}
        </p>
      )}
    </form>
  );
}
