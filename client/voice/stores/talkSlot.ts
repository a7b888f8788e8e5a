import { ignoreFailure, withTimeout } from '#core/async.ts';
import { createBackoff } from '#core/backoff.ts';
import { getHub, startHub, subscribeWake, waitForConnection } from '#core/hub/chatHub.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { checkConnectionIfSlow } from '#core/hub/supervision.ts';
import { lazyCode } from '#core/lazy/lazyCode.ts';
import { Failure, isRefused } from '#core/requests/failure.ts';
import type { TalkRules, TalkStore } from '../talk/rules.ts';
import type { Talk } from '../talk/talk.ts';

/**
 * Ways to join the talk on the server: as a new participant, or in place of an earlier connection. Both return false if
 * the talk no longer exists.
 */
type JoinMethods = {
  readonly join: () => Promise<boolean>;
  readonly resume: (previousConnectionId: string) => Promise<boolean>;
};

const connectionId = () => getHub().connectionId ?? '';

const LEAVE_TIMEOUT_MS = 3_000;

/** Delay before the second attempt to join. */
const FIRST_RETRY_MS = 2_000;

/**
 * Loaded in advance: if the server has been updated since, this page may no longer be able to load it when a call comes in.
 */
const loadTalk = lazyCode(() => import('../talk/talk.ts'), 'soon');

/** Progress of joining. */
type Stage =
  /** The microphone is opening. The server hasn't been asked yet. */
  | 'opening'
  | 'joining'
  /** The server may have let the user in, but its response was lost or is still on its way. */
  | 'maybe joined'
  | 'joined'
  /** Joining again on a new connection. The server keeps the old connection in the talk for a while. */
  | 'rejoining';

type Membership = {
  /** Id of the hub connection that the server knows, or may know, in this talk. */
  hubId: string | null;
  stage: Stage;
};

const hasJoined = (membership: Membership | undefined) =>
  membership?.stage === 'joined' || membership?.stage === 'rejoining';

export type TalkSlot = ReturnType<typeof createTalkSlot>;

