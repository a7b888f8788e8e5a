/*
 * Draws the panel with the chat tools: threads, pinned messages, search, and saved messages with
 * reminders. The open tab arrives as a prop, and choosing another one goes through `openDialog`,
 * so the component holds no tab state of its own. Threads and pins work on the conversation of the
 * selected text channel and show a hint without one. Search works on the current server, while
 * saved messages and reminders get the names of all known channels. A jump from a found message
 * opens its channel and closes the panel.
 */
import { Bookmark, MessagesSquare, Pin, Search } from 'lucide-react';
import { type ComponentType, useMemo } from 'react';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { openDialog, type ScreenProps } from '#core/navigation/screens.ts';
import { useSelectedChannel } from '#core/navigation/selectedChannel.ts';
import { membersById, useCurrentList, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { jumpToChannelMessage, type MessageInChannel } from './jumpToChannelMessage.ts';
import { SidePanel } from './SidePanel.tsx';
import { MessageSearchTab } from './tabs/MessageSearchTab.tsx';
import { PinsTab } from './tabs/PinsTab.tsx';
import { RemindersTab } from './tabs/RemindersTab.tsx';
import { SavedTab } from './tabs/SavedTab.tsx';
import { ThreadsTab } from './tabs/ThreadsTab.tsx';
import styles from './tools.module.css';

type ToolTab = ScreenProps['chatTools']['tab'];

const CHAT_TOOL_TABS: readonly (readonly [ToolTab, string, ComponentType])[] = [
  ['threads', 'Threads', MessagesSquare],
  ['pins', 'Pinned messages', Pin],
  ['search', 'Search', Search],
  ['saved', 'Saved and reminders', Bookmark],
];

/**
 * Built once for the module, since nothing in it depends on props or state. The glyph is all that
 * is seen of a tab, so the name is also there as hidden text for screen readers.
 */
const TABS = CHAT_TOOL_TABS.map(
  ([tab, name, Glyph]) =>
    [
      tab,
      <span key={tab} className={styles.tab} data-tip={name}>
        <Glyph />
        <span className="visually-hidden">{name}</span>
      </span>,
    ] as const,
);

/** Returns the names of all known channels by id. Saved messages can come from any server. */
function useChannelNames(): ReadonlyMap<string, string> {
  const byServer = useServerLists(state => state.byServer);
  // A server without loaded channels counts as an empty list. The map is built again only when
  // `byServer` changes, so the tabs get the same object between other renders.
  return useMemo(
    () =>
      new Map(
        Object.values(byServer).flatMap(({ channels = [] }) => channels.map(({ id, name }) => [id, name])),
      ),
    [byServer],
  );
}

type ChatToolsProps = ScreenProps['chatTools'];

/**
 * The panel for finding earlier messages. The navigation stores its current tab, so that the column's header can switch it.
 */
export default function ChatTools({ tab, onClose }: ChatToolsProps) {
  const serverId = useServers(state => state.currentId) ?? '';
  const selected = useSelectedChannel();
  // Anything but a text channel is treated like no channel: `channelId` stays undefined, no
  // conversation is fetched, and the first two tabs show their hints.
  const { id: channelId, name = '' } = selected?.type === 'Text' ? selected : {};
  const conversation = useMemo(() => channelId && getChannelConversation(channelId), [channelId]);
  const people = membersById(useCurrentList('members'));
  const channelNames = useChannelNames();
  // The current server is only the fallback here, for a message whose channel isn't found in any
  // server list.
  const jump = (message: MessageInChannel) => {
    jumpToChannelMessage(message, serverId);
    onClose();
  };

  const found = { people, channelNames, onJump: jump };
  return (
    <SidePanel
      id="chat-tools"
      title="Chat tools"
      subtitle="Threads, pins, search, saved and reminders"
      onClose={onClose}
    >
      <Tabs
        label="Chat tools"
        className={styles.tabs}
        value={tab}
        tabs={TABS}
        onChange={next => openDialog('chatTools', { tab: next })}
      />
      {tab === 'threads' &&
        (conversation ? (
          <ThreadsTab conversation={conversation} name={name} people={people} onOpen={onClose} />
        ) : (
          <EmptyHint emoji="🧵" text="Open a channel to see its threads." />
        ))}
      {tab === 'pins' &&
        (conversation ? (
          <PinsTab conversation={conversation} name={name} people={people} onJump={jump} />
        ) : (
          <EmptyHint emoji="📌" text="Open a channel to see its pins." />
        ))}
      {tab === 'search' && <MessageSearchTab serverId={serverId} {...found} />}
      {tab === 'saved' && (
        <div className={`scroll ${styles.list}`}>
          <h3>Saved</h3>
          <SavedTab {...found} />
          <h3>Reminders</h3>
          <RemindersTab {...found} />
        </div>
      )}
    </SidePanel>
  );
}
