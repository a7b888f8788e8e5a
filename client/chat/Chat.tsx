// Import these first, because the styles of the components below override them.
import '#ui/chat/message.css';
import '#ui/chat/composer.css';
import { ChevronDown } from 'lucide-react';
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { User } from '#contract/people/session.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { joinNames } from '#core/text/format.ts';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { TypingDots } from '#ui/marks/LiveSigns.tsx';
import styles from './chat.module.css';
import { runMessageAction, showChatNotice, useChatNotice } from './chatNotices.ts';
import type { ComposerHandle } from './composerProps.ts';
import {
  type ConversationAppearance,
  ConversationContext,
  useConversation,
  useConversationState,
} from './conversationContext.ts';
import { useDrafts } from './drafts/drafts.ts';
import { replyInDraft } from './drafts/field.ts';
import { returnEdit, startEdit } from './drafts/openEdits.ts';
import { MessageList, type MessageListHandle } from './list/MessageList.tsx';
import { enterMessages } from './list/walkMessages.ts';
import type { MessageHandlers } from './message/MessageRow.tsx';
import type { People } from './people.ts';
import { useFileDrop } from './useFileDrop.ts';

/** Delay before a requested jump, because the conversation may still be opening. */
const JUMP_WAIT_MS = 150;

type ChatProps = {
  readonly conversation: Conversation;
  readonly appearance: ConversationAppearance;
  readonly currentUser: User;
  readonly people: People;
  readonly children?: ReactNode;
};

/**
 * The messages of a conversation and its composer. Its state belongs to one conversation: use the
 * conversation's id as the `key`.
 */
export function Chat({ conversation, appearance, ...props }: ChatProps) {
  const open = useMemo(() => ({ conversation, appearance }), [conversation, appearance]);
  return (
    <ConversationContext value={open}>
      <OpenChat appearance={appearance} {...props} />
    </ConversationContext>
  );
}

