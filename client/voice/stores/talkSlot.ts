import { getHub, startHub, subscribeWake } from '#core/hub/chatHub.ts';
import { lazyCode } from '#core/lazy/lazyCode.ts';
import type { TalkRules, TalkStore } from '../talk/rules.ts';
import type { Talk } from '../talk/talk.ts';

/** Ways to join the talk on the server. Both return false if the talk no longer exists. */
type JoinMethods = {
  readonly join: () => Promise<boolean>;
  /** Takes the place of an earlier connection, so that the links to the others continue. */
  readonly resume: (previousConnectionId: string) => Promise<boolean>;
};

const connectionId = () => getHub().connectionId ?? '';

/**
 * Loaded in advance: if the server has been updated since, this page may no longer be able to load it when a call comes in.
 */
const loadTalk = lazyCode(() => import('../talk/talk.ts'), 'soon');

export type TalkSlot = ReturnType<typeof createTalkSlot>;

/** The one talk of its kind that this page can be in. It ends when the user leaves the workspace. */
export function createTalkSlot(store: TalkStore, rules: TalkRules, { join, resume }: JoinMethods) {
  let isEnabled = false;
  /** `talk` is null while its code is loading. */
  let current: { talk: Talk | null } | null = null;
  /** Id of the hub connection with which the user is in the talk. Null until they have joined. */
  let joinedWith: string | null = null;

  function end() {
    current?.talk?.close();
    current = null;
    joinedWith = null;
  }

  return {
    rules,
    end,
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
    /** False while there is a talk, even one that is still waiting for the microphone. */
    get isFree() {
      return isEnabled && current === null;
    },
    get talk() {
      return current?.talk ?? null;
    },

    /**
     * Starts a new talk, which can't be heard yet. Returns null if it was ended while starting. Rejects with an
     * error message for the user.
     */
    async start(): Promise<Talk | null> {
      end();
      const mine: NonNullable<typeof current> = { talk: null };
      current = mine;
      try {
        const createTalk = await loadTalk().catch(cause => {
          throw new Error('Could not load voice chat. Check your connection and try again.', { cause });
        });
        if (current !== mine) return null;
        mine.talk = createTalk(store, rules, connectionId);
        await mine.talk.prepare();
      } catch (error) {
        if (current !== mine) return null;
        end();
        throw error;
      }
      return current === mine ? mine.talk : null;
    },

    /**
     * Joins the talk, so that others see and hear the user. Returns false if the talk is over. Rejects if the server can't
     * be reached, or doesn't let the user in.
     */
    async enter(talk: Talk): Promise<boolean> {
      await talk.open();
      await startHub();
      if (talk.isOver || !(await join()) || talk.isOver) return false;
      joinedWith = connectionId();
      talk.announce();
      return true;
    },

    /**
     * Call this when the hub has reconnected. Returns false if the user is no longer in their talk. If the connection drops
     * again, the next one continues.
     */
    async reconnect(): Promise<boolean> {
      const talk = current?.talk;
      // A join in progress fails by itself.
      if (!talk || joinedWith === null) return true;
      const previousId = joinedWith;
      joinedWith = connectionId();
      talk.mesh.refreshRoles();
      try {
        const isIn = await resume(previousId).catch(() => {
          // The others create new links to someone who joins again.
          talk.peers.removeAll();
          return join();
        });
        if (isIn && !talk.isOver) {
          talk.announce();
          talk.mesh.wake();
        }
        return isIn;
      } catch {
        return getHub().state !== 'Connected';
      }
    },
  };
}
