/**
 * How many messages are unread when a conversation is opened. More may come until its newest ones are loaded, and then all
 * count as read. `count` tells how many are unread now.
 */
export function unreadAtOpening(
  known: number,
  count: () => number,
  subscribe: (onChange: () => void) => () => void,
) {
  let most = known;
  return {
    count: () => most,
    /** Gives what the loading gives. */
    async until<Loaded>(loading: Promise<Loaded>): Promise<Loaded> {
      const stop = subscribe(() => {
        most = Math.max(most, count());
      });
      try {
        return await loading;
      } finally {
        stop();
      }
    },
  };
}