function OpenChat({ appearance, currentUser, people, children }: Omit<ChatProps, 'conversation'>) {
  const conversation = useConversation();
  const { id: conversationId } = conversation;
  const list = useRef<MessageListHandle>(null);
  const composer = useRef<ComposerHandle>(null);
  const [isOpened, setOpened] = useState(false);
  const [follows, setFollows] = useState(true);
  /** Number of jumps in progress. */
  const [jumps, setJumps] = useState(0);
  const editingId = useDrafts(drafts => drafts[conversationId]?.edit?.messageId ?? null);
  const isEditStarting = useDrafts(drafts => drafts[conversationId]?.edit?.shouldTakeFocus === true);
  const notice = useChatNotice(conversationId);

  const [on] = useState<MessageHandlers>(() => ({
    reply(message) {
      replyInDraft(conversationId, message);
      composer.current?.focus();
    },
    edit: message => startEdit(conversationId, message),
    write: () => composer.current?.focus(),
    async jumpTo(messageId) {
      setJumps(count => count + 1);
      const problem = await list.current?.jumpTo(messageId);
      setJumps(count => count - 1);
      if (problem) showChatNotice(conversation, problem);
    },
    remove: ({ id }) =>
      runMessageAction(conversation, {
        key: `delete ${id}`,
        errorText: 'Could not delete the message.',
        run: () => conversation.remove(id),
      }),
  }));

  const { keepLoaded } = conversation;
  // Keeps all loaded messages while the user is reading older ones or editing one.
  const mustKeepLoaded = !follows || editingId !== null;
  useEffect(() => {
    keepLoaded(mustKeepLoaded);
    return () => keepLoaded(false);
  }, [keepLoaded, mustKeepLoaded]);

  useEffect(() => {
    if (editingId !== null && isEditStarting) void list.current?.reveal(editingId);
  }, [editingId, isEditStarting]);

  const isEditDeleted = useConversationState(({ messages, isComplete }) => {
    if (editingId === null || messages.some(({ id }) => id === editingId)) return false;
    // If the message is older than all loaded ones, it may still exist.
    return isComplete || editingId > (messages[0]?.id ?? editingId);
  });
  useEffect(() => {
    if (isEditDeleted) returnEdit(conversationId);
  }, [isEditDeleted, conversationId]);

  const goToEnd = useCallback(() => list.current?.goToEnd(), []);

  const isJumpDue = useJumpRequests(on.jumpTo);
  // False during a jump, because the end of the list may come into view without the user reading it.
  const showsEnd = isOpened && follows && !isJumpDue && jumps === 0;
  useEffect(() => (showsEnd ? conversation.markEndVisible() : undefined), [conversation, showsEnd]);

  const { id, userName, displayName } = currentUser;
  const reader = useMemo(() => ({ id, userName, displayName }), [id, userName, displayName]);
  const { isDragging, handlers } = useFileDrop({
    // False if the user has blocked the other person, because there is no composer then.
    canAccept: () => composer.current !== null,
    onFiles: files => composer.current?.addFiles(files),
  });
  const background =
    appearance.backgroundUrl && `url(${JSON.stringify(getMediaUrl(appearance.backgroundUrl))})`;

  return (
    <section className={styles.chat} aria-label={appearance.name} data-conversation {...handlers}>
      {background && <div className={styles.background} style={{ '--picture': background }} />}
      {children}
      <MessageList
        ref={list}
        people={people}
        reader={reader}
        editingId={editingId}
        on={on}
        onOpened={setOpened}
        onFollow={setFollows}
      />
      <TypingLine people={people} readerId={id} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only changes where the Tab key moves the focus */}
      <div className={styles.foot} onKeyDown={enterMessages}>
        {!follows && (
          <button
            type="button"
            className={`float jump ${styles.jump}`}
            title="Jump to the latest messages"
            // The button disappears when pressed, so it must not take the focus.
            onMouseDown={keepFocus}
            onClick={({ currentTarget }) => {
              if (document.activeElement === currentTarget) composer.current?.focus();
              goToEnd();
            }}
            onWheel={event => list.current?.wheel(event)}
          >
            Jump to Present <ChevronDown className="icon-small" />
          </button>
        )}
        <p className={styles.notice} role="status">
          {notice}
        </p>
        <appearance.writing.Composer ref={composer} people={people} onSend={goToEnd} />
      </div>
      {isDragging && (
        <div className={styles.drop}>
          <span className="float">Drop files to attach</span>
        </div>
      )}
    </section>
  );
}

/**
 * Jumps to a message when another part of the app requests it, such as the pinned messages. Returns
 * whether a jump is pending.
 */
function useJumpRequests(jumpTo: (messageId: number) => void): boolean {
  const { endJump } = useConversation();
  // Cancels a pending jump when the conversation closes, so it doesn't happen on the next visit.
  useEffect(() => endJump, [endJump]);
  const messageId = useConversationState(({ jumpTarget }) => jumpTarget);
  const loaded = useConversationState(({ messages }) => (messageId === null ? 0 : messages.length));
  useEffect(() => {
    if (messageId === null || loaded === 0) return;
    const timer = setTimeout(() => {
      endJump();
      jumpTo(messageId);
    }, JUMP_WAIT_MS);
    return () => clearTimeout(timer);
  }, [messageId, loaded, jumpTo, endJump]);
  return messageId !== null;
}

type TypingLineProps = {
  readonly people: People;
  readonly readerId: string;
};

/** Shows who is typing. Takes the same space while nobody is typing, so that nothing moves when someone starts. */
function TypingLine({ people, readerId }: TypingLineProps) {
  const names = useConversationState(({ typing }) => typing)
    .filter(id => id !== readerId)
    .map(id => people.get(id)?.displayName ?? 'Someone');
  return (
    <div className="typing" role="status">
      {names.length > 0 && (
        <>
          <TypingDots />
          <span className="truncate">
            {joinNames(names, ' and ')} {names.length === 1 ? 'is' : 'are'} typing
          </span>
        </>
      )}
    </div>
  );
}
