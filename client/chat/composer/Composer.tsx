import { ArrowUp, Paperclip, X } from 'lucide-react';
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { UNREACHABLE } from '#core/errorText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useConversation, useConversationState, useLook } from '../conversationContext.ts';
import type { People } from '../people.ts';
import { applyEdit, autoReplaceEmoticons } from '../writing/edits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import { useCompletion } from '../writing/useCompletion.tsx';
import { useFormatting } from '../writing/useFormatting.tsx';
import styles from './composer.module.css';
import { addToDraft, answerInDraft, NO_DRAFT, removeFromDraft, useDrafts, writeDraft } from './drafts.ts';
import { sendDraft } from './sendDraft.ts';
import { Tray } from './Tray.tsx';
import { acceptFiles, type PendingAttachment } from './tray.ts';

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
  /** Something is about to be sent. */
  onSend(): void;
}

/** Where one writes. It alone follows the draft, so that a key press renders nothing else. */
export const Composer = memo(function Composer({ ref, people, onSend }: ComposerProps) {
  const conversation = useConversation();
  const { id } = conversation;
  const look = useLook();
  const field = useRef<HTMLTextAreaElement>(null);
  const chooser = useRef<HTMLInputElement>(null);
  const draft = useDrafts(drafts => drafts[id] ?? NO_DRAFT);
  const { text, replyTo, files, isSending } = draft;
  const completion = useCompletion(field, people);
  const formatting = useFormatting(field);
  useAutoGrow(field, text);

  const [choiceError, setChoiceError] = useState('');
  const refusal = useConversationState(state => state.refusal);
  const connected = useConversationState(state => state.connected);
  const unsent = draft.error || draft.waiting[0]?.error;
  // That the server cannot be reached is no longer true then.
  const error = choiceError || (connected && unsent === UNREACHABLE ? '' : unsent) || refusal;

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

  function addFiles(chosen: Iterable<File>): void {
    const { accepted, error: refused } = acceptFiles([...chosen], look.isStrictAboutFiles);
    setChoiceError(refused);
    addToDraft(id, accepted);
    writeOn();
  }

  function removeFile({ url }: PendingAttachment): void {
    setChoiceError('');
    removeFromDraft(id, url);
    writeOn();
  }

  const hasFiles = files.length > 0;
  const canSend = hasFiles || text.trim() !== '';

  function send(): void {
    if (isSending || !canSend) return;
    onSend();
    setChoiceError('');
    void sendDraft(conversation);
    completion.close();
  }

  function onChange(changed: HTMLTextAreaElement): void {
    setChoiceError('');
    writeDraft(id, changed.value);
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
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
      <div className={`composer ${styles.composer}`}>
        {formatting.toolbar}
        {completion.list}
        {hasFiles && <Tray items={files} isBusy={isSending} onRemove={removeFile} />}
        {replyTo && (
          <div className="re">
            <span className="grow cut">
              Replying to{' '}
              <b>{people.get(replyTo.authorId)?.displayName ?? replyTo.authorDisplayName ?? 'message'}</b>
            </span>
            <IconButton label="Cancel reply" onClick={() => answerInDraft(id, null)}>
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
            disabled={isSending}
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
            onBlur={() => {
              formatting.onBlur();
              completion.close();
            }}
          />
          {hasFiles ? (
            <Button kind="primary" busy={isSending && '…'} onMouseDown={keepFocus} onClick={send}>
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
