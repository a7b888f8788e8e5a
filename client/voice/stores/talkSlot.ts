import { ignoreFailure, within } from '#core/async.ts';
import { backoff } from '#core/backoff.ts';
import { getHub, nextUp, startHub } from '#core/hub/chatHub.ts';
import { answered } from '#core/hub/supervision.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { lazyCode } from '#core/lazyComponent.ts';
import { Failure, isRefused } from '#core/requests/failure.ts';
import type { TalkRules, TalkStore } from '../talk/rules.ts';
import type { Talk } from '../talk/talk.ts';

/** How the server takes this connection into the talk. False when there is no such talk any more. */
type Entrance = {
  readonly join: () => Promise<boolean>;
  readonly resume: (previousConnectionId: string) => Promise<boolean>;
};

const connectionId = () => getHub().connectionId ?? '';

/** How long leaving waits for the server. */
const FAREWELL_MS = 3_000;

/** Before the second attempt to come into a talk. */
const FIRST_PAUSE_MS = 2_000;

/** Loaded ahead: at a call there is no time to find out that this page is older than the server. */
const loadTalk = lazyCode(() => import('../talk/talk.ts'), 'soon');

/** How far joining has got. */
type Stage =
  /** The microphone is opening, and the server has not been asked. */
  | 'opening'
  | 'joining'
  /** The server may have let the user in: its answer got lost, or is still on its way. */
  | 'in doubt'
  | 'in'
  /** Joining again on a new connection. The server keeps the place of the old one for a while. */
  | 'coming back';

type Place = {
  /** The hub connection by which the server knows the user in this talk, or may know them. */
  as: string | null;
  stage: Stage;
};

const isTaken = (place: Place | undefined) => place?.stage === 'in' || place?.stage === 'coming back';

