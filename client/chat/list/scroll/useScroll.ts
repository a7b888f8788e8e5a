import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { subscribeSlept } from '#core/hub/missed.ts';
import { isUserHere } from '#core/notifications/focus.ts';
import { keepScroll, type ScrollKeeper } from './keepScroll.ts';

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

type Opening = {
  /** The last message that has a row, or 0. */
  readonly newestId: number;
  readonly connected: boolean;
  /** The newest messages have rows. */
  readonly hasNewest: boolean;
  /** The same, before it is known which of them are unread. */
  readonly isCaughtUp: boolean;
  readonly isEditing: boolean;
  /** Something in the conversation stays unread, and a line tells where that begins. */
  readonly isMissed: boolean;
  /** The first unread message among those loaded. */
  findMark(): number | null;
};

/**
 * The first unread message of the channel when it was opened, or null; undefined until that is known. It stays the same while
 * the channel is open, unless more was missed in a sleep: until that is there, nothing is read.
 */
function useUnreadMark(opening: Opening, stayed: () => number | null) {
  const { newestId, hasNewest, isCaughtUp, isEditing, findMark } = opening;
  const [mark, setMark] = useState<number | null | undefined>();
  const [sleptAt, setSleptAt] = useState<number | null>(null);
  // A second sleep may begin before what was missed in the first is there.
  const onSlept = useEffectEvent(() => setSleptAt(sleptAt ?? stayed()));
  // At once: what was missed may be there in a moment, and would be read.
  useEffect(() => subscribeSlept(() => flushSync(() => onSlept())), []);
  const hasMissed = sleptAt !== null && newestId > sleptAt;
  // What was missed may have been read on another device.
  if (sleptAt !== null && (hasMissed ? hasNewest : isCaughtUp)) {
    setSleptAt(null);
    const missed = hasMissed && !isEditing ? findMark() : null;
    if (missed !== null) setMark(missed);
  }
  // The server may have counted messages that are still on their way.
  if (mark === undefined && hasNewest) {
    const found = findMark();
    setMark(found);
    return { found, isSure: true };
  }
  return { found: mark, isSure: sleptAt === null };
}

/**
 * The message that has the line above it: the first unread one, and later the first that came to the open channel while nobody
 * read it, as when its window lies beside a game. The list does not go there, since one may read from afar as well. What has
 * then been read in another window needs no line. Who has scrolled up may be reading what was missed before, and keeps that.
 */
function useLine(mark: number | null, opening: Opening, isAtEnd: () => boolean) {
  const { isMissed, hasNewest, findMark } = opening;
  const [line, setLine] = useState(mark);
  const [lastMark, setLastMark] = useState(mark);
  const [wasMissed, setWasMissed] = useState(true);
  if (mark !== lastMark) {
    setLastMark(mark);
    setLine(mark);
  }
  if (isMissed !== wasMissed && (hasNewest || !isMissed)) {
    setWasMissed(isMissed);
    if (isAtEnd() && (isMissed || !isUserHere())) setLine(findMark());
  }
  return line;
}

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
