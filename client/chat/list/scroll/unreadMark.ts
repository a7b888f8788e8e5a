/**
 * The first unread message of a channel that has just been opened, where the NEW line belongs. There is none when
 * everything is read, or when the messages loaded do not reach back to a read one. `counts` tells
 * which messages can be unread: not the reader's own, written on another device, for example.
 */
export function unreadMark<Said extends { readonly id: number }>(
  messages: readonly Said[],
  unread: number,
  counts: (message: Said) => boolean,
): number | null {
  const first = unread > 0 && messages.filter(counts).at(-unread);
  return first && first !== messages[0] ? first.id : null;
}
