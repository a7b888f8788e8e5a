import {
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { flushSync } from 'react-dom';
import { nextFrame, singleFlight } from '#core/async.ts';
import { reloadWhileMissing } from '#core/loading/sharedData.ts';
import type { Message, ReadableConversation } from '#core/messages/conversation.ts';
import { followMessages } from './followMessages.ts';
import { getNewestRange, getRendered } from './renderedRange.ts';

export type HistoryState = 'ready' | 'loading' | 'error';
export type History = ReturnType<typeof useHistory>;

type Reading = {
  isAtEnd(): boolean;
  /** Returns the id of the first unread message among those loaded, or null. */
  findFirstUnread(loaded: readonly Message[]): number | null;
};

/** Loads the messages of a conversation that has just been opened, and older ones when they are needed. */
export function useHistory(conversation: ReadableConversation, { isAtEnd, findFirstUnread }: Reading) {
  const { subscribe, state: now } = conversation;
  const [opening] = useState(() => {
    const loaded = now().messages;
    return { loaded, part: getNewestRange(loaded, findFirstUnread(loaded)) };
  });
  const [messages, setMessages] = useState(() => getRendered(opening.loaded, opening.part));
  const isComplete = useSyncExternalStore(subscribe, () => now().isComplete);
  const connected = useSyncExternalStore(subscribe, () => now().connected);
  const isCounted = useSyncExternalStore(subscribe, () => now().isCounted);
  const hasNewest = useSyncExternalStore(subscribe, conversation.hasNewest);
  /** The result of opening the conversation; undefined until it is known. */
  const [hasLoaded, setLoaded] = useState<boolean | null | undefined>(
    () => conversation.isCurrent() || undefined,
  );
  const isOpened = hasLoaded !== undefined;
  const isMissing = isOpened && !hasLoaded;
  const [state, setState] = useState<HistoryState>('ready');

  const open = useCallback(async () => {
    const isLoaded = await conversation.open();
    // The messages get their rows in the next frame. Only then is the conversation open.
    await nextFrame();
    setLoaded(before => before || isLoaded);
  }, [conversation]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: tries again on reconnect
  useEffect(() => void open(), [open, connected]);
  useEffect(
    () => (hasLoaded === false ? reloadWhileMissing(() => true, open) : undefined),
    [open, hasLoaded],
  );
  // After a reconnect, the error about older messages disappears. Scrolling requests them again.
  useEffect(() => {
    if (connected) setState(last => (last === 'error' ? 'ready' : last));
  }, [connected]);

  const rows = useRef<ReturnType<typeof followMessages>>(null);
  const follow = useEffectEvent(() =>
    followMessages(conversation, opening, {
      isAtEnd,
      findFirstUnread,
      // Render immediately, so that the messages appear in this frame and not the next.
      onChange: shown => flushSync(() => setMessages(shown)),
    }),
  );
  useLayoutEffect(() => {
    rows.current = follow();
    return () => {
      rows.current?.stop();
      rows.current = null;
    };
  }, []);

  const loadPage = useMemo(
    () =>
      singleFlight(async () => {
        setState('loading');
        try {
          const added = await conversation.loadOlder();
          setState('ready');
          return added;
        } catch (error) {
          setState('error');
          throw error;
        }
      }),
    [conversation],
  );

  const isCaughtUp = (hasLoaded === null || hasNewest) && messages.at(-1)?.id === now().messages.at(-1)?.id;

  return {
    messages,
    connected,
    /** True if the newest messages are loaded and have rows, or if the user isn't allowed to load them. */
    isCaughtUp,
    isComplete: isComplete && messages[0]?.id === now().messages[0]?.id,
    isOpened,
    /** True if `isCaughtUp` is true and the number of unread messages is known. */
    isUnreadKnown: isCaughtUp && isCounted,
    /** After a failure, messages may be missing between the loaded ones and those that have just arrived. */
    state: isMissing ? 'error' : state,
    open,
    /** Shows more of the loaded messages when the rows don't fill the list. */
    fill: () => rows.current?.goBack(),
    /** Shows older messages, one page at a time. */
    async showOlder(): Promise<void> {
      if (!rows.current?.goBack()) await (isMissing ? open() : loadPage());
    },
    /**
     * Loads a message into the list, however old. Stops when it is no longer wanted or the user leaves the conversation.
     * Rejects if a request fails.
     */
    async fetch(messageId: number, isWanted: () => boolean): Promise<void> {
      while (rows.current && isWanted() && messageId < (now().messages[0]?.id ?? 0)) {
        if ((await loadPage()) === 0) return;
      }
      if (isWanted()) rows.current?.goBack(messageId);
    },
  };
}