/** The one talk of its kind that this page can be in. It ends when the user leaves the workspace. */
export function createTalkSlot(store: TalkStore, rules: TalkRules, { join, resume }: JoinMethods) {
  let isEnabled = false;
  let current: { talk: Talk | null; readonly membership: Membership } | null = null;
  /** Id of the hub connection that the server may still list in the last talk. */
  let leftHubId: string | null = null;
  /** Messages about leaving a talk that were lost with a connection. */
  let unsent: (() => Promise<unknown>)[] = [];
  let ended = 0;

  function end() {
    ended += 1;
    current?.talk?.close();
    leftHubId = current?.membership.hubId ?? null;
    current = null;
  }

  function retryUnsent() {
    const missed = unsent;
    unsent = [];
    for (const send of missed) void sendUntilReceived(send(), send);
  }

  /** Repeats a message until the server receives it. Otherwise others would wait for someone who left long ago. */
  async function sendUntilReceived(sending: Promise<unknown>, again: () => Promise<unknown>): Promise<void> {
    try {
      await sending.catch(failure => {
        if (isRefused(failure)) throw failure;
        return retryUntilAnswered(again);
      });
    } catch (failure) {
      if (!isRefused(failure)) unsent.push(again);
    }
  }

  /**
   * Continues on the new connection, or joins again if that isn't possible. Rejects if the server refuses both, or if the
   * connection drops again.
   */
  async function rejoin(talk: Talk, { hubId, stage }: Membership): Promise<boolean> {
    try {
      const hasRejoined = await checkConnectionIfSlow(resume(hubId ?? ''));
      // If someone who had joined can't resume, they are now on another device, or the talk has ended.
      if (hasRejoined || stage === 'rejoining' || talk.isOver) return hasRejoined;
    } catch (failure) {
      if (!isRefused(failure)) throw failure;
    }
    talk.peers.removeAll();
    return checkConnectionIfSlow(join());
  }

  async function tryJoin(talk: Talk, membership: Membership): Promise<boolean> {
    // On the same connection, there is nothing to resume: the server itself failed to let the user in.
    if (membership.stage !== 'joining' && membership.hubId !== connectionId()) {
      talk.pause();
      talk.mesh.refreshRoles();
      return rejoin(talk, membership);
    }
    membership.hubId = connectionId();
    try {
      return await checkConnectionIfSlow(join());
    } catch (failure) {
      membership.stage = 'maybe joined';
      throw failure;
    }
  }

  /**
   * Joins the talk on this page's connection, and on the next one if that drops. Returns false if the talk has ended or
   * continues without the user. Rejects only if the server refuses to let them in. Other failures are retried, because
   * others may already see the user in the talk.
   */
  async function joinWithRetries(talk: Talk, membership: Membership): Promise<boolean> {
    membership.stage = membership.stage === 'joined' ? 'rejoining' : 'joining';
    const tries = createBackoff(FIRST_RETRY_MS);
    try {
      while (!talk.isOver) {
        try {
          await startHub();
          if (talk.isOver) break;
          const hubId = connectionId();
          if (!(await tryJoin(talk, membership))) return false;
          const isIn = hubId === connectionId();
          Object.assign(membership, { hubId, stage: isIn ? 'joined' : 'rejoining' });
          if (isIn) break;
        } catch (failure) {
          if (talk.isOver) break;
          if (isRefused(failure)) throw failure;
          // The server itself may be failing, so wait. With a new connection, it's worth trying again right away.
          await Promise.race([tries.pause(), waitForConnection()]);
        }
      }
    } finally {
      tries.stop();
    }
    if (talk.isOver) return false;
    talk.announce();
    talk.resume();
    return true;
  }

  /** Returns a function to call after waiting for something. It returns true if the same talk is still running. */
  function rememberTalk(): () => boolean {
    const before = ended;
    return () => before === ended;
  }

  return {
    rules,
    end,
    rememberTalk,
    /**
     * Allows talks to start. Returns a function that leaves the talk and prevents new ones: outside the workspace there is
     * no mute button, and nothing shows that the user can be heard. `sendLeaveNow` is called when the page closes, which
     * leaves no time for anything else. Without it, others would wait for the user to come back.
     */
    enable(leave: () => void, sendLeaveNow: () => void): () => void {
      isEnabled = true;
      // The talk can continue if the browser keeps the page for its back button.
      const handlePageHide = ({ persisted }: PageTransitionEvent) => persisted || sendLeaveNow();
      window.addEventListener('pagehide', handlePageHide);
      const stopWaking = subscribeWake(() => current?.talk?.wake());
      return () => {
        stopWaking();
        window.removeEventListener('pagehide', handlePageHide);
        isEnabled = false;
        leave();
      };
    },
    get isEnabled() {
      return isEnabled;
    },
    /** True if the server may still list the user in the last talk. */
    get mayStillBeListed() {
      return leftHubId !== null;
    },
    /** False while there is a talk, even one that is still waiting for the microphone. */
    get isFree() {
      return isEnabled && current === null;
    },
    get talk() {
      return current?.talk ?? null;
    },
    /**
     * True until the server has let the user into a new talk. Events arrive in order, so any until then
     * are about the previous talk.
     */
    get isJoining() {
      return current?.membership.stage === 'opening' || current?.membership.stage === 'joining';
    },
    /**
     * Call this when the server sends the list of participants, which it only does after letting the user in. Its response
     * to the join request may arrive later, together with other events.
     */
    handleLetIn() {
      if (current?.membership.stage === 'joining') current.membership.stage = 'maybe joined';
    },

    /**
     * Starts a new talk, which can't be heard yet. Returns null if it was ended while starting. Rejects with an
     * error message for the user.
     */
    async start(): Promise<Talk | null> {
      end();
      const membership: Membership = { hubId: null, stage: 'opening' };
      const mine = { talk: null as Talk | null, membership };
      current = mine;
      const isOn = rememberTalk();
      try {
        const createTalk = await loadTalk().catch(cause => {
          throw new Error('Could not load voice chat. Check your connection and try again.', { cause });
        });
        if (!isOn()) return null;
        mine.talk = createTalk(store, rules, connectionId);
        await mine.talk.prepare();
      } catch (error) {
        if (!isOn()) return null;
        end();
        throw error;
      }
      if (!isOn()) return null;
      membership.hubId = getHub().connectionId;
      return mine.talk;
    },

    /**
     * Joins the talk, so that others see and hear the user. Returns false if the talk is over. Rejects if
     * the user isn't allowed in.
     */
    async enter(): Promise<boolean> {
      const mine = current;
      await mine?.talk?.open();
      return mine?.talk ? joinWithRetries(mine.talk, mine.membership) : false;
    },

    /**
     * Notifies the server that the user has left, and waits a few seconds at most. If the message fails, `later` is called
     * until it succeeds, with the id of the connection that was in the talk. If `message` is null, `later` is called right
     * away. `hasReturned` returns true if the user has joined that talk again since.
     */
    notifyLeft(
      message: Promise<unknown> | null,
      later: (connectionId: string) => Promise<unknown>,
      hasReturned: () => boolean,
    ) {
      const hubId = leftHubId ?? connectionId();
      const sendLater = async () => {
        const membership = hasReturned() ? current?.membership : undefined;
        // When the server let the user in again, it dropped the old connection.
        if (hasJoined(membership)) return;
        // On the same connection, the message about leaving would end the new talk. It still has to be
        // sent if the new join fails.
        if (membership?.hubId === hubId) throw new Failure('unsent', '');
        await later(hubId);
      };
      const sending = sendUntilReceived(message ?? sendLater(), sendLater);
      return ignoreFailure(
        withTimeout(LEAVE_TIMEOUT_MS, sending),
        'it is sent again until the server receives it',
      );
    },

    /** Call this when the hub has reconnected. Returns false or rejects if the user is no longer in their talk. */
    async reconnect(): Promise<boolean> {
      retryUnsent();
      const { talk, membership } = current ?? {};
      // A join in progress continues by itself.
      if (!talk || membership?.stage !== 'joined') return true;
      if (membership.hubId !== connectionId()) return joinWithRetries(talk, membership);
      talk.mesh.wake();
      return true;
    },
  };
}
