import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { keepScroll, type ScrollKeeper } from './keepScroll.ts';
import { type Opening, useLine, useUnreadMark } from './useUnreadLine.ts';

const PATIENCE_MS = 150;

/**
 * Hides a list that has just been opened until it is known where it opens, and the pictures in view have told their size:
 * otherwise what one has begun to read would be pushed away.
 */
function revealWhenSteady(list: HTMLElement, isOpened: boolean): () => void {
  const giveUpAt = performance.now() + PATIENCE_MS;
  let frame = 0;
  const look = () => {
    const view = list.getBoundingClientRect();
    const isAwaited = (picture: Element) => {
      const { top, bottom } = picture.getBoundingClientRect();
      return bottom > view.top && top < view.bottom;
    };
    const waits =
      performance.now() < giveUpAt &&
      (!isOpened || [...list.querySelectorAll('[data-unsized]')].some(isAwaited));
    list.style.visibility = waits ? 'hidden' : '';
    if (waits) frame = requestAnimationFrame(look);
  };
  look();
  return () => {
    cancelAnimationFrame(frame);
    // A hidden window draws none, and nobody may look again.
    list.style.visibility = '';
  };
}

/** The first unread message stands this far below the top. */
const MARK_TOP = 12;

/** What has been on screen for so long is being read, or answered. */
const READ_AFTER_MS = 2_000;

type Parts = {
  /** Is set while the list is there. */
  readonly keeper: RefObject<ScrollKeeper | null>;
  readonly list: RefObject<HTMLElement | null>;
  /** The only child of the list. */
  readonly content: RefObject<HTMLElement | null>;
  /** Whether the list has gone to where it opens. */
  onOpened(isOpened: boolean): void;
  onFollow(follows: boolean): void;
  onNearTop(): void;
  /** The rows leave nothing to scroll to. */
  onShort(): void;
};

/**
 * Opens a list at the first unread message or at its end, and keeps its place from then on. Gives the message that has the
 * line above it.
 */
export function useScroll(
  { keeper, list, content, onOpened, onFollow, onNearTop, onShort }: Parts,
  opening: Opening,
): number | null {
  const tellOpened = useEffectEvent(onOpened);
  const tellFollow = useEffectEvent(onFollow);
  const tellNearTop = useEffectEvent(onNearTop);
  const tellShort = useEffectEvent(onShort);
  const { found, isSure } = useUnreadMark(opening, () =>
    keeper.current?.isAtEnd() ? opening.newestId : null,
  );
  const isOpened = found !== undefined;
  const mark = found ?? null;
  const line = useLine(mark, opening, () => keeper.current?.isAtEnd() === true);
  const { newestId, connected } = opening;
  const isEmpty = newestId === 0;
  /**
   * Without a connection, it may take long until the first unread message is known. With one, it soon is, and what has come
   * live may stand below others that are missing.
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
      onFollow: follows => tellFollow(follows),
      onNearTop: () => tellNearTop(),
      onShort: () => tellShort(),
    });
    return keeper.current.stop;
  }, [keeper, list, content]);

  useLayoutEffect(() => {
    const row = mark !== null && keeper.current?.findFrom(Math.max(mark, readTo.current + 1));
    // Not if the reader has scrolled elsewhere meanwhile.
    if (row && keeper.current?.isAtEnd()) keeper.current.goTo(row, MARK_TOP);
    else keeper.current?.restore();
    if (!isEmpty && readTo.current === 0 && list.current) return revealWhenSteady(list.current, isOpened);
  }, [mark, isOpened, isEmpty, keeper, list]);

  useLayoutEffect(() => tellOpened(isOpened && isSure), [isOpened, isSure]);

  return line;
}
