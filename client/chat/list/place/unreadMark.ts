type Numbered = { readonly id: number };

/**
 * The first unread message of a channel that has just been opened, where the NEW line belongs. There is none when
 * everything is read, or when the messages loaded do not reach back to a read one.
 */
export const unreadMark = (messages: readonly Numbered[], unread: number): number | null =>
  unread > 0 && unread < messages.length ? (messages.at(-unread)?.id ?? null) : null;
