import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { subscribeSlept } from '#core/hub/missed.ts';
import { isUserHere } from '#core/notifications/focus.ts';

export type Opening = {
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
export function useUnreadMark(opening: Opening, stayed: () => number | null) {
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
export function useLine(mark: number | null, opening: Opening, isAtEnd: () => boolean) {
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
