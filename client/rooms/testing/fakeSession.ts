import { vi } from 'vitest';
import type { LoungeHubEvents } from '#contract/loungeHub.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

type Handler = (...args: never) => void;
type Writable<Type> = { -readonly [Key in keyof Type]: Type[Key] };

/** A room connection without a server. `tell` passes an event to its handlers. */
function fakeHub() {
  const handlers = new Map<string, Set<Handler>>();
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
    on: (name: string, handler: Handler) => {
      handlers.set(name, (handlers.get(name) ?? new Set()).add(handler));
    },
    off: (name: string, handler: Handler) => handlers.get(name)?.delete(handler),
  };
  const sendEvent = <Name extends keyof LoungeHubEvents>(name: Name, ...args: LoungeHubEvents[Name]) => {
    for (const handler of handlers.get(name) ?? []) handler(...(args as never));
  };
  return { hub, tell: sendEvent };
}

const done = () => vi.fn(async () => undefined);

/** An open room without a server, for tests of the code that shows it. Its commands only record their calls. */
export function fakeSession(given: Partial<LoungeSession> = {}) {
  const { hub } = fakeHub();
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
    receiveTable: vi.fn(),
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
    ownChatSince: vi.fn(async () => []),
    deleteChat: done(),
    loadOlderChat: vi.fn(async () => 0),
    syncVideo: done(),
    controlVideo: done(),
    queueAdd: done(),
    queueAddMany: done(),
    queueVote: done(),
    queueRemove: done(),
    queueNext: done(),
    videoEnded: done(),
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
