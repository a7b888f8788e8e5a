/**
 * Finds the first unread message of a newly opened channel, where the NEW line belongs. Returns null if everything
 * is read, or if all loaded messages are unread. `counts` tells which messages can be unread. The user's own,
 * written on another device, can't.
 */
export function unreadMark<Said extends { readonly id: number }>(
  messages: readonly Said[],
  unread: number,
  counts: (message: Said) => boolean,
): number | null {
  const first = unread > 0 && messages.filter(counts).at(-unread);
  return first && first !== messages[0] ? first.id : null;
}
