/*
 * Shows a thread beside the chat, with its root message, the replies and a field to answer.
 * Replies come from two sources, the loaded thread and the channel's live conversation, and are
 * merged into one list. That list drives the scrolling, the read receipts and the messages drawn.
 * `ReplyForm` writes to a draft of its own and sends it through the channel's conversation as a
 * reply to the root, so a new reply can appear by way of the channel's messages.
 */
import { type FormEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import type { Conversation, RepliedMessage } from '#core/messages/conversation.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { findServerOfChannel, membersById, useServerList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutboxList } from '../composer/OutboxList.tsx';
import { useStateOf } from '../conversationContext.ts';
import { NO_DRAFT, useDrafts } from '../drafts/drafts.ts';
import { replyInDraft, writeDraft } from '../drafts/field.ts';
import { sendDraft } from '../drafts/sendDraft.ts';
import { ReadReceipt } from '../receipts/ReadReceipt.tsx';
import { getReceiptKeeper, useReadReceipts, useReceiptsIn } from '../receipts/useReadReceipts.ts';
import { FoundMessage } from './FoundMessage.tsx';
import { SidePanel } from './SidePanel.tsx';
import { getThreadMessages } from './threadMessages.ts';
import styles from './tools.module.css';

type ThreadPanelProps = ScreenProps['thread'];

export default function ThreadPanel({ channelId, root, onClose }: ThreadPanelProps) {
  // Null if no known server has the channel. The subtitle is then empty and `people` has no
  // members, but the thread can still be loaded by its ids.
  const serverId = findServerOfChannel(channelId) ?? null;
  const channel = useServerList(serverId, 'channels')?.find(({ id }) => id === channelId);
  const people = membersById(useServerList(serverId, 'members') ?? NOBODY);
  const userId = useAuth(state => state.user?.id) ?? '';

  const {
    data: loaded,
    error,
    reload,
  } = useLoaded(`${root.id}`, {
    load: () => api.thread(channelId, root.id),
    getErrorText: () => 'Could not load the thread.',
    // Checks only the channel, so deleting a message outside this thread loads the thread again
    // too.
    follow: onChange =>
      subscribeHubEvents({ MessageDeleted: deleted => deleted.channelId === channelId && onChange() }),
  });
  const conversation = useMemo(() => getChannelConversation(channelId), [channelId]);
  const inChannel = useStateOf(conversation, state => state.messages);
  // Until the thread is loaded, an empty list stands in for it and only the channel's messages can
  // contribute. The view expects the root first: if the thread is loaded and another message leads
  // the list, or none does, it says that the original was deleted.
  const messages = useMemo(
    () => getThreadMessages(root.id, loaded ?? [], inChannel),
    [root, loaded, inChannel],
  );

  const list = useRef<HTMLDivElement>(null);
  // The effect below depends on the count alone, so an edit or a new receipt doesn't move a reader
  // who has scrolled up. It runs before the browser paints, which avoids a visible jump.
  const count = messages.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls down after each new reply
  useLayoutEffect(() => void list.current?.scrollTo({ top: list.current.scrollHeight }), [count]);

  // Gives the thread receipts apart from those of its channel. For the root 42 the key is `thread
  // 42`, the same text that `ReplyForm` uses for its draft.
  const chatKey = `thread ${root.id}`;
  // Kept for as long as the conversation stays the same, so renders don't ask for it again.
  const keeper = useMemo(() => getReceiptKeeper(conversation), [conversation]);
  useReadReceipts({ chatKey, keeper, messages, readerId: userId, list, isForced: false });
  const receipts = useReceiptsIn(chatKey);
  // Compared by identity while the list is drawn, so at most one message, the user's latest,
  // carries the receipt.
  const newestOwn = messages.findLast(({ authorId }) => authorId === userId);

  return (
    <SidePanel
      title="🧵 Thread"
      subtitle={channel ? `#${channel.name}` : ''}
      className={styles.thread}
      // Don't focus the field on phones, because the keyboard would cover half of the thread.
      startsAtTop={!hasOwnKeyboard()}
      onClose={onClose}
    >
      <div
        ref={list}
        className={`scroll ${styles.list}`}
        role="log"
        aria-relevant="additions"
        aria-label="Thread"
      >
        {error && <Failure text={error} onRetry={reload} />}
        {!loaded && !error && <p className={styles.waiting}>Loading…</p>}
        {loaded && messages[0]?.id !== root.id && (
          <p className={styles.waiting}>Original message was deleted</p>
        )}
        {messages.map(message => (
          <FoundMessage
            key={message.id}
            message={message}
            people={people}
            mark={message.id === root.id && <Tag>Original message</Tag>}
            isReadHere
          >
            {message === newestOwn && (
              <ReadReceipt
                readers={receipts.filter(({ messageId }) => messageId === message.id)}
                people={people}
              />
            )}
          </FoundMessage>
        ))}
      </div>
      <ReplyForm channel={conversation} root={root} />
    </SidePanel>
  );
}

/**
 * One constant list for the whole module, so that `membersById` gets the same object on every
 * render while the members are unknown.
 */
const NOBODY: readonly never[] = [];

/** The field for replies. Unsent and refused texts stay, as in every conversation. */
function ReplyForm({ channel, root }: { readonly channel: Conversation; readonly root: RepliedMessage }) {
  // Each thread has a draft under its own id, so a half-written reply doesn't mix with the
  // channel's message field or with another thread.
  const id = `thread ${root.id}`;
  const { text, error } = useDrafts(drafts => drafts[id] ?? NO_DRAFT);
  const name = useAuth(state => state.user?.displayName);
  const send = (event: FormEvent) => {
    // Without this, the browser would submit the form itself and load the page again.
    event.preventDefault();
    if (isBlank(text)) return;
    // Must come before sending: `sendDraft` is given only the channel and the draft's id, so the
    // message to reply to has to be in the draft by then.
    replyInDraft(id, root);
    // Not awaited. The form shows what becomes of the draft through the store, as its `text` and
    // `error`, and the outbox list above the field is tied to the same id.
    void sendDraft(channel, id);
  };
  return (
    <form className={styles.answer} onSubmit={send}>
      <OutboxList draftId={id} />
      <Field
        className="grow"
        enterKeyHint="send"
        aria-label="Reply in thread"
        placeholder={`Reply as ${name}…`}
        maxLength={4_000}
        autoComplete="off"
        value={text}
        error={error}
        onChange={({ currentTarget }) => writeDraft(id, currentTarget.value)}
        // Shift+Enter doesn't send: someone who wants a second line isn't done yet.
        onKeyDown={event => event.key === 'Enter' && event.shiftKey && event.preventDefault()}
      />
      <Button type="submit" disabled={isBlank(text)}>
        Send
      </Button>
    </form>
  );
}
