import { useLayoutEffect, useRef, useState } from 'react';
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import type { useAction } from '#core/actions/useAction.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

type HistoryState = 'ready' | 'loading' | 'error';

/** If the log is scrolled this close to the end, it follows new messages. */
const FOLLOWS_PX = 40;
/** If the log is scrolled this close to the start, scrolling up loads older messages. */
const NEAR_TOP_PX = 80;

const getTop = (row: Element, log: Element) =>
  row.getBoundingClientRect().top - log.getBoundingClientRect().top;

type RoomHistoryOptions = {
  readonly session: LoungeSession | null;
  readonly messages: readonly RoomChatMessage[];
  readonly isOpen: boolean;
  readonly run: ReturnType<typeof useAction>['run'];
};

/**
 * Controls the scroll position of a room's chat log. It follows new messages, and stays in place
 * while older ones load above.
 */
export function useRoomHistory({ session, messages, isOpen, run }: RoomHistoryOptions) {
  const log = useRef<HTMLDivElement>(null);
  const [state, setState] = useState<HistoryState>('ready');
  const isLoading = useRef(false);
  const isFollowing = useRef(true);
  /** The topmost visible message. It must not move when older messages load above it. */
  const anchor = useRef<{ readonly id: string; readonly top: number } | null>(null);
  const oldestId = useRef<number>(undefined);

  const shown: HistoryState | 'end' = session?.chatHistoryComplete ? 'end' : state;

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever one of these changes
  useLayoutEffect(() => {
    const element = log.current;
    const hasOlder = oldestId.current !== messages[0]?.id;
    oldestId.current = messages[0]?.id;
    if (!element) {
      // Starts at the newest message when the log is opened again.
      isFollowing.current = true;
      anchor.current = null;
      return;
    }
    const kept = hasOlder ? anchor.current : null;
    const row = kept && element.querySelector(`[data-room-message="${kept.id}"]`);
    if (kept && row) element.scrollTop += getTop(row, element) - kept.top;
    else if (isFollowing.current) element.scrollTop = element.scrollHeight;
  }, [messages, isOpen]);

  function saveAnchor(element: HTMLElement) {
    const rows = [...element.querySelectorAll<HTMLElement>('[data-room-message]')];
    const { top } = element.getBoundingClientRect();
    const first = rows.find(row => row.getBoundingClientRect().bottom > top);
    anchor.current = first ? { id: first.dataset.roomMessage ?? '', top: getTop(first, element) } : null;
  }

  async function loadOlder() {
    const element = log.current;
    if (!element || !session || isLoading.current || shown === 'end' || messages.length === 0) return;
    saveAnchor(element);
    isFollowing.current = false;
    isLoading.current = true;
    setState('loading');
    const isLoaded = await run({ errorText: 'Could not load room history.', changed: 'history' }, () =>
      session.loadOlderChat(),
    );
    setState(isLoaded ? 'ready' : 'error');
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
        if (isLoading.current) saveAnchor(element);
      },
      onWheel({ deltaY }: { readonly deltaY: number }) {
        if (deltaY < 0) loadNearTop();
      },
      onTouchMove: loadNearTop,
    },
  };
}
