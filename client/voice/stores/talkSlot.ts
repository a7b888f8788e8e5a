import { HubConnectionState } from '@microsoft/signalr';
import { ignoreFailure, wait, within } from '#core/async.ts';
import { getHub, startHub } from '#core/hub/chatHub.ts';
import { answered } from '#core/hub/supervision.ts';
import { lazyCode } from '#core/lazyComponent.ts';
import { isRefused } from '#core/requests/failure.ts';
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

/** Between attempts to come back into a talk over a connection that is there. */
const COME_BACK_EVERY_MS = 2_000;

/** Whoever answers a call has no time to find out that this page is older than the server. */
const loadTalk = lazyCode(() => import('../talk/talk.ts'), 'soon');

/** The one talk of its kind that this page can be in. It belongs to a stay in the workspace, and ends with that. */
export function talkSlot(store: TalkStore, rules: TalkRules, { join, resume }: Entrance) {
  let hasOwner = false;
  let current: { talk: Talk | null } | null = null;
  /** The hub connection that the server has taken into the talk. */
  let enteredAs: string | null = null;
  /** The one that may have told it of the talk before that. */
  let toldAs: string | null = null;
  /** The same for the talk that has ended last. */
  let leftAs: string | null = null;
  /** The farewells that the server has not heard. */
  let unheard: (() => Promise<unknown>)[] = [];
  let ended = 0;

  function end() {
    ended += 1;
    current?.talk?.close();
    current = null;
    leftAs = enteredAs ?? toldAs;
    enteredAs = null;
    toldAs = null;
  }

  /** Otherwise the others would wait for somebody who is long gone. */
  function sayFarewells() {
    const missed = unheard;
    unheard = [];
    for (const say of missed) remember(say(), say);
  }

  function remember(said: Promise<unknown>, again: () => Promise<unknown>): Promise<unknown> {
    return said.catch(failure => {
      if (!isRefused(failure)) unheard.push(again);
    });
  }

  /** Takes the place again that the server keeps, or a new one. Fails when the server refuses both, or is lost again. */
  async function comeBack(talk: Talk, as: string): Promise<boolean> {
    try {
      return await answered(resume(as));
    } catch (failure) {
      if (!isRefused(failure)) throw failure;
      talk.peers.removeAll();
      return answered(join());
    }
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
    /**
     * Lets talks begin. Gives the function that ends that and leaves the talk: whoever is led out of the workspace has no
     * button left to mute themselves, and does not see that they are heard.
     */
    own(leave: () => void): () => void {
      hasOwner = true;
      return () => {
        hasOwner = false;
        leave();
      };
    },
    get hasOwner() {
      return hasOwner;
    },
    /** False while one is under way, maybe only waiting for the microphone. */
    get isFree() {
      return hasOwner && current === null;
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
        const createTalk = await loadTalk().catch(cause => {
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
      if (!isOn()) return null;
      toldAs = getHub().connectionId;
      return mine.talk;
    },

    /** From now on the others hear the user, and learn of them. False when the talk is over. */
    async enter(): Promise<boolean> {
      const isOn = untilEnd();
      await current?.talk?.open();
      if (!isOn()) return false;
      await startHub();
      if (!isOn()) return false;
      toldAs = connectionId();
      if (!(await answered(join()))) return false;
      if (isOn()) enteredAs = connectionId();
      return isOn();
    },

    /**
     * Tells the server that the user has gone, and waits for it, but not for long. What it does not hear is said `later`, of
     * the connection that was in the talk, when the line is back. Without a message, it is back already.
     */
    farewell(message: Promise<unknown> | null, later: (lostConnectionId: string) => Promise<unknown>) {
      const as = leftAs;
      const sayLater = async () => as !== null && later(as);
      const said = remember(message ?? sayLater(), sayLater);
      return ignoreFailure(within(FAREWELL_MS, said), 'the server finds out by itself');
    },

    /**
     * The hub is back. False when the talk went on without the user, or has ended; fails with the server's word when it
     * refuses to let them in again.
     */
    async reconnect(): Promise<boolean> {
      sayFarewells();
      const { talk } = this;
      // Whoever is still joining waits for the hub themselves.
      if (!talk || enteredAs === null) return true;
      if (enteredAs === connectionId()) {
        talk.mesh.wake();
        return true;
      }
      talk.pause();
      talk.mesh.refreshRoles();
      const as = connectionId();
      // Lost again: the next reconnect tries again.
      const isOff = () =>
        talk.isOver || getHub().state !== HubConnectionState.Connected || as !== connectionId();
      let isIn: boolean | null = null;
      while (isIn === null) {
        try {
          isIn = await comeBack(talk, enteredAs);
        } catch (failure) {
          if (isOff()) return true;
          if (isRefused(failure)) throw failure;
          await wait(COME_BACK_EVERY_MS);
        }
        if (isOff()) return true;
      }
      if (!isIn) return false;
      enteredAs = as;
      // Whoever has unmuted meanwhile must not go on showing as muted.
      talk.tellState();
      talk.announce();
      talk.resume();
      return true;
    },
  };
}
