import { ignoreFailure } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';

/** The channels whose messages the server sends to this connection. A new connection starts without any. */
export function joinedChannels(onFirstHeard: (channelId: string) => Promise<void>) {
  const wanted = new Set<string>();
  /** Those that the server has confirmed on the present connection. */
  const heard = new Set<string>();

  /** Gives true when the server had not heard of it on this connection. */
  async function ask(channelId: string): Promise<boolean> {
    await getHub().invoke('JoinChannel', channelId);
    const isFirst = !heard.has(channelId);
    heard.add(channelId);
    return isFirst;
  }

  return {
    /** Until this is true, the server tells of a channel's messages only that there were any. */
    has: (channelId: string) => heard.has(channelId),

    async join(channelId: string): Promise<void> {
      wanted.add(channelId);
      if (await ask(channelId)) await onFirstHeard(channelId);
    },

    async leave(channelId: string): Promise<void> {
      wanted.delete(channelId);
      heard.delete(channelId);
      await getHub().invoke('LeaveChannel', channelId);
    },

    /** On a new connection. */
    async joinAgain(): Promise<void> {
      heard.clear();
      const joins = [...wanted].map(id => ignoreFailure(ask(id), 'the channel may be gone'));
      await Promise.all(joins);
    },
  };
}
