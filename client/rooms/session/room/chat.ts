/*
 * Keeps the room's chat messages in step with the server and offers the commands to send, delete
 * and load older ones. History pages and single messages are merged by id into `room.messages`,
 * which stays sorted, so its first entry is the oldest and its last the newest. Deleted ids are
 * remembered until `forget` clears the chat, which also makes history requests that are still
 * running fail.
 */
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import { createListeners, waitForEvent } from '#core/listeners.ts';
import { getFailureKind } from '#core/requests/failure.ts';
import type { LoungeSessionSetup, RoomChat } from '../loungeSession.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

/** The server's page size. A page with fewer messages is the last one. */
const PAGE = 50;

const byId = (one: RoomChatMessage, other: RoomChatMessage) => one.id - other.id;

/** Merges messages by id, sorted from oldest to newest. Later arguments replace earlier ones. */
const merged = (...messages: readonly RoomChatMessage[]): readonly RoomChatMessage[] =>
  [...new Map(messages.map(message => [message.id, message])).values()].sort(byId);

type Commands = Omit<RoomChat, keyof RoomState>;

export function createRoomChat(
  link: RoomLink,
  room: RoomState,
  { userId, chatChanged, onNewChat }: Pick<LoungeSessionSetup, 'userId' | 'chatChanged' | 'onNewChat'>,
) {
  const { hub } = link;
  // Ids stay here so that a page or message that arrives after its deletion can't bring the text
  // back.
  const deleted = new Set<number>();
  /** Increases whenever the chat is cleared, to detect responses with outdated pages. */
  let generation = 0;
  /** Emits when the latest messages have arrived after a join. */
  const latestLoaded = createListeners();

  function show(messages: readonly RoomChatMessage[]) {
    room.messages = messages;
    if (!link.isOver) chatChanged?.(messages);
  }

  function addPage(page: readonly RoomChatMessage[]) {
    if (page.length < PAGE) room.chatHistoryComplete = true;
    // The messages already shown come last, so they win over the page's copies with the same id.
    show(merged(...page.filter(({ id }) => !deleted.has(id)), ...room.messages));
  }

  subscribeRoomEvents(hub, {
    RoomChatHistory(page) {
      if (link.isOver) return;
      addPage(page);
      // Emitted after the page has been merged, because a waiting `sendChat` then searches
      // `room.messages`.
      latestLoaded.emit();
    },
    RoomChat(message) {
      if (link.isOver || deleted.has(message.id)) return;
      show(merged(...room.messages, message));
      onNewChat?.(message);
    },
    RoomChatDeleted(id) {
      if (link.isOver) return;
      deleted.add(id);
      show(room.messages.filter(message => message.id !== id));
    },
  });

  const commands: Commands = {
    async sendChat(text) {
      // Remembered before sending, so that an earlier message with the same text isn't mistaken
      // for this one.
      const newestId = room.messages.at(-1)?.id ?? 0;
      try {
        await link.command('Reconnect to the lounge before chatting.', () => hub.invoke('SendChat', text));
      } catch (failure) {
        // Only an unknown outcome with a lost connection is worth waiting for. Other failures go
        // straight to the caller.
        if (getFailureKind(failure) !== 'unknown' || link.isUp()) throw failure;
        // The connection broke before the response. After the next join, the chat shows whether the message has arrived.
        await waitForEvent(latestLoaded);
        const isOwnText = (message: RoomChatMessage) =>
          message.userId === userId && message.content === text && message.id > newestId;
        if (!room.messages.some(isOwnText)) throw failure;
      }
    },
    deleteChat: id =>
      link.command('Reconnect to the room before deleting messages.', () => hub.invoke('DeleteRoomChat', id)),
    loadOlderChat: () =>
      link.command('Reconnect to the room before loading history.', async () => {
        const [oldest] = room.messages;
        if (room.chatHistoryComplete || !oldest) return 0;
        const before = generation;
        const page = await hub.invoke('GetRoomChatHistory', oldest.id);
        // `forget` has run during the request if the generation differs. Merging this page into
        // the new chat could leave a hole between it and the latest messages.
        if (link.isOver || before !== generation)
          throw new Error('Room connection changed. Retry loading history.');
        // Counted after the request, so messages that arrived meanwhile aren't included. If 2 of a
        // page's 50 messages are already shown or deleted, the result is 48.
        const count = room.messages.length;
        addPage(page);
        return room.messages.length - count;
      }),
  };

  return {
    commands,
    forget() {
      generation += 1;
      deleted.clear();
      room.chatHistoryComplete = false;
      show([]);
    },
  };
}
