import { type KeyboardEvent, useRef, useState } from 'react';
import type { MessageBase } from '#contract/talk/messages.ts';
import { TextArea } from '#ui/controls/Field.tsx';
import { useConversation } from '../conversationContext.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { useAutoGrow } from '../typing/useAutoGrow.ts';
import styles from './message.module.css';

interface EditFieldProps {
  readonly message: Pick<MessageBase, 'id' | 'content'>;
  onClose(): void;
}

/** Changes the text of a message. It stays open until the server has taken the change, so that no word is lost. */
export function EditField({ message, onClose }: EditFieldProps) {
  const conversation = useConversation();
  const field = useRef<HTMLTextAreaElement>(null);
  const [text, setText] = useState(message.content);
  const [error, setError] = useState('');
  useAutoGrow(field, text);

  const save = async () => {
    const changed = text.trim();
    if (!changed || changed === message.content) return onClose();
    try {
      await conversation.edit(message.id, changed);
      onClose();
    } catch (failure) {
      setError(sendErrorText(conversation, failure));
    }
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') onClose();
    else if (event.key === 'Enter' && !event.shiftKey) void save();
    else return;
    event.preventDefault();
  };
  return (
    <TextArea
      ref={field}
      aria-label="Edit message"
      rows={1}
      value={text}
      error={error}
      // Phones have no Escape key, and not all of them an Enter key that sends.
      hint={
        <span className={styles.keys}>
          <button type="button" onClick={save}>
            enter to save
          </button>
          {' • '}
          <button type="button" onClick={onClose}>
            esc to cancel
          </button>
        </span>
      }
      autoFocus
      onFocus={({ currentTarget }) => currentTarget.setSelectionRange(text.length, text.length)}
      onChange={({ currentTarget }) => setText(currentTarget.value)}
      onKeyDown={onKeyDown}
    />
  );
}
