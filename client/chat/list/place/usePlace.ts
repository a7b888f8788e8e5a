import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { keepPlace, type PlaceKeeper } from './keepPlace.ts';
import { revealWhenSized } from './revealWhenSized.ts';
import { unreadMark } from './unreadMark.ts';

/** The first unread message stands this far below the top. */
const MARK_TOP = 12;

type Numbered = { readonly id: number };

interface Opening {
  /** What was unread when the channel was opened. */
  readonly unread: number;
  readonly messages: readonly Numbered[];
  /** The newest page has been asked for, and answered or refused. */
  readonly isOpened: boolean;
}

/** The first unread message of the channel when it was opened, or null. It stays the same while the channel is open. */
function useUnreadMark({ unread, messages, isOpened }: Opening): number | null {
  const [mark, setMark] = useState<number | null | undefined>();
  // Before the newest page is there, a channel may hold just the few messages that have arrived live.
  if (mark === undefined && messages.length > 0 && (isOpened || messages.length > unread)) {
    const found = unreadMark(messages, unread);
    setMark(found);
    return found;
  }
  return mark ?? null;
}

type Parts = {
  /** Is set while the list is there. */
  readonly keeper: RefObject<PlaceKeeper | null>;
  readonly list: RefObject<HTMLElement | null>;
  /** The only child of the list. */
  readonly content: RefObject<HTMLElement | null>;
  onFollow(follows: boolean): void;
  onNearTop(): void;
};

/**
 * Opens a list at the first unread message or at its end, and keeps its place from then on. Gives the first unread
 * message.
 */
export function usePlace(
  { keeper, list, content, onFollow, onNearTop }: Parts,
  opening: Opening,
): number | null {
  const tellFollow = useEffectEvent(onFollow);
  const tellNearTop = useEffectEvent(onNearTop);
  const mark = useUnreadMark(opening);
  const isEmpty = opening.messages.length === 0;

  useLayoutEffect(() => {
    if (!list.current || !content.current) return;
    keeper.current = keepPlace(list.current, content.current, {
      onFollow: follows => tellFollow(follows),
      onNearTop: () => tellNearTop(),
    });
    return keeper.current.stop;
  }, [keeper, list, content]);

  useLayoutEffect(() => {
    const row = mark !== null && keeper.current?.find(mark);
    if (row) keeper.current?.goTo(row, MARK_TOP);
    else keeper.current?.restore();
    if (!isEmpty && list.current) return revealWhenSized(list.current);
  }, [mark, isEmpty, keeper, list]);

  return mark;
}
