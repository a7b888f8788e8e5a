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
import { whileMissing } from '#core/asking/kept.ts';
import { nextFrame, singleFlight } from '#core/async.ts';
import type { Message, ReadableConversation } from '#core/messages/conversation.ts';
import { followMessages } from './followMessages.ts';
import { newest, shownOf } from './shownPart.ts';

export type HistoryState = 'ready' | 'loading' | 'error';
export type History = ReturnType<typeof useHistory>;

type Reading = {
  isAtEnd(): boolean;
  /** The first unread message among those loaded. */
  markIn(loaded: readonly Message[]): number | null;
};

/** The messages of a conversation that has just been opened, and the way to the older ones. */
export function useHistory(conversation: ReadableConversation, { isAtEnd, markIn }: Reading) {
  const { subscribe, state: now } = conversation;
  const [opening] = useState(() => {
    const loaded = now().messages;
    return { loaded, part: newest(loaded, markIn(loaded)) };
  });
  const [messages, setMessages] = useState(() => shownOf(opening.loaded, opening.part));
  const isComplete = useSyncExternalStore(subscribe, () => now().isComplete);
  const connected = useSyncExternalStore(subscribe, () => now().connected);
  const isCounted = useSyncExternalStore(subscribe, () => now().isCounted);
  const isCurrent = useSyncExternalStore(subscribe, conversation.isCurrent);
  const hasNewest = useSyncExternalStore(subscribe, conversation.hasNewest);
  /** What opening the conversation has given, once that is known. */
  const [hasLoaded, setLoaded] = useState<boolean | null | undefined>(
    () => conversation.isCurrent() || undefined,
  );
  const isOpened = hasLoaded !== undefined;
  const isMissing = isOpened && !hasLoaded;
  const [state, setState] = useState<HistoryState>('ready');

  const open = useCallback(async () => {
    const isLoaded = await conversation.open();
    // The messages get their rows with the next frame, and only then is the conversation open.
    await nextFrame();
    setLoaded(before => before || isLoaded);
  }, [conversation]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what failed may succeed when the connection is back
  useEffect(() => void open(), [open, connected]);
  useEffect(() => {
    // Who looks for a message that was sent there loads them, too.
    if (isMissing && isCurrent) void open();
    return hasLoaded === false ? whileMissing(() => true, open) : undefined;
  }, [open, hasLoaded, isMissing, isCurrent]);
  // So may the next older page: scrolling asks for it again.
  useEffect(() => {
    if (connected) setState(last => (last === 'error' ? 'ready' : last));
  }, [connected]);

  const rows = useRef<ReturnType<typeof followMessages>>(null);
  const follow = useEffectEvent(() =>
    followMessages(conversation, opening, {
      isAtEnd,
      markIn,
      // At once, so that they are on screen with this frame and not the next.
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
    /** The newest messages have rows, or those that one may read. */
    isCaughtUp,
    isComplete: isComplete && messages[0]?.id === now().messages[0]?.id,
    isOpened,
    /** It is known, too, which of them are unread. */
    hasNewest: isCaughtUp && isCounted,
    /** Messages that arrive live may stand below a gap. */
    state: isMissing ? 'error' : state,
    open,
    /** Shows more of what is loaded, where the rows leave room. */
    fill: () => rows.current?.goBack(),
    /** Shows older messages, one page at a time. */
    async showOlder(): Promise<void> {
      if (!rows.current?.goBack()) await (isMissing ? open() : loadPage());
    },
    /**
     * Brings a message into the list, however old. Ends when it is no longer wanted, and when the conversation is left. A
     * failed request passes to the caller.
     */
    async fetch(messageId: number, isWanted: () => boolean): Promise<void> {
      while (rows.current && isWanted() && messageId < (now().messages[0]?.id ?? 0)) {
        if ((await loadPage()) === 0) return;
      }
      if (isWanted()) rows.current?.goBack(messageId);
    },
  };
}