/** The one talk of its kind that this page can be in. It belongs to a stay in the workspace, and ends with that. */
export function talkSlot(store: TalkStore, rules: TalkRules, { join, resume }: Entrance) {
  let hasOwner = false;
  let current: { talk: Talk | null; readonly place: Place } | null = null;
  /** By which connection the server may still know the user in the talk that has ended last. */
  let leftAs: string | null = null;
  /** Messages about left talks that went down with a connection. */
  let unheard: (() => Promise<unknown>)[] = [];
  let ended = 0;

  function end() {
    ended += 1;
    current?.talk?.close();
    leftAs = current?.place.as ?? null;
    current = null;
  }

  function sayFarewells() {
    const missed = unheard;
    unheard = [];
    for (const say of missed) void insist(say(), say);
  }

  /** Until the server has taken it, the others would wait for somebody who is long gone. */
  async function insist(said: Promise<unknown>, again: () => Promise<unknown>): Promise<void> {
    try {
      await said.catch(failure => {
        if (isRefused(failure)) throw failure;
        return untilAnswered(again);
      });
    } catch (failure) {
      if (!isRefused(failure)) unheard.push(again);
    }
  }

  /** Takes the place again that the server keeps, or a new one. Fails when the server refuses both, or is lost again. */
  async function comeBack(talk: Talk, { as, stage }: Place): Promise<boolean> {
    try {
      const isBack = await answered(resume(as ?? ''));
      // The user has gone on elsewhere, or the talk has ended.
      if (isBack || stage === 'coming back' || talk.isOver) return isBack;
    } catch (failure) {
      if (!isRefused(failure)) throw failure;
    }
    talk.peers.removeAll();
    return answered(join());
  }

  async function ask(talk: Talk, place: Place): Promise<boolean> {
    // On the same connection there is no earlier place: the server itself has failed at letting the user in.
    if (place.stage !== 'joining' && place.as !== connectionId()) {
      talk.pause();
      talk.mesh.refreshRoles();
      return comeBack(talk, place);
    }
    place.as = connectionId();
    try {
      return await answered(join());
    } catch (failure) {
      place.stage = 'in doubt';
      throw failure;
    }
  }

  /**
   * Has the server take this page's connection into the talk, and the next one when that breaks. False when the talk went
   * on without the user, or has ended; fails with the server's word when it refuses to let them in, and never for another
   * reason, since the others may see the user already.
   */
  async function comeIn(talk: Talk, place: Place): Promise<boolean> {
    place.stage = place.stage === 'in' ? 'coming back' : 'joining';
    const tries = backoff(FIRST_PAUSE_MS);
    try {
      while (!talk.isOver) {
        try {
          await startHub();
          if (talk.isOver) break;
          const as = connectionId();
          if (!(await ask(talk, place))) return false;
          const isIn = as === connectionId();
          Object.assign(place, { as, stage: isIn ? 'in' : 'coming back' });
          if (isIn) break;
        } catch (failure) {
          if (talk.isOver) break;
          if (isRefused(failure)) throw failure;
          // The server itself may be failing. On a new connection it is worth a try at once.
          await Promise.race([tries.pause(), nextUp()]);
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

  /** Gives a function that tells, after a wait, whether the talk still goes on. */
  function untilEnd(): () => boolean {
    const before = ended;
    return () => before === ended;
  }

  return {
    rules,
    end,
    untilEnd,
    /**
     * Lets talks begin. Gives the function that ends that and leaves the talk: outside the workspace there is no button to
     * mute oneself, and nothing shows that one is heard. `sayGone` is all there is time for when the page closes: otherwise
     * the others would wait for the user to come back.
     */
    own(leave: () => void, sayGone: () => void): () => void {
      hasOwner = true;
      // One that is kept for the back button may go on.
      const hearPageHide = ({ persisted }: PageTransitionEvent) => persisted || sayGone();
      window.addEventListener('pagehide', hearPageHide);
      return () => {
        window.removeEventListener('pagehide', hearPageHide);
        hasOwner = false;
        leave();
      };
    },
    get hasOwner() {
      return hasOwner;
    },
    /** Whether the server may still see the user in the talk that has ended last. */
    get mayBeSeen() {
      return leftAs !== null;
    },
    /** False while one is under way, maybe only waiting for the microphone. */
    get isFree() {
      return hasOwner && current === null;
    },
    get talk() {
      return current?.talk ?? null;
    },
    /** The server speaks in order: what it says of a stay until it has taken the user into a new one is about the one before. */
    get isNew() {
      return current?.place.stage === 'opening' || current?.place.stage === 'joining';
    },
    /** The server has told who is there, so it has taken the user in. Its answer may arrive at once with what comes after. */
    hearTaken() {
      if (current?.place.stage === 'joining') current.place.stage = 'in doubt';
    },

    /** A new talk, whose microphone nobody hears yet; null when it was ended meanwhile. Fails with a text for the user. */
    async begin(): Promise<Talk | null> {
      end();
      const place: Place = { as: null, stage: 'opening' };
      const mine = { talk: null as Talk | null, place };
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
      place.as = getHub().connectionId;
      return mine.talk;
    },

    /** From now on the others hear the user, and learn of them. False when the talk is over; fails when they may not. */
    async enter(): Promise<boolean> {
      const mine = current;
      await mine?.talk?.open();
      return mine?.talk ? comeIn(mine.talk, mine.place) : false;
    },

    /**
     * Tells the server that the user has gone, and waits for it, but not for long. If the server does not take the message,
     * `later` is called until it takes that, with the id of the connection that was in the talk. Without a message, it is
     * called at once. `isThere` tells whether the user has gone back there.
     */
    farewell(
      message: Promise<unknown> | null,
      later: (connectionId: string) => Promise<unknown>,
      isThere: () => boolean,
    ) {
      const as = leftAs ?? connectionId();
      const sayLater = async () => {
        const place = isThere() ? current?.place : undefined;
        // With the new place, the server has given up the old one.
        if (isTaken(place)) return;
        // On the same connection this would end the new talk. Should that come to nothing, it still has to be said.
        if (place?.as === as) throw new Failure('unsent', '');
        await later(as);
      };
      const said = insist(message ?? sayLater(), sayLater);
      return ignoreFailure(within(FAREWELL_MS, said), 'it is said again until the server takes it');
    },

    /** The hub is back. False, or a failure, when the user is out of the talk that they were in. */
    async reconnect(): Promise<boolean> {
      sayFarewells();
      const { talk, place } = current ?? {};
      // A join that is under way goes on by itself.
      if (!talk || place?.stage !== 'in') return true;
      if (place.as !== connectionId()) return comeIn(talk, place);
      talk.mesh.wake();
      return true;
    },
  };
}
