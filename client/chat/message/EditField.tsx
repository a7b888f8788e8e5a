import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { failureText } from '#core/requests/failure.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { TextArea } from '#ui/controls/Field.tsx';
import { useConversation } from '../conversationContext.ts';
import { useDrafts } from '../drafts/drafts.ts';
import { editInDraft, saveEdit } from '../drafts/openEdits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import styles from './message.module.css';

type EditFieldProps = {
  onClose(): void;
};

/**
 * Changes the text of the message that is being edited. It stays open until the server has taken the change, so that no
 * word is lost.
 */
export function EditField({ onClose }: EditFieldProps) {
  const conversation = useConversation();
  const field = useRef<HTMLTextAreaElement>(null);
  const edit = useDrafts(drafts => drafts[conversation.id]?.edit);
  const text = edit?.text ?? '';
  const [error, setError] = useState('');
  useAutoGrow(field, text);
  const isNew = edit?.isNew === true;
  useLayoutEffect(() => {
    if (!isNew) return;
    const { current: element } = field;
    // The list brings it into view.
    element?.focus({ preventScroll: true });
    element?.setSelectionRange(element.value.length, element.value.length);
  }, [isNew]);

  const save = async () => {
    if (isBlank(text)) return onClose();
    try {
      if (!(await saveEdit(conversation))) return;
      const writing = document.activeElement;
      // Not while the user types elsewhere: what they type would land here.
      if (writing !== field.current && writing?.matches('input, textarea'))
        editInDraft(conversation.id, null);
      else onClose();
    } catch (failure) {
      setError(failureText(failure));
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
      onChange={({ currentTarget }) =>
        edit && editInDraft(conversation.id, { ...edit, text: currentTarget.value })
      }
      onKeyDown={onKeyDown}
    />
  );
}
