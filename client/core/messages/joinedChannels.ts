import { ignoreFailure, oneAtATime } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { hearHub } from '../hub/hearHub.ts';

/** The channels whose messages the server sends to this connection. A new connection starts without any. */
export function joinedChannels(onFirstHeard: (channelId: string) => Promise<void>) {
  const wanted = new Set<string>();
  /** Those that the server has confirmed on the present connection. */
  const heard = new Set<string>();

  /** Gives true when the server had not heard of it on this connection. */
  async function ask(channelId: string): Promise<boolean> {
    try {
      await getHub().invoke('JoinChannel', channelId);
    } catch (failure) {
      // The user may no longer read it. What is said until they may again is to be loaded then.
      heard.delete(channelId);
      throw failure;
    }
    const isFirst = !heard.has(channelId);
    heard.add(channelId);
    return isFirst;
  }

  async function join(channelId: string): Promise<void> {
    if (await ask(channelId)) await onFirstHeard(channelId);
  }

  /** When rights change, the server takes channels from connections without a word, and gives none back by itself. */
  const check = oneAtATime(async () => {
    for (const id of [...wanted]) {
      const isFirst = await ask(id).catch(() => false);
      if (isFirst) void ignoreFailure(onFirstHeard(id), 'the next connection loads it again');
    }
  });

  return {
    start: () => hearHub({ RolesChanged: () => check(''), ServersChanged: () => check('') }),

    /** Until this is true, the server tells of a channel's messages only that there were any. */
    has: (channelId: string) => heard.has(channelId),

    join(channelId: string): Promise<void> {
      wanted.add(channelId);
      return join(channelId);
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
