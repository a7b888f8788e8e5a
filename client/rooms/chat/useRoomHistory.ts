import { useLayoutEffect, useRef, useState } from 'react';
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import { TOLD_HERE_ONLY } from '#core/asking/useAction.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import type { RunAction } from '../session/useRoomAction.ts';

type HistoryState = 'ready' | 'loading' | 'error';

/** So close to the end, the log follows what is said. */
const FOLLOWS_PX = 40;
/** This close to its beginning, scrolling up loads older messages. */
const NEAR_TOP_PX = 80;

const topOf = (row: Element, log: Element) =>
  row.getBoundingClientRect().top - log.getBoundingClientRect().top;

type RoomHistoryOptions = {
  readonly session: LoungeSession | null;
  readonly messages: readonly RoomChatMessage[];
  readonly isOpen: boolean;
  readonly run: RunAction;
};

/** The log of a room's chat: follows what is said, and stays where it is read while older messages come above. */
export function useRoomHistory({ session, messages, isOpen, run }: RoomHistoryOptions) {
  const log = useRef<HTMLDivElement>(null);
  const [state, setState] = useState<HistoryState>('ready');
  const isLoading = useRef(false);
  const isFollowing = useRef(true);
  /** The uppermost message in view, while older ones are on their way: it must not move when they come. */
  const anchor = useRef<{ readonly id: string; readonly top: number } | null>(null);
  const oldestId = useRef<number>(undefined);

  const shown: HistoryState | 'end' = session?.chatHistoryComplete ? 'end' : state;

  // biome-ignore lint/correctness/useExhaustiveDependencies: before each of these is drawn
  useLayoutEffect(() => {
    const element = log.current;
    const hasOlder = oldestId.current !== messages[0]?.id;
    oldestId.current = messages[0]?.id;
    if (!element) {
      // When it is opened again, it begins with the newest message.
      isFollowing.current = true;
      anchor.current = null;
      return;
    }
    const kept = hasOlder ? anchor.current : null;
    const row = kept && element.querySelector(`[data-room-message="${kept.id}"]`);
    if (kept && row) element.scrollTop += topOf(row, element) - kept.top;
    else if (isFollowing.current) element.scrollTop = element.scrollHeight;
  }, [messages, isOpen]);

  function holdPlace(element: HTMLElement) {
    const rows = [...element.querySelectorAll<HTMLElement>('[data-room-message]')];
    const { top } = element.getBoundingClientRect();
    const first = rows.find(row => row.getBoundingClientRect().bottom > top);
    anchor.current = first ? { id: first.dataset.roomMessage ?? '', top: topOf(first, element) } : null;
  }

  async function loadOlder() {
    const element = log.current;
    if (!element || !session || isLoading.current || shown === 'end' || messages.length === 0) return;
    holdPlace(element);
    isFollowing.current = false;
    isLoading.current = true;
    setState('loading');
    const loading = () => session.loadOlderChat();
    const press = { deed: TOLD_HERE_ONLY, otherwise: 'Could not load room history.', changed: 'history' };
    setState((await run(press, loading)) ? 'ready' : 'error');
    isLoading.current = false;
    anchor.current = null;
  }

  const loadNearTop = () => {
    if (shown === 'ready' && (log.current?.scrollTop ?? 0) < NEAR_TOP_PX) void loadOlder();
  };
  return {
    log,
    state: shown,
    loadOlder,
    showNewest() {
      isFollowing.current = true;
      if (log.current) log.current.scrollTop = log.current.scrollHeight;
    },
    handlers: {
      onScroll() {
        const element = log.current;
        if (!element) return;
        const { scrollHeight, scrollTop, clientHeight } = element;
        isFollowing.current = scrollHeight - scrollTop - clientHeight < FOLLOWS_PX;
        if (isLoading.current) holdPlace(element);
      },
      onWheel({ deltaY }: { readonly deltaY: number }) {
        if (deltaY < 0) loadNearTop();
      },
      onTouchMove: loadNearTop,
    },
  };
}
