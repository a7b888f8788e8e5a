import { type KeyboardEvent, type UIEvent, useLayoutEffect, useRef } from 'react';
import { isBlank } from '#rules/text/cleanName.ts';
import { TextArea } from '#ui/controls/Field.tsx';
import { useConversation } from '../conversationContext.ts';
import { type Edit, getDraft, useDrafts } from '../drafts/drafts.ts';
import { saveEdit, setEdit } from '../drafts/openEdits.ts';
import { writeAtEnd } from '../writing/edits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import styles from './message.module.css';

type EditFieldProps = {
  /** Called when the user is done, to move the focus back to the composer. */
  onLeave(): void;
};

/**
 * Edits the text of a message. The field stays open until the server has saved the change, so no text is lost. Enter leaves
 * it immediately, because what the user types next is another message.
 */
export function EditField({ onLeave }: EditFieldProps) {
  const conversation = useConversation();
  const { id } = conversation;
  const field = useRef<HTMLTextAreaElement>(null);
  const edit = useDrafts(drafts => drafts[id]?.edit);
  const text = edit?.text ?? '';
  useAutoGrow(field, text);
  const change = (changed: Partial<Edit>) => edit && setEdit(id, { ...edit, ...changed });

  const shouldTakeFocus = edit?.shouldTakeFocus === true;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the start of an edit moves the focus
  useLayoutEffect(() => {
    if (!shouldTakeFocus || !field.current) return;
    // Don't scroll here, because the list scrolls the field into view.
    writeAtEnd(field.current, { preventScroll: true });
    change({ shouldTakeFocus: false });
  }, [shouldTakeFocus]);

  const cancel = () => {
    setEdit(id, null);
    onLeave();
  };
  const save = ({ detail }: UIEvent) => {
    if (isBlank(text)) return cancel();
    void saveEdit(conversation);
    // After Enter (`detail` is 0), a second Enter must not send a half-written message.
    const { text: written, files } = getDraft(id);
    if (detail === 0 && (written || files.length > 0)) field.current?.closest('article')?.focus();
    else onLeave();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') cancel();
    else if (event.key === 'Enter' && !event.shiftKey) save(event);
    else return;
    event.preventDefault();
  };
  return (
    <TextArea
      ref={field}
      enterKeyHint="send"
      aria-label="Edit message"
      rows={1}
      value={text}
      error={edit?.error}
      // The hints are buttons, because phones have no Escape key, and some have no Enter key that sends.
      hint={
        <span className={styles.keys}>
          <button type="button" onClick={save}>
            enter to save
          </button>
          {' • '}
          <button type="button" onClick={cancel}>
            esc to cancel
          </button>
        </span>
      }
      onChange={({ currentTarget }) => change({ text: currentTarget.value, error: '' })}
      onKeyDown={onKeyDown}
    />
  );
}
