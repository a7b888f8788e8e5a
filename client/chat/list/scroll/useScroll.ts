import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { keepScroll, type ScrollKeeper } from './keepScroll.ts';
import { type Opening, useFirstUnread, useUnreadLine } from './useUnreadLine.ts';

const MAX_HIDDEN_MS = 150;

/**
 * Hides a newly opened list until it has scrolled to its starting point and the images in view have a size. Otherwise the
 * messages would move while the user starts to read. Returns a function that shows the list.
 */
function revealWhenStable(list: HTMLElement, isOpened: boolean): () => void {
  const showAt = performance.now() + MAX_HIDDEN_MS;
  let frame = 0;
  const check = () => {
    const view = list.getBoundingClientRect();
    const isAwaited = (picture: Element) => {
      const { top, bottom } = picture.getBoundingClientRect();
      return bottom > view.top && top < view.bottom;
    };
    const waits =
      performance.now() < showAt &&
      (!isOpened || [...list.querySelectorAll('[data-unsized]')].some(isAwaited));
    list.style.visibility = waits ? 'hidden' : '';
    if (waits) frame = requestAnimationFrame(check);
  };
  check();
  return () => {
    cancelAnimationFrame(frame);
    // Show the list here, too, because a hidden window gets no animation frames, and the list could stay hidden.
    list.style.visibility = '';
  };
}

/** Distance of the first unread message from the top of the list. */
const FIRST_UNREAD_TOP = 12;

/** Messages that have been on screen for this long have probably been read. */
export const READ_AFTER_MS = 2_000;

type Parts = {
  /** Set while the list is mounted. */
  readonly keeper: RefObject<ScrollKeeper | null>;
  readonly list: RefObject<HTMLElement | null>;
  /** The only child of the list. */
  readonly content: RefObject<HTMLElement | null>;
  /** Called with true when the list has scrolled to its starting point. */
  onOpened(isOpened: boolean): void;
  onFollow(follows: boolean): void;
  onNearTop(): void;
  /** Called when the rows don't fill the list. */
  onShort(): void;
};

/**
 * Opens a list at the first unread message or at its end, and keeps it in place afterwards. Returns the id of the message
 * with the NEW line above it.
 */
export function useScroll(
  { keeper, list, content, onOpened, onFollow, onNearTop, onShort }: Parts,
  opening: Opening,
): number | null {
  const notifyOpened = useEffectEvent(onOpened);
  const notifyFollow = useEffectEvent(onFollow);
  const notifyNearTop = useEffectEvent(onNearTop);
  const notifyShort = useEffectEvent(onShort);
  const { found, isSure } = useFirstUnread(opening, () =>
    keeper.current?.isAtEnd() ? opening.newestId : null,
  );
  const isOpened = found !== undefined;
  const firstUnreadId = found ?? null;
  const lineId = useUnreadLine(firstUnreadId, opening, () => keeper.current?.isAtEnd() === true);
  const { newestId, connected } = opening;
  const isEmpty = newestId === 0;
  /**
   * The last message that the user has probably read while offline. The first unread message may only become known much
   * later, and the list must not scroll back past this one then. Not set while online, because the first unread message is
   * known soon, and messages may still be missing above the newest.
   */
  const readTo = useRef(0);
  useEffect(() => {
    if (connected) return;
    const timer = setTimeout(() => {
      readTo.current = newestId;
    }, READ_AFTER_MS);
    return () => clearTimeout(timer);
  }, [newestId, connected]);

  useLayoutEffect(() => {
    if (!list.current || !content.current) return;
    keeper.current = keepScroll(list.current, content.current, {
      onFollow: follows => notifyFollow(follows),
      onNearTop: () => notifyNearTop(),
      onShort: () => notifyShort(),
    });
    return keeper.current.stop;
  }, [keeper, list, content]);

  useLayoutEffect(() => {
    const row =
      firstUnreadId !== null && keeper.current?.findFrom(Math.max(firstUnreadId, readTo.current + 1));
    // Don't scroll if the user has already scrolled somewhere else.
    if (row && keeper.current?.isAtEnd()) keeper.current.goTo(row, FIRST_UNREAD_TOP);
    else keeper.current?.restore();
    if (!isEmpty && readTo.current === 0 && list.current) return revealWhenStable(list.current, isOpened);
  }, [firstUnreadId, isOpened, isEmpty, keeper, list]);

  useLayoutEffect(() => notifyOpened(isOpened && isSure), [isOpened, isSure]);

  return lineId;
}
