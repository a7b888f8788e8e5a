/*
 * Renders the field in which a message is written, with its buttons and panels, and turns typing,
 * pasting, emoji and chosen files into changes of the conversation's draft. The text, files and
 * reply live in the draft store under the conversation's id: the handlers write there, and the
 * component renders what comes back. Its own state is the open panel and the error of the last
 * choice of files. Sending first calls `onSend`, then passes on the conversation, from which the
 * draft is found.
 */
import { ChartBar, Clock, Smile, X } from 'lucide-react';
import { type ClipboardEvent, type KeyboardEvent, memo, useImperativeHandle, useRef, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import type { RepliedMessage } from '#core/messages/conversation.ts';
import { useWidthBelow } from '#core/page/widths.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { usePublishedHeight } from '#ui/usePublishedHeight.ts';
import type { ComposerAction, ComposerExtras, ComposerProps } from '../composerProps.ts';
import { useConversation, useConversationAppearance, useConversationState } from '../conversationContext.ts';
import { getUploads, NO_DRAFT, useDrafts } from '../drafts/drafts.ts';
import { addToDraft, removeFromDraft, replyInDraft, writeDraft } from '../drafts/field.ts';
import { sendDraft, sendRecording, sendSeparately } from '../drafts/sendDraft.ts';
import { acceptFiles, createPendingFile, type PendingAttachment } from '../drafts/tray.ts';
import { useScheduledMessages } from '../later/scheduled.ts';
import type { People } from '../people.ts';
import { VoiceNoteRecorder } from '../recorder/VoiceNoteRecorder.tsx';
import { markComposing } from '../writing/composing.ts';
import { applyEdit, setEmoji, writeAtEnd } from '../writing/edits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import { useCompletion } from '../writing/useCompletion.tsx';
import { useFormatting } from '../writing/useFormatting.tsx';
import { useTypedText } from '../writing/useTypedText.ts';
import { AttachButton, ComposerButton, SendButton } from './ComposerButtons.tsx';
import styles from './composer.module.css';
import { OutboxList } from './OutboxList.tsx';
import { Tray } from './Tray.tsx';
import { useComposerFocus } from './useComposerFocus.ts';

/**
 * Dynamic imports keep the code of these panels and the list out of what must load before the user
 * can type.
 */
const MediaPicker = lazyComponent(() => import('../picker/MediaPicker.tsx'), 'soon');
const NewPoll = lazyComponent(() => import('../polls/NewPoll.tsx'), 'soon');
const SendLater = lazyComponent(() => import('../later/SendLater.tsx'));
const ScheduledList = lazyComponent(() => import('../later/ScheduledList.tsx'));

/**
 * Width in pixels below which the bar only shows the most important buttons. Touch screens need more, because the
 * buttons are larger there.
 */
const narrowWidth = () => (hasOwnKeyboard() ? 480 : 560);

/**
 * A single state holds this, so opening one panel replaces another. The media picker also needs
 * the button that opened it, as its anchor.
 */
type OpenPanel =
  { readonly name: 'newPoll' | 'sendLater' } | { readonly name: 'mediaPicker'; readonly anchor: Element };

/** The message field with its buttons. Only this component follows the draft, so that typing renders nothing else. */
export const Composer = memo(function Composer(props: ComposerProps & ComposerExtras) {
  const { ref, people, onSend, extraAction, onKey } = props;
  const conversation = useConversation();
  const { id } = conversation;
  const appearance = useConversationAppearance();
  const field = useRef<HTMLTextAreaElement>(null);
  const box = useRef<HTMLDivElement>(null);
  usePublishedHeight(box, '--message-field');
  // The fallback must be one shared object. A literal here would give the selector a new result on
  // each call, which React takes for a change of the store.
  const draft = useDrafts(drafts => drafts[id] ?? NO_DRAFT);
  const { text, replyTo, files } = draft;
  const uploading = getUploads(draft);
  // Files on their way disable attaching, polls, sending later and recording. Typing and sending
  // stay possible, because `canSend` looks only at the chosen files and the text.
  const isSending = uploading.length > 0;
  const scheduled = useScheduledMessages(conversation);
  const completion = useCompletion(field, appearance.hasMentions ? people : null);
  const formatting = useFormatting(field);
  useAutoGrow(field, text);
  const rememberTyped = useTypedText(field, text);
  useComposerFocus(field);
  // Without a dependency list, the handle is rebuilt after each render, so a caller's `addFiles`
  // works with the current conversation and its settings.
  useImperativeHandle(ref, () => ({ focus: () => field.current && writeAtEnd(field.current), addFiles }));

  const [choiceError, setChoiceError] = useState('');
  const refusal = useConversationState(state => state.refusal);
  // The first one that isn't empty wins: a refused choice of files hides the draft's error, which
  // hides the conversation's refusal. `send` clears only the first.
  const error = choiceError || draft.error || refusal;

  /** Returns the focus to the text field, so the user can continue typing or press Enter to send. */
  const focusField = () => hasOwnKeyboard() && field.current?.focus();

  // Adds what `acceptFiles` let through and shows its error, so one choice can do both. The error
  // is set each time and so replaces that of the previous choice. The files are copied into an
  // array first, because an input's list can be emptied afterwards.
  function addFiles(chosen: Iterable<File>): void {
    const { accepted, error: refused } = acceptFiles([...chosen], appearance.writing.isStrictAboutFiles);
    setChoiceError(refused);
    addToDraft(id, ...accepted.map(file => createPendingFile(file)));
    focusField();
  }

  function removeFile({ id: fileId }: PendingAttachment): void {
    removeFromDraft(id, fileId);
    focusField();
  }

  /**
   * Adds an emoji to the end of the text. With the keyboard, the focus stays in the picker to choose several. With the
   * mouse, it returns to the field: the space key would choose the same emoji again.
   */
  function addEmoji(emoji: string): void {
    if (field.current && hasOwnKeyboard()) {
      // Looked up before the edit, which moves the focus to the field. A button pressed with the
      // mouse doesn't normally match `:focus-visible`, so nothing is found and the focus stays in
      // the field.
      const picked = document.querySelector<HTMLElement>(':focus-visible');
      const end = field.current.value.length;
      // Lengths count UTF-16 units, as the field's selection does. With "Hi" in the field and "👍"
      // chosen, `end` is 2 and the caret goes to 4.
      const caret = end + emoji.length;
      applyEdit(field.current, { from: end, to: end, insert: emoji, select: [caret, caret] });
      picked?.focus({ preventScroll: true });
    } else {
      // Don't focus the field on phones, because that would open the keyboard.
      writeDraft(id, text + emoji);
    }
  }

  // Counts files on their way as well as chosen ones, so the tray stays until both are gone. With
  // one upload running and an empty field, `hasFiles` is true but `canSend` is false.
  const hasFiles = uploading.length + files.length > 0;
  const canSend = files.length > 0 || !isBlank(text);

  // Checks `canSend` itself, because Enter gets here even when the button is disabled. Enter on
  // blank text therefore sends nothing, and it adds no line break either, since `onKeyDown`
  // prevents that.
  function send(): void {
    if (!canSend) return;
    onSend();
    setChoiceError('');
    void sendDraft(conversation);
    completion.close();
  }

  // Takes the text from the element, because `text` still has the value of the last render. The
  // typed text is remembered before the draft is written, so `useTypedText` already knows it when
  // the draft comes back as the new `text`.
  function onChange(changed: HTMLTextAreaElement, event: Event): void {
    rememberTyped(changed.value);
    writeDraft(id, changed.value);
    completion.update(changed);
    setEmoji(changed, event);
    conversation.sendTyping();
  }

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>): void {
    // Ignore keys while a character is being composed, because Enter also finishes composing it.
    if (event.nativeEvent.isComposing || formatting.onFormatKeyDown(event)) return;
    // Formatting has had its turn above; now the completion list gets the key, then the caller's
    // `onKey`. The first to take it ends the chain, so Enter sends only if none of them used it.
    // Shift+Enter is left to the browser, which adds a line break.
    const isTaken = completion.onKeyDown(event) || onKey?.(event);
    const isSend = !isTaken && event.key === 'Enter' && !event.shiftKey;
    if (isSend) send();
    if (isTaken || isSend) event.preventDefault();
  }

  function onPaste(event: ClipboardEvent): void {
    const { files, types } = event.clipboardData;
    // Only a single picture can be mistaken for copied cells. Two pictures are added as files,
    // even if the clipboard also contains text.
    const isPicture = files.length === 1 && files[0]?.type.startsWith('image/');
    // Paste cells from a spreadsheet as text, although the clipboard also contains a picture of them.
    const isText = isPicture && types.includes('text/plain') && types.includes('text/html');
    // Returning without `preventDefault` lets the browser insert the text itself.
    if (files.length === 0 || isText) return;
    event.preventDefault();
    addFiles(files);
  }

  const [panel, setPanel] = useState<OpenPanel | null>(null);
  const closePanel = () => {
    // Focus the text field before the panel closes. Otherwise the panel returns the focus to its button, and the
    // user's next keys are lost.
    focusField();
    setPanel(null);
  };
  const poll: ComposerAction = {
    label: 'Create a poll',
    icon: <ChartBar />,
    disabled: isSending,
    run: () => setPanel({ name: 'newPoll' }),
  };
  const later: ComposerAction = {
    label: 'Send later',
    icon: <Clock />,
    disabled: isSending || hasFiles,
    run: () => setPanel({ name: 'sendLater' }),
  };
  const [bar, isNarrow] = useWidthBelow(narrowWidth());
  // On a narrow bar, these actions move into the menu of the attach button. On a wide one the list
  // is empty, they get their own buttons, and the attach button opens the file dialog directly.
  // The filter drops `extraAction` if the caller gave none.
  const inMenu = isNarrow ? [poll, extraAction, later].filter(one => one != null) : [];

  // The tray and the reply bar need keys because they are rendered as items of an array, whose
  // order depends on the conversation's settings.
  const tray = hasFiles && <Tray key="tray" uploading={uploading} chosen={files} onRemove={removeFile} />;
  const replyBar = replyTo && <ReplyBar key="reply" replyTo={replyTo} people={people} />;

  const placeholder = files.length > 0 ? 'Add a comment (optional)' : appearance.placeholder;
  return (
    <>
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
      <div ref={box} className={`composer ${styles.composer}`}>
        <OutboxList draftId={id} />
        {scheduled.items.length > 0 && (
          <ScheduledList
            items={scheduled.items}
            onChanged={scheduled.refresh}
            onWrite={() => field.current?.focus()}
          />
        )}
        {formatting.toolbar}
        {completion.list}
        {appearance.writing.isReplyAboveFiles ? [replyBar, tray] : [tray, replyBar]}
        <div className={joinClasses('bar', isNarrow && text && styles.writing)} ref={bar}>
          <AttachButton
            label={appearance.writing.attachLabel}
            disabled={isSending}
            actions={inMenu}
            onChoose={addFiles}
          />
          {!isNarrow && <ComposerButton {...poll} />}
          <textarea
            ref={field}
            rows={1}
            enterKeyHint="send"
            aria-label={placeholder}
            {...completion.aria}
            placeholder={placeholder}
            value={text}
            // Without `defaultValue`, React would set the text after each key, and undo would only work letter by letter.
            defaultValue=""
            onChange={({ currentTarget, nativeEvent }) => onChange(currentTarget, nativeEvent)}
            onCompositionStart={markComposing}
            onCompositionEnd={event => {
              markComposing(event);
              setEmoji(event.currentTarget, event.nativeEvent);
            }}
            onClick={({ currentTarget }) => completion.update(currentTarget)}
            onKeyDown={onKeyDown}
            onPaste={onPaste}
            onSelect={formatting.onSelect}
            onBlur={() => {
              formatting.onBlur();
              completion.close();
            }}
          />
          <IconButton
            label={appearance.writing.mediaLabel}
            aria-haspopup="dialog"
            aria-pressed={panel?.name === 'mediaPicker'}
            onClick={({ currentTarget: anchor }) =>
              panel?.name === 'mediaPicker' ? closePanel() : setPanel({ name: 'mediaPicker', anchor })
            }
          >
            <Smile />
          </IconButton>
          <VoiceNoteRecorder
            disabled={isSending}
            onDone={focusField}
            onRecorded={recording => {
              onSend();
              // The promise is returned, unlike that of a chosen GIF, so that the recorder can
              // wait for it.
              return sendRecording(conversation, recording);
            }}
          />
          {!isNarrow && extraAction && <ComposerButton {...extraAction} />}
          {!isNarrow && <ComposerButton {...later} />}
          <SendButton hasFiles={hasFiles} disabled={!canSend} onClick={send} />
        </div>
      </div>
      {panel?.name === 'mediaPicker' && (
        <MediaPicker
          anchor={panel.anchor}
          onClose={closePanel}
          onEmoji={addEmoji}
          onMedia={media => {
            onSend();
            void sendSeparately(conversation, { gif: media });
            closePanel();
          }}
        />
      )}
      {panel?.name === 'newPoll' && <NewPoll onSend={onSend} onClose={closePanel} />}
      {panel?.name === 'sendLater' && <SendLater onScheduled={scheduled.refresh} onClose={closePanel} />}
    </>
  );
});

type ReplyBarProps = {
  readonly replyTo: RepliedMessage;
  readonly people: People;
};

/**
 * Shows who is being replied to. Cancelling only sets the draft's reply to null; the bar
 * disappears when the composer renders the changed draft.
 */
function ReplyBar({ replyTo, people }: ReplyBarProps) {
  const { id } = useConversation();
  const { getRepliedName } = useConversationAppearance().writing;
  return (
    <div className="replying-to">
      <span className="grow truncate">
        Replying to <b>{getRepliedName(replyTo, people)}</b>
      </span>
      <IconButton label="Cancel reply" onMouseDown={keepFocus} onClick={() => replyInDraft(id, null)}>
        <X className="icon-small" />
      </IconButton>
    </div>
  );
}
