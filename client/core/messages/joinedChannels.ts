import { ignoreFailure, oneAtATime, withTimeout } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';

/** Messages load after the server has confirmed the join, or after this timeout. */
export const JOIN_TIMEOUT_MS = 5_000;

/** The channels whose messages the server sends to this connection. A new connection starts without any. */
export function createJoinedChannels(
  isLoaded: (channelId: string) => boolean,
  isOpen: (channelId: string) => boolean,
  onJoined: (channelId: string) => Promise<void>,
) {
  const requested = new Set<string>();
  /** Channels that the server has confirmed on the current connection. */
  const joined = new Set<string>();

  /** Returns true if the channel wasn't joined on this connection before. */
  async function requestJoin(channelId: string): Promise<boolean> {
    try {
      await withTimeout(JOIN_TIMEOUT_MS, getHub().invoke('JoinChannel', channelId));
    } catch (failure) {
      // The user may have lost permission to read the channel. When they can join it again, the messages from in
      // between have to be loaded.
      joined.delete(channelId);
      throw failure;
    }
    const isNew = !joined.has(channelId);
    joined.add(channelId);
    return isNew;
  }

  /** Resolves when the server has answered. Missed messages continue to load. */
  async function joinAndLoad(channelId: string): Promise<void> {
    if (await requestJoin(channelId))
      void ignoreFailure(onJoined(channelId), 'the messages are loaded again on reconnect');
  }
  const rejoin = (channelId: string) =>
    ignoreFailure(joinAndLoad(channelId), 'the channel may have been deleted');

  /** Joins one channel after the other: there may be hundreds, and the user's own requests must not wait for them. */
  const rejoinOthers = oneAtATime(async () => {
    // Channels with loaded messages have already been joined, except those whose messages were loaded in the meantime.
    for (const id of [...requested]) if (!isLoaded(id) || !joined.has(id)) await rejoin(id);
  });

  /**
   * When a permission is lost, the server removes the channel from the connection without an event, and doesn't add it
   * again later. The lists of channels don't show that either: a permission can be lost and restored while they load.
   */
  function handlePermissionChange(): void {
    // Try loaded channels immediately. If the server refuses, the channel no longer counts as joined. So when the user can
    // join it again, the messages from in between are loaded.
    for (const id of requested) if (isLoaded(id)) void rejoin(id);
    void rejoinOthers('');
  }

  return {
    start: () =>
      subscribeHubEvents({ RolesChanged: handlePermissionChange, ServersChanged: handlePermissionChange }),

    /** True if the channel is joined. Before that, the server only announces its new messages, without their text. */
    has: (channelId: string) => joined.has(channelId),

    async join(channelId: string): Promise<void> {
      requested.add(channelId);
      if (await requestJoin(channelId)) await onJoined(channelId);
    },

    /** Call this on a new connection. Resolves when the open channel, and all channels with loaded messages, are joined. */
    async rejoinAll(): Promise<void> {
      joined.clear();
      const loaded = [...requested].filter(id => isLoaded(id) || isOpen(id));
      await Promise.all(
        loaded.map(id => ignoreFailure(requestJoin(id), 'the channel may have been deleted')),
      );
      void rejoinOthers('');
    },
  };
}
