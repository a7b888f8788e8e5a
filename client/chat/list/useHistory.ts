import { useCallback, useEffect, useMemo, useState } from 'react';
import type { ChannelMessage } from '../../../contract/talk/messages.ts';
import { singleFlight } from '../../core/async.ts';
import { useChat } from '../../core/live/chat.ts';

/** Shared, so that a channel without messages does not seem to change with every render. */
const NO_MESSAGES: readonly ChannelMessage[] = [];

export type HistoryState = 'ready' | 'loading' | 'error';

/** The messages of a channel that has just been opened, and the way to the older ones. */
export function useHistory(channelId: string) {
  const messages = useChat(state => state.messages[channelId] ?? NO_MESSAGES);
  const isComplete = useChat(state => state.historyComplete[channelId] === true);
  const connected = useChat(state => state.connected);
  /** The newest page has been asked for, and answered or refused. */
  const [isOpened, setOpened] = useState(false);
  const [state, setState] = useState<HistoryState>('ready');

  const open = useCallback(async () => {
    await useChat.getState().loadHistory(channelId);
    setOpened(true);
  }, [channelId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: what failed may succeed when the connection is back
  useEffect(() => void open(), [open, connected]);
  useEffect(() => void useChat.getState().join(channelId), [channelId]);

  /** Loads the page before the oldest message, one at a time. Gives the number of messages added. */
  const loadOlder = useMemo(
    () =>
      singleFlight(async () => {
        setState('loading');
        try {
          const added = await useChat.getState().loadOlder(channelId);
          setState('ready');
          return added;
        } catch (error) {
          setState('error');
          throw error;
        }
      }),
    [channelId],
  );

  return { messages, isComplete, isOpened, state, open, loadOlder };
}
