import { ArrowUp, Paperclip, X } from 'lucide-react';
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useConversation, useConversationState, useLook } from '../conversationContext.ts';
import type { People } from '../people.ts';
import { applyEdit } from '../typing/applyEdit.ts';
import { autoReplaceEmoticons } from '../typing/edits.ts';
import { useAutoGrow } from '../typing/useAutoGrow.ts';
import { useCompletion } from '../typing/useCompletion.tsx';
import { useFormatting } from '../typing/useFormatting.tsx';
import styles from './composer.module.css';
import { sendText } from './sendText.ts';
import { Tray } from './Tray.tsx';
import type { PendingAttachment } from './tray.ts';
import { useUnsent } from './unsent.ts';
import { useTray } from './useTray.ts';

export interface ComposerHandle {
  /** Puts the caret at the end of the text. */
  focus(): void;
  addFiles(files: Iterable<File>): void;
}

/** On phones the keyboard would cover what one wants to see. */
const hasOwnKeyboard = () => matchMedia('(hover: hover)').matches;

/** Whoever opens a channel wants to write. */
const isFocusFree = () =>
  hasOwnKeyboard() && !document.activeElement?.matches('input, textarea, [role="dialog"] *');

interface ComposerProps {
  readonly ref: Ref<ComposerHandle>;
  readonly people: People;
  readonly replyTo: Message | null;
  onReplyTo(message: Message | null): void;
  /** Something is about to be sent. */
  onSend(): void;
}

/** Where one writes. It holds its own text, so that a key press renders nothing else. */
export const Composer = memo(function Composer(props: ComposerProps) {
  const { ref, people, replyTo, onReplyTo, onSend } = props;
  const conversation = useConversation();
  const look = useLook();
  const field = useRef<HTMLTextAreaElement>(null);
  const chooser = useRef<HTMLInputElement>(null);
  const [text, setText] = useState('');
  const tray = useTray(conversation);
  const completion = useCompletion(field, people);
  const formatting = useFormatting(field);
  useAutoGrow(field, text);

  const notice = useConversationState(({ refusal }) => refusal);
  const returned = useUnsent(({ byChannel }) => byChannel[conversation.id]?.[0]);
  const { setError } = tray;
  const connected = useConversationState(state => state.connected);
  // That the server cannot be reached is no longer true then.
  useEffect(() => {
    if (connected) setError('');
  }, [connected, setError]);
  useEffect(() => {
    if (!returned || text) return;
    useUnsent.getState().drop(conversation.id);
    setText(returned.text);
    setError(returned.error);
    if (returned.replyTo) onReplyTo(returned.replyTo);
  }, [returned, text, conversation.id, setError, onReplyTo]);

  // Who looks into another channel meanwhile finds the text again.
  const keepText = useEffectEvent(() => {
    if (text.trim()) useUnsent.getState().keep(conversation.id, { text, replyTo, error: '' });
  });
  useEffect(() => () => keepText(), []);

  useImperativeHandle(ref, () => ({
    focus() {
      field.current?.focus();
      field.current?.setSelectionRange(text.length, text.length);
    },
    addFiles,
  }));

  useEffect(() => {
    if (isFocusFree()) field.current?.focus({ preventScroll: true });
  }, []);

  /** After the tray has changed, what is typed belongs to the files, and Enter sends them. */
  const writeOn = () => hasOwnKeyboard() && field.current?.focus();

  function addFiles(files: Iterable<File>): void {
    tray.add(files);
    writeOn();
  }

  function removeFile(item: PendingAttachment): void {
    tray.remove(item);
    writeOn();
  }

  const hasFiles = tray.items.length > 0;
  const canSend = hasFiles || text.trim() !== '';

  function send(): void {
    if (tray.isBusy || !canSend) return;
    onSend();
    const words = text.trim();
    if (hasFiles) void tray.send(words, replyTo);
    else void sendText(conversation, words, replyTo);
    setText('');
    setError('');
    onReplyTo(null);
    completion.close();
  }

  function onChange(changed: HTMLTextAreaElement): void {
    setText(changed.value);
    completion.look(changed);
    const emoji = autoReplaceEmoticons(changed.value, changed.selectionStart);
    if (emoji) applyEdit(changed, emoji);
    conversation.tellTyping();
  }

  function onKeyDown(event: KeyboardEvent): void {
    // Enter also ends the composing of a character.
    if (event.nativeEvent.isComposing || formatting.onFormatKeyDown(event)) return;
    const isTaken = completion.onKeyDown(event);
    if (!isTaken && event.key === 'Enter' && !event.shiftKey) send();
    else if (!isTaken) return;
    event.preventDefault();
  }

  function onPaste(event: ClipboardEvent): void {
    const { files } = event.clipboardData;
    if (files.length === 0) return;
    event.preventDefault();
    addFiles(files);
  }

  /** Keeps the focus, and on phones the keyboard, in the text. */
  const keepFocus = (event: MouseEvent) => event.preventDefault();
  const placeholder = hasFiles ? 'Add a comment (optional)' : look.placeholder;
  return (
    <>
      {(tray.error || returned?.error) && (
        <p className={styles.error} role="alert">
          {tray.error || returned?.error}
        </p>
      )}
      {notice && (
        <p className={styles.error} role="alert">
          {notice}
        </p>
      )}
      <div className={`composer ${styles.composer}`}>
        {formatting.toolbar}
        {completion.list}
        {hasFiles && <Tray items={tray.items} isBusy={tray.isBusy} onRemove={removeFile} />}
        {replyTo && (
          <div className="re">
            <span className="grow cut">
              Replying to{' '}
              <b>{people.get(replyTo.authorId)?.displayName ?? replyTo.authorDisplayName ?? 'message'}</b>
            </span>
            <IconButton label="Cancel reply" onClick={() => onReplyTo(null)}>
              <X className="s" />
            </IconButton>
          </div>
        )}
        <div className="bar">
          <input
            ref={chooser}
            type="file"
            multiple
            hidden
            onChange={({ currentTarget }) => {
              addFiles(currentTarget.files ?? []);
              // So that the same file can be chosen again.
              currentTarget.value = '';
            }}
          />
          <IconButton
            label="Attach files (up to 1 GB)"
            disabled={tray.isBusy}
            onClick={() => chooser.current?.click()}
          >
            <Paperclip />
          </IconButton>
          <textarea
            ref={field}
            rows={1}
            aria-label={placeholder}
            {...completion.aria}
            placeholder={placeholder}
            value={text}
            onChange={({ currentTarget }) => onChange(currentTarget)}
            onClick={({ currentTarget }) => completion.look(currentTarget)}
            onKeyDown={onKeyDown}
            onPaste={onPaste}
            onSelect={formatting.onSelect}
            onBlur={formatting.onBlur}
          />
          {hasFiles ? (
            <Button kind="primary" busy={tray.isBusy && '…'} onMouseDown={keepFocus} onClick={send}>
              Send
            </Button>
          ) : (
            <IconButton
              label="Send"
              kind={canSend ? 'primary' : undefined}
              disabled={!canSend}
              onMouseDown={keepFocus}
              onClick={send}
            >
              <ArrowUp />
            </IconButton>
          )}
        </div>
      </div>
    </>
  );
});
