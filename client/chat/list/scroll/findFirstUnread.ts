/**
 * Finds the first unread message of a newly opened channel, where the NEW line belongs. Returns null if everything is
 * read, or if all loaded messages are unread. `counts` returns false for messages that are never unread, such as the
 * user's own from another device.
 */
export function findFirstUnread<Said extends { readonly id: number }>(
  messages: readonly Said[],
  unread: number,
  counts: (message: Said) => boolean,
): number | null {
  const first = unread > 0 && messages.filter(counts).at(-unread);
  return first && first !== messages[0] ? first.id : null;
}
