type Counts = Readonly<Record<string, number>>;

const sum = (counts: readonly number[]) => counts.reduce((total, count) => total + count, 0);

const unmuted = (unread: Counts, mutedIds: readonly string[]) => {
  const muted = new Set(mutedIds);
  return Object.entries(unread).filter(([id, count]) => count > 0 && !muted.has(id));
};

/**
 * Returns the number of unread messages by server id. Muted channels, and channels whose server isn't known, don't count.
 */
export function countUnreadByServer(
  unread: Counts,
  channelServer: Readonly<Record<string, string>>,
  mutedChannels: readonly string[],
): Counts {
  const sums: Record<string, number> = {};
  for (const [channelId, count] of unmuted(unread, mutedChannels)) {
    const serverId = channelServer[channelId];
    if (serverId) sums[serverId] = (sums[serverId] ?? 0) + count;
  }
  return sums;
}

/** Returns the number of unread messages in all channels that aren't muted, plus the count of the home view. */
export const countUnreadTotal = (unread: Counts, mutedChannels: readonly string[], atHome: number): number =>
  sum(unmuted(unread, mutedChannels).map(([, count]) => count)) + atHome;
