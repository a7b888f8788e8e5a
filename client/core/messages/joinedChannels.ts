import { ignoreFailure, oneAtATime, withTimeout } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { isRefused } from '../requests/failure.ts';

/** Messages load only after the server has answered, or after this long. */
export const JOINED_WITHIN_MS = 5_000;

/** The channels whose messages the server sends to this connection. A new connection starts without any. */
export function createJoinedChannels(
  isLoaded: (channelId: string) => boolean,
  isOpen: (channelId: string) => boolean,
  onFirstHeard: (channelId: string) => Promise<void>,
) {
  const wanted = new Set<string>();
  /** Those that the server has confirmed on the present connection. */
  const heard = new Set<string>();
  /** Those at which it has failed. */
  const failed = new Set<string>();

  /** Gives true when the server had not heard of it on this connection. */
  async function ask(channelId: string): Promise<boolean> {
    try {
      await withTimeout(JOINED_WITHIN_MS, getHub().invoke('JoinChannel', channelId));
    } catch (failure) {
      // The user may no longer read it. What is said until they may again is to be loaded then.
      heard.delete(channelId);
      if (isRefused(failure)) failed.delete(channelId);
      else if (!failed.has(channelId)) {
        failed.add(channelId);
        insist(channelId);
      }
      throw failure;
    }
    failed.delete(channelId);
    const isFirst = !heard.has(channelId);
    heard.add(channelId);
    return isFirst;
  }

  /** Finishes with the server's answer: what was missed goes on loading. */
  async function askAndLoad(channelId: string): Promise<void> {
    if (await ask(channelId))
      void ignoreFailure(onFirstHeard(channelId), 'the next connection loads it again');
  }
  const askAgain = (channelId: string) => ignoreFailure(askAndLoad(channelId), 'it may be gone');

  const untilJoined = oneAtATime(async channelId => {
    const isWanted = () => failed.has(channelId) && wanted.has(channelId) && isOpen(channelId);
    if (!isWanted()) return;
    const joining = retryUntilAnswered(() => askAndLoad(channelId), { isWanted });
    await ignoreFailure(joining, 'the next look at it, or the next connection, joins it again');
  });
  /** Only for the channel that is open: there may be hundreds. */
  const insist = (channelId: string) => void untilJoined(channelId);

  /** One after the other: there may be hundreds, and the user's own calls must not wait for them. */
  const askOthersAgain = oneAtATime(async () => {
    // One that has been loaded meanwhile is not heard by that alone.
    for (const id of [...wanted]) if (!isLoaded(id) || !heard.has(id)) await askAgain(id);
  });

  /**
   * The server takes channels from connections without a word, and gives none back by itself. Lists of channels do not tell
   * of it either: a right can go and come back while they load.
   */
  function rightsChanged(): void {
    // Where messages are loaded, what is said without the right is missed unless the server is asked before it is back.
    for (const id of wanted) if (isLoaded(id)) void askAgain(id);
    void askOthersAgain('');
  }

  return {
    start: () => subscribeHubEvents({ RolesChanged: rightsChanged, ServersChanged: rightsChanged }),

    /** Until this is true, the server tells of a channel's messages only that there were any. */
    has: (channelId: string) => heard.has(channelId),

    async join(channelId: string): Promise<void> {
      wanted.add(channelId);
      if (await ask(channelId)) await onFirstHeard(channelId);
    },

    async leave(channelId: string): Promise<void> {
      for (const known of [wanted, heard, failed]) known.delete(channelId);
      await getHub().invoke('LeaveChannel', channelId);
    },

    /** The channel has been opened. */
    insist,

    /** On a new connection. Ends when the channels are joined whose messages are loaded. */
    async joinAgain(): Promise<void> {
      heard.clear();
      failed.clear();
      const loaded = [...wanted].filter(id => isLoaded(id) || isOpen(id));
      await Promise.all(loaded.map(id => ignoreFailure(ask(id), 'the channel may be gone')));
      void askOthersAgain('');
    },
  };
}
