import { type RefObject, useEffectEvent, useLayoutEffect } from 'react';
import { keepScroll, type ScrollKeeper } from './keepScroll.ts';
import { type Opening, useFirstUnread, useUnreadLine } from './useUnreadLine.ts';

/** Distance of the first unread message from the top of the list. */
const FIRST_UNREAD_TOP = 12;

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
  const { newestId } = opening;
  const isAtEnd = () => keeper.current?.isAtEnd() === true;
  const { found, isSure } = useFirstUnread(opening, () => (isAtEnd() ? newestId : null));
  const isOpened = found !== undefined;
  const firstUnreadId = found ?? null;
  const lineId = useUnreadLine(firstUnreadId, opening, isAtEnd);

  useLayoutEffect(() => {
    if (!list.current || !content.current) return;
    keeper.current = keepScroll(list.current, content.current, {
      onFollow: follows => notifyFollow(follows),
      onNearTop: () => notifyNearTop(),
      onShort: () => notifyShort(),
    });
    return keeper.current.stop;
  }, [keeper, list, content]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when a message has arrived
  useLayoutEffect(() => keeper.current?.handleNewest(), [newestId, keeper]);

  useLayoutEffect(() => {
    const row = firstUnreadId !== null && keeper.current?.findFrom(firstUnreadId);
    // Don't scroll if the user has already scrolled somewhere else.
    if (row && keeper.current?.isAtEnd()) keeper.current.goTo(row, FIRST_UNREAD_TOP);
  }, [firstUnreadId, keeper]);

  useLayoutEffect(() => notifyOpened(isOpened && isSure), [isOpened, isSure]);

  return lineId;
}
