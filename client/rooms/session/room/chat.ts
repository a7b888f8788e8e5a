import type { RoomChatMessage } from '#contract/loungeHub.ts';
import { withTimeout } from '#core/async.ts';
import { createListeners, waitForEvent } from '#core/listeners.ts';
import type { LoungeSessionSetup, RoomChat } from '../loungeSession.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

/** The server's page size. A page with fewer messages is the last one. */
const PAGE = 50;

/** Maximum time to wait for the latest messages, which arrive with the response to a join or soon after it. */
const LATEST_WITHIN_MS = 5_000;

const OFFLINE = 'Reconnect to the lounge before chatting.';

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
  const deleted = new Set<number>();
  /** Increases whenever the chat is cleared, to detect responses with outdated pages. */
  let generation = 0;
  /** True if the latest messages have arrived since the last join. */
  let isUpToDate = false;
  const latestLoaded = createListeners();

  function show(messages: readonly RoomChatMessage[]) {
    room.messages = messages;
    if (!link.isOver) chatChanged?.(messages);
  }

  function addPage(page: readonly RoomChatMessage[]) {
    if (page.length < PAGE) room.chatHistoryComplete = true;
    show(merged(...page.filter(({ id }) => !deleted.has(id)), ...room.messages));
  }

  subscribeRoomEvents(hub, {
    RoomChatHistory(page) {
      if (link.isOver) return;
      addPage(page);
      isUpToDate = true;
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
    sendChat: text => link.command(OFFLINE, () => hub.invoke('SendChat', text)),
    async ownChatSince(messageId) {
      if (link.isUp() && !isUpToDate) await withTimeout(LATEST_WITHIN_MS, waitForEvent(latestLoaded));
      const reachesBack = () => room.chatHistoryComplete || (room.messages[0]?.id ?? 0) <= messageId;
      while (isUpToDate && !reachesBack()) await commands.loadOlderChat();
      if (!isUpToDate) throw new Error(OFFLINE);
      return room.messages.filter(message => message.userId === userId && message.id > messageId);
    },
    deleteChat: id =>
      link.command('Reconnect to the room before deleting messages.', () => hub.invoke('DeleteRoomChat', id)),
    loadOlderChat: () =>
      link.command('Reconnect to the room before loading history.', async () => {
        const [oldest] = room.messages;
        if (room.chatHistoryComplete || !oldest) return 0;
        const before = generation;
        const page = await hub.invoke('GetRoomChatHistory', oldest.id);
        if (link.isOver || before !== generation)
          throw new Error('Room connection changed. Retry loading history.');
        const count = room.messages.length;
        addPage(page);
        return room.messages.length - count;
      }),
  };

  return {
    commands,
    forget() {
      generation += 1;
      isUpToDate = false;
      deleted.clear();
      room.chatHistoryComplete = false;
      show([]);
    },
  };
}
