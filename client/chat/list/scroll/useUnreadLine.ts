import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { subscribeSlept } from '#core/hub/missed.ts';
import { isUserActive } from '#core/notifications/focus.ts';

export type Opening = {
  /** Id of the last message that has a row, or 0. */
  readonly newestId: number;
  readonly connected: boolean;
  /** True if the newest messages have rows, and it is known which of them are unread. */
  readonly isUnreadKnown: boolean;
  /** True if the newest messages have rows. */
  readonly isCaughtUp: boolean;
  readonly isEditing: boolean;
  /** True if messages have been unread for a while, so that the NEW line should show where they start. */
  readonly isMissed: boolean;
  /** Returns the id of the first unread message among those loaded, or null. */
  findFirstUnread(): number | null;
};

/**
 * Finds the first unread message when the conversation opens: null if there is none, undefined until it is known. It
 * doesn't change while the conversation is open, unless messages were missed while the device was asleep. Nothing counts as
 * read until those have loaded.
 */
export function useFirstUnread(opening: Opening, stayed: () => number | null) {
  const { newestId, isUnreadKnown, isCaughtUp, isEditing, findFirstUnread } = opening;
  const [firstUnreadId, setFirstUnreadId] = useState<number | null | undefined>();
  const [sleptAt, setSleptAt] = useState<number | null>(null);
  // Keep the first value, because the device may go to sleep again before the missed messages have loaded.
  const onSlept = useEffectEvent(() => setSleptAt(sleptAt ?? stayed()));
  // Render immediately. The missed messages may arrive any moment, and would count as read.
  useEffect(() => subscribeSlept(() => flushSync(() => onSlept())), []);
  const hasMissed = sleptAt !== null && newestId > sleptAt;
  // Waits until it is known which of the missed messages are unread: they may have been read on another device.
  if (sleptAt !== null && (hasMissed ? isUnreadKnown : isCaughtUp)) {
    setSleptAt(null);
    const missed = hasMissed && !isEditing ? findFirstUnread() : null;
    if (missed !== null) setFirstUnreadId(missed);
  }
  // Waits for the newest messages, because the server may already have counted them as unread.
  if (firstUnreadId === undefined && isUnreadKnown) {
    const found = findFirstUnread();
    setFirstUnreadId(found);
    return { found, isSure: true };
  }
  return { found: firstUnreadId, isSure: sleptAt === null };
}

/**
 * The message with the NEW line above it. At first, this is the first unread message. Later, it is the first message that
 * arrived while nobody was looking, for example because the user was playing a game beside the window. The list doesn't
 * scroll to the line, because the user may be reading from a distance. The line disappears when the messages are read in
 * another window. It stays for someone who has scrolled up, because they may be reading what they missed.
 */
export function useUnreadLine(firstUnreadId: number | null, opening: Opening, isAtEnd: () => boolean) {
  const { isMissed, isUnreadKnown, findFirstUnread } = opening;
  const [lineId, setLineId] = useState(firstUnreadId);
  const [lastFirstId, setLastFirstId] = useState(firstUnreadId);
  const [wasMissed, setWasMissed] = useState(true);
  if (firstUnreadId !== lastFirstId) {
    setLastFirstId(firstUnreadId);
    setLineId(firstUnreadId);
  }
  if (isMissed !== wasMissed && (isUnreadKnown || !isMissed)) {
    setWasMissed(isMissed);
    if (isAtEnd() && (isMissed || !isUserActive())) setLineId(findFirstUnread());
  }
  return lineId;
}
