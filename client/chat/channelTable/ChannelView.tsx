import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useChat } from '#core/messages/chat.ts';
import { Failure } from '#ui/notices/Failure.tsx';
import { ChannelChat, type ChannelChatProps } from '../ChannelChat.tsx';
import styles from './channelView.module.css';
import { useChannelTable } from './useChannelTable.ts';

const ChannelTableView = lazyComponent(() => import('./ChannelTableView.tsx'));

/**
 * A text channel: its messages, or a table if a manager has chosen that. Shows the messages until the type is known,
 * because most channels are chats. Use the channel's id as the `key`.
 */
export function ChannelView(props: ChannelChatProps) {
  const { channel, currentUser, usersById } = props;
  const { table, isOnlyChat, error, reload } = useChannelTable(channel.id);
  const isTable = table?.enabled === true;
  const isChat = isOnlyChat || table?.enabled === false;
  // Shows the error only for a table, or for an empty channel of unknown type: a channel with messages is probably a chat.
  // Until the messages have loaded, the chat shows its own error.
  const isEmpty = useChat(({ messages }) => messages[channel.id]?.length === 0);
  const hasTrouble = isTable || (isEmpty && !isChat);
  return (
    <>
      {!table && !isOnlyChat && !error && (
        <span className="visually-hidden" role="status">
          Loading channel...
        </span>
      )}
      {error && hasTrouble && (
        <div className={styles.problem}>
          <Failure text={error} onRetry={reload} />
        </div>
      )}
      {isTable ? (
        <ChannelTableView
          table={table}
          channel={channel}
          currentUser={currentUser}
          usersById={usersById}
          refresh={reload}
        />
      ) : (
        <ChannelChat {...props} />
      )}
    </>
  );
}
