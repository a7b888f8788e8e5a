/*
 * Builds a lounge session that is connected to nothing, so that views can be tested with chosen
 * data. Each call makes new maps and new command mocks, and whatever the test gives replaces the
 * defaults. Nothing is derived from anything else: a test that needs `self` has to give it, even
 * if it fills `avatars`.
 */
import { vi } from 'vitest';
import type { LoungeSession } from '../session/loungeSession.ts';

/**
 * Lets a test change fields of the session after creating it, though they are read-only elsewhere.
 */
type Writable<Type> = { -readonly [Key in keyof Type]: Type[Key] };

/**
 * All fake sessions of a test file share this hub, so calls recorded by `invoke` add up across
 * them until the mock is cleared. Handlers passed to `on` are dropped, so no event ever arrives.
 */
const hub = {
  state: 'Connected' as const,
  baseUrl: '',
  connectionId: 'me',
  start: async () => undefined,
  stop: async () => undefined,
  onreconnecting: () => undefined,
  onreconnected: () => undefined,
  onclose: () => undefined,
  invoke: vi.fn(),
  on: () => undefined,
  off: () => undefined,
};

/**
 * A new mock for each command, so that their calls are counted apart.
 */
const done = () => vi.fn(async () => undefined);

/** An open room without a server, for tests of the code that shows it. Its commands only record their calls. */
export function fakeSession(given: Partial<LoungeSession> = {}) {
  const session: Writable<LoungeSession> = {
    channelId: 'room',
    userId: 'me',
    joinMethod: 'Join',
    connection: hub,
    avatars: new Map(),
    self: undefined,
    motion: new Map(),
    motionDelays: new Map(),
    emotes: new Map(),
    reactions: new Map(),
    petFx: new Map(),
    petTricks: new Map(),
    petFollows: new Map(),
    layoutVersion: 0,
    messages: [],
    chatHistoryComplete: false,
    video: null,
    doors: undefined,
    doorsVersion: 0,
    tables: new Map(),
    clockOffset: performance.timeOrigin,
    onTables: () => undefined,
    subscribeJoined: () => () => undefined,
    start: done(),
    stop: done(),
    move: done(),
    setTablet: done(),
    setDecorating: done(),
    emote: done(),
    react: done(),
    petAction: done(),
    petTrick: done(),
    petFollow: done(),
    removeFromRoom: done(),
    sendChat: done(),
    deleteChat: done(),
    loadOlderChat: vi.fn(async () => 0),
    syncVideo: done(),
    controlVideo: done(),
    queueAdd: done(),
    queueAddMany: done(),
    queueVote: done(),
    queueRemove: done(),
    queueNext: done(),
    setDoor: done(),
    resyncTables: done(),
    setupTable: done(),
    closeTable: done(),
    resign: done(),
    timeout: done(),
    tableMove: done(),
    ...given,
  };
  return { session };
}
