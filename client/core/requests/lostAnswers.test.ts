// @vitest-environment happy-dom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ServerEventInput } from '#contract/places/events.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { inviteFriend, sendRequest } from '../../../localserver/testPerson.ts';
import { createFaultyConnection, type FaultyConnection } from '../testing/faultyConnection.ts';
import { closePage, openPage, signUp } from '../testing/page.ts';
import { createSubmission, type Submission } from './makeOnce.ts';

/**
 * Shared by all cases, which run one after the other on the same page and account. Counts are
 * therefore compared with the count before each case, not with fixed numbers.
 */
let server: LocalServer;
let connection: FaultyConnection;
/** An invite code for Sam's server. */
let code: string;
/** The id of Maya's own server, which the page has loaded. */
let household: string;

beforeAll(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  const sam = await inviteFriend(server, 'sam', '');
  // Maya does not belong to this server, which gives the membership case something to join. The
  // invite to it differs from the one she signs up with below.
  const porch = (await sam.request('POST', '/api/servers', { name: 'Porch', iconColor: '#3f8f6a' })).body.id;
  ({ code } = (await sam.request('POST', `/api/servers/${porch}/invites`)).body);
  openPage(connection);
  await signUp(server, 'maya', (await sam.request('POST', '/api/invites')).body.code);
  // The client's modules are imported only now, after the page has been opened and Maya has signed
  // up.
  const { servers, lists, events, ideas } = await stores();
  await (await import('../servers/servers.ts')).serverList.reload();
  ({ id: household } = await servers.create(createSubmission(), 'Household', '#ff8552'));
  // These need the id of the new server, so they can't be loaded together with the server list
  // above.
  await Promise.all([lists.loadList(household, 'channels'), events.events.reload(), ideas.ideas.reload()]);
});
afterAll(async () => {
  await closePage(server);
  await connection.close();
});

/**
 * `servers` is the state at the moment of the call, so each test asks for it again. The two
 * suggestion modules are merged into one object for the table below.
 */
const stores = async () => ({
  servers: (await import('../servers/servers.ts')).useServers.getState(),
  lists: await import('../servers/serverLists.ts'),
  events: await import('../servers/events.ts'),
  ideas: {
    ...(await import('../suggestions/suggestions.ts')),
    ...(await import('../suggestions/ideaChanges.ts')),
  },
});

/**
 * Starts one hour after the file is loaded, so it still lies ahead when the case runs.
 */
const PICNIC: ServerEventInput = {
  name: 'Picnic',
  description: null,
  locationType: 'External',
  channelId: null,
  externalLocation: 'the garden',
  startTime: new Date(Date.now() + 3_600_000).toISOString(),
  frequency: 'DoesNotRepeat',
  coverImageUrl: null,
};

/**
 * Takes the submission from outside, so that a test can send the same one twice.
 */
type Making = (all: Awaited<ReturnType<typeof stores>>, written: Submission) => Promise<unknown>;

// The paths are functions because the table is built before `beforeAll` has set `household`. The
// calls read `household` and `code` late for the same reason. Creating and joining a server are
// both counted in the list of Maya's servers.
test.each<[what: string, path: () => string, make: Making]>([
  ['a server', () => '/api/servers', ({ servers }, written) => servers.create(written, 'Garden', '#3f8f6a')],
  ['a membership', () => '/api/servers', ({ servers }, written) => servers.join(written, code)],
  [
    'a channel',
    () => `/api/servers/${household}/channels`,
    ({ lists }, written) => lists.createChannel(written, household, { name: 'cellar', type: 'Text' }),
  ],
  [
    'an event',
    () => `/api/servers/${household}/events`,
    ({ events }, written) => events.createEvent(written, household, PICNIC),
  ],
  ['an idea', () => '/api/suggestions', ({ ideas }, written) => ideas.createIdea(written, 'A porch', '', [])],
])('does not create %s twice after a lost response', async (_what, path, make) => {
  const { getAccessToken } = await import('./session/tokens.ts');
  // Asks the server directly instead of through the faulty connection, so it can count even while
  // answers are being lost.
  const count = async () => {
    const { body } = await sendRequest(server, 'GET', path(), undefined, getAccessToken() ?? '');
    // Some lists come as a bare array, others in an object with `items`.
    return (body.items ?? body).length;
  };
  const all = await stores();
  const written = createSubmission();
  const before = await count();
  connection.loseAnswers();
  // The expectation is attached now, because the request may fail while the test is still waiting
  // for the count.
  const lost = expect(make(all, written)).rejects.toThrow('Cannot reach');
  // Proves that the first request was carried out, although the page never hears of it. Mending
  // the connection any earlier could let the answer through, and the test would no longer cover a
  // lost one.
  await vi.waitFor(async () => expect(await count()).toBe(before + 1));
  connection.mend();
  await lost;
  // It has to be the same submission: a new one would stand for a new thing and could rightly
  // create a second.
  await make(all, written);
  expect(await count()).toBe(before + 1);
});
