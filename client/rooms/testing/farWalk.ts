import type { RoomAvatar } from '#contract/loungeHub.ts';
import type { AvatarPosition, LoungeHub } from '../session/loungeSession.ts';
import { createRoomLink } from '../session/room/link.ts';
import { createRoomPeople } from '../session/room/people.ts';
import { RoomState } from '../session/room/state.ts';

type Handler = (sent: never) => void;

export type FarWalk = {
  readonly ms: number;
  /** Returns the walker's position at a time in milliseconds; null while their page is hidden. */
  readonly place: (at: number) => AvatarPosition | null;
  /** Returns how long a message sent at this time takes to reach the watcher. Messages always arrive in order. */
  readonly delay: (at: number) => number;
  /** True while the watcher's page is hidden. It draws nothing, but still receives messages. */
  readonly isHidden?: (at: number) => boolean;
  /** Time between two frames, for the walker and the watcher. */
  readonly frameMs?: number;
  /** Called for every frame of the watcher. */
  watch(frame: {
    /** Milliseconds since the start. `now` is the watcher's clock. */
    readonly at: number;
    readonly now: number;
    readonly step: number;
    readonly session: RoomState;
  }): void;
};

const WALKER = 'walker';
/** Offset of the walker's clock. It started at a different time than the watcher's. */
const CLOCK_DIFFERENCE = 7_654_321;
const START = 100_000;

/** Connects the sessions of two people with known delays. Time is simulated, so the test doesn't wait. */
export async function playFarWalk(walk: FarWalk): Promise<void> {
  const { ms, place, delay, isHidden = () => false, frameMs = 100 / 3, watch } = walk;
  const due: { at: number; run(): void }[] = [];
  let now = 0;
  let isWalker = false;
  const { performance } = globalThis;
  const clock = () => START + now + (isWalker ? CLOCK_DIFFERENCE : 0);
  Object.defineProperty(globalThis, 'performance', { value: { now: clock }, configurable: true });

  function open(connectionId: string, invoke: (...args: never) => Promise<unknown>) {
    const handlers = new Map<string, Handler>();
    const hub = {
      state: 'Connected',
      connectionId,
      invoke,
      on: (name: string, handler: Handler) => void handlers.set(name, handler),
      off: () => undefined,
    } as unknown as LoungeHub;
    const room = new RoomState(hub);
    const people = createRoomPeople(createRoomLink(hub, { status: () => undefined }), room, {
      count: () => undefined,
    });
    return { room, people, sendEvent: (name: string, sent: unknown) => handlers.get(name)?.(sent as never) };
  }

  let arrived = 0;
  const avatar = (
    x: number,
    z: number,
    heading: number,
    seat: number | null,
    sentAt: number,
  ): RoomAvatar => ({
    connectionId: WALKER,
    userId: WALKER,
    appearance: null,
    usingTablet: false,
    decorating: false,
    ...{ x, z, heading, seat, sentAt },
  });
  const watcher = open('watcher', async () => null);
  const walker = open(WALKER, (_: string, ...args: Parameters<typeof avatar>) => {
    const moved = avatar(...args);
    arrived = Math.max(arrived, now + delay(now));
    due.push({ at: arrived, run: () => watcher.sendEvent('AvatarChanged', moved) });
    return new Promise(resolve => due.push({ at: now + delay(now), run: () => resolve(moved) }));
  });
  const first = place(0);
  if (first) {
    const there = [avatar(first.x, first.z, first.heading, first.seat, clock() + CLOCK_DIFFERENCE)];
    for (const { people } of [watcher, walker]) people.joined(there);
  }

  try {
    let walkerFrame = 0;
    let watcherFrame = 11;
    while (now < ms) {
      due.sort((a, b) => a.at - b.at);
      now = Math.min(walkerFrame, watcherFrame, due[0]?.at ?? ms);
      if (due[0]?.at === now) {
        due.shift()?.run();
        for (let turn = 0; turn < 8; turn += 1) await null;
      } else if (walkerFrame === now) {
        walkerFrame += frameMs;
        const here = place(now);
        isWalker = true;
        if (here) void walker.people.commands.move(here);
        isWalker = false;
      } else {
        watcherFrame += frameMs;
        if (!isHidden(now)) watch({ at: now, now: clock(), step: frameMs / 1000, session: watcher.room });
      }
    }
  } finally {
    Object.defineProperty(globalThis, 'performance', { value: performance, configurable: true });
  }
}
