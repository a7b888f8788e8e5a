/*
 * Renders the chat controls of a room: quick reactions, a text field with an emoji picker, and a
 * message log that can be opened. Messages arrive through props, while sending goes to the session
 * through `run`, which also supplies the error shown under the form. The same `run` is handed to
 * the history hook and to `RoomLog`, so their failures appear in that one place too. The panel
 * owns the draft text and the open state, and `send` changes both before it waits for the server.
 */
import { MessageCircle, SendHorizontal, Smile, X } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { People } from '#chat/people.ts';
import { QUICK_REACTIONS } from '#chat/reactions/quickReactions.ts';
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import { ALWAYS_RUN, useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useBlockedPeople } from '#core/people/blocks.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { cutText } from '#rules/text/cutText.ts';
import { getCountText } from '#ui/controls/fieldTexts.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { Count } from '#ui/marks/Count.tsx';
import { GlassError } from '#ui/notices/NoteLine.tsx';
import type { LoungeSession } from '../session/loungeSession.ts';
import { RoomLog } from './RoomLog.tsx';
import styles from './roomChat.module.css';
import { useRoomHistory } from './useRoomHistory.ts';

/**
 * The dynamic import lets the picker load separately from the panel, when it is needed.
 */
const ReactionPicker = lazyComponent(() => import('#parts/ReactionPicker.tsx'));

/**
 * Limits typing, feeds the counter and cuts the text after an emoji is inserted.
 */
const MAX_TEXT_LENGTH = 500;

type RoomChatPanelProps = {
  /** Null until the room has loaded. */
  readonly session: LoungeSession | null;
  /** Oldest first. */
  readonly messages: readonly RoomChatMessage[];
  readonly usersById: People;
  readonly userId: string;
};

/** Lets the user write to the room, or react with an emoji above their character. Messages are saved. */
export function RoomChatPanel({ session, messages, usersById, userId }: RoomChatPanelProps) {
  const [isOpen, setOpen] = useState(false);
  // The button that opened the picker, or null while the picker is closed, so one value holds both
  // its position and whether it is open.
  const [pickerAnchor, setPickerAnchor] = useState<Element | null>(null);
  const field = useRef<HTMLInputElement>(null);
  const blocked = useBlockedPeople();
  // Used only for the count on the chat button. `RoomLog` gets the full list and replaces the
  // messages of blocked people itself.
  const visibleMessages = messages.filter(message => !blocked.has(message.userId));
  const { error, run } = useAction();
  const [text, setText] = useState('');
  // Hides the send button, but Enter can still submit the form, so `send` checks this as well.
  const isEmpty = isBlank(text);
  const history = useRoomHistory({ session, messages, isOpen, run });

  async function send(event: FormEvent) {
    // Without this the browser would submit the form itself and load a new page.
    event.preventDefault();
    if (isEmpty) return;
    // Do this before sending. When the server responds, the user may already be typing elsewhere or reading older messages.
    field.current?.focus();
    history.showNewest();
    setOpen(true);
    setText('');
    // `text` still holds the value from the render in which the user pressed send, so clearing the
    // field above doesn't empty it.
    const sent = text.trim();
    // A message that could not be sent returns to the field, before what the user has typed since.
    const isSent = await run({ errorText: 'Could not send this message.', changed: ALWAYS_RUN }, async () => {
      // Thrown inside the action, so a missing session is handled like a failed request: an error
      // appears and the text returns to the field.
      if (!session) throw new Error('Join the room before chatting.');
      await session.sendChat(sent);
    });
    // The updater sees what was typed during the request: "hello" that failed and "there" typed
    // since become "hello there". The trim removes the space if nothing was typed.
    if (!isSent) setText(now => `${sent} ${now}`.trim());
  }

  function toggle() {
    // While decorating, the text field is hidden until the log is open. Someone who opens the log
    // then probably wants to write.
    const isAway = !field.current?.checkVisibility();
    // Must come after the visibility check and before the focus. `flushSync` updates the page at
    // once, because a field that is still hidden can't take the focus.
    flushSync(() => setOpen(!isOpen));
    if (isAway && hasOwnKeyboard()) field.current?.focus();
  }

  return (
    <section className={`lounge-social ${styles.panel}`} aria-label="Room chat and reactions">
      {isOpen && (
        <Glass className={styles.log} data-room-log="">
          <header>
            <h2>
              Room chat <small>Messages are saved</small>
            </h2>
            <IconButton label="Hide room chat" onClick={() => setOpen(false)}>
              <X className="icon-small" />
            </IconButton>
          </header>
          {session && (
            <RoomLog
              session={session}
              messages={messages}
              usersById={usersById}
              userId={userId}
              history={history}
              run={run}
            />
          )}
        </Glass>
      )}
      <Glass className={styles.reactions} role="group" aria-label="Reactions">
        {QUICK_REACTIONS.map(emoji => (
          <button
            key={emoji}
            type="button"
            aria-label={`React ${emoji}`}
            data-tip={`React ${emoji}`}
            onClick={() => session?.react(emoji)}
          >
            {emoji}
          </button>
        ))}
      </Glass>
      <form onSubmit={send}>
        <Glass className={styles.composer}>
          <input
            ref={field}
            enterKeyHint="send"
            aria-label="Say something to the room"
            placeholder="Say something"
            maxLength={MAX_TEXT_LENGTH}
            autoComplete="off"
            value={text}
            onChange={event => setText(event.target.value)}
          />
          <small className={styles.full}>{getCountText({ value: text, maxLength: MAX_TEXT_LENGTH })}</small>
          <IconButton
            label="Insert emoji"
            aria-expanded={pickerAnchor !== null}
            onClick={({ currentTarget }) => setPickerAnchor(pickerAnchor ? null : currentTarget)}
          >
            <Smile />
          </IconButton>
          {!isEmpty && (
            <IconButton label="Send room message" data-tip="Send message" type="submit" kind="primary">
              <SendHorizontal />
            </IconButton>
          )}
          <IconButton label="Room chat" aria-expanded={isOpen} onClick={toggle}>
            <MessageCircle />
            {!isOpen && <Count n={visibleMessages.length} calm />}
          </IconButton>
        </Glass>
      </form>
      {error && <GlassError>{error}</GlassError>}
      {pickerAnchor && (
        <ReactionPicker
          anchor={pickerAnchor}
          label="Insert emoji"
          onPick={emoji => {
            // `maxLength` on the field limits only what the user types, not text set by code. With
            // 499 characters, an emoji of two code units would give 501, so the limit is applied
            // here too.
            setText(cutText(text + emoji, MAX_TEXT_LENGTH));
            setPickerAnchor(null);
            // Takes the focus back from the picker, so the user can go on typing.
            field.current?.focus();
          }}
          onClose={() => setPickerAnchor(null)}
        />
      )}
    </section>
  );
}
