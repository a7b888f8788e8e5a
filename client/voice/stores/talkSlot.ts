import { HubConnectionState } from '@microsoft/signalr';
import { ignoreFailure, within } from '#core/async.ts';
import { getHub, startHub } from '#core/hub/chatHub.ts';
import type { TalkRules, TalkStore } from '../talk/rules.ts';
import type { Talk } from '../talk/talk.ts';

/** How the server takes this connection into the talk. False when there is no such talk any more. */
type Entrance = {
  readonly join: () => Promise<boolean>;
  readonly resume: (previousConnectionId: string) => Promise<boolean>;
};

const connectionId = () => getHub().connectionId ?? '';

/** Nobody waits for a server that is gone. */
const FAREWELL_MS = 3_000;

/** The one talk of its kind that this page can be in. Its code loads on first use. */
export function talkSlot(store: TalkStore, rules: TalkRules, { join, resume }: Entrance) {
  let current: { talk: Talk | null } | null = null;
  /** The hub connection that the server has taken into the talk. */
  let enteredAs: string | null = null;
  let ended = 0;

  function end() {
    ended += 1;
    current?.talk?.close();
    current = null;
    enteredAs = null;
  }

  /** Gives what tells, after a wait, whether nothing has ended meanwhile. */
  function untilEnd(): () => boolean {
    const before = ended;
    return () => before === ended;
  }

  return {
    rules,
    end,
    untilEnd,
    /** One is under way, maybe only waiting for the microphone. */
    get isTaken() {
      return current !== null;
    },
    get talk() {
      return current?.talk ?? null;
    },

    /** A new talk, whose microphone nobody hears yet; null when it was ended meanwhile. Fails with a text for the user. */
    async begin(): Promise<Talk | null> {
      end();
      const mine = { talk: null as Talk | null };
      current = mine;
      const isOn = untilEnd();
      try {
        const { createTalk } = await import('../talk/talk.ts').catch(cause => {
          throw new Error('Voice could not be loaded. Check your connection and try again.', { cause });
        });
        if (!isOn()) return null;
        mine.talk = createTalk(store, rules, connectionId);
        await mine.talk.prepare();
      } catch (error) {
        if (!isOn()) return null;
        end();
        throw error;
      }
      return isOn() ? mine.talk : null;
    },

    /** From now on the others hear the user, and learn of them. False when the talk is over. */
    async enter(): Promise<boolean> {
      const isOn = untilEnd();
      await current?.talk?.open();
      if (!isOn()) return false;
      await startHub();
      if (!isOn() || !(await join())) return false;
      if (isOn()) enteredAs = connectionId();
      return isOn();
    },

    /** Tells the server that the user goes, and waits for it, but not for long. */
    farewell: (message: Promise<unknown>) =>
      ignoreFailure(within(FAREWELL_MS, message), 'the server finds out by itself'),

    /** The hub is back. False when the talk went on without the user, or has ended. */
    async reconnect(): Promise<boolean> {
      const { talk } = this;
      // Whoever is still joining waits for the hub themselves.
      if (!talk || enteredAs === null) return true;
      if (enteredAs === connectionId()) {
        talk.mesh.wake();
        return true;
      }
      talk.pause();
      talk.mesh.refreshRoles();
      const joinAnew = () => {
        talk.peers.removeAll();
        return join();
      };
      const isIn = await resume(enteredAs)
        .catch(joinAnew)
        .catch(() => false);
      // Lost again: the next reconnect tries again.
      if (talk.isOver || getHub().state !== HubConnectionState.Connected) return true;
      if (!isIn) return false;
      enteredAs = connectionId();
      // Whoever has unmuted meanwhile must not go on showing as muted.
      talk.tellState();
      talk.announce();
      talk.resume();
      return true;
    },
  };
}
