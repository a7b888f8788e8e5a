/*
 * Tests shared collections, the watch history, the activity that friends see, and sharing a title
 * in a chat. The tests send real requests and hub calls to one local server with demo data,
 * started once for all of them. What one test changes is still there for the next, so new tests
 * should not assume an untouched history. Events are always awaited through a promise made before
 * the request that causes them, because they could otherwise arrive unnoticed.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import { type LocalServer, startLocalServer } from '../../server.ts';
import { type Person, signIn } from '../../testPerson.ts';

let server: LocalServer;
let sam: Person;
let theo: Person;
beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [sam, theo] = await Promise.all([signIn(server, 'sam'), signIn(server, 'theo')]);
});
// Restores the clock even if a test fails halfway, so a moved date doesn't reach the next test.
// `void` keeps the hook from returning a value.
afterEach(() => void vi.useRealTimers());
afterAll(() => server.close());

/**
 * The history comes back as one of the collections in the library, marked by `history`. Without
 * such a collection the result is an empty list.
 */
const historyOf = async (person: Person): Promise<readonly WatchEntry[]> => {
  const library: WatchCollection[] = (await person.request('GET', '/api/watch/library')).body;
  return library.find(({ history }) => history)?.entries ?? [];
};

test('people who open a shared collection see changes, but not the notes, and lose access when sharing ends', async () => {
  const input = { name: 'Trains', description: '', shared: false };
  const { id } = (await sam.request('POST', '/api/watch/collections', input)).body;
  const path = `/api/watch/collections/${id}`;
  const { shareToken } = (await sam.request('PUT', path, { ...input, shared: true })).body;
  // Once Theo has saved the bookmark, Sam's edits are expected to reach him as `WatchChanged`.
  await theo.request('PUT', `/api/watch/bookmarks/${shareToken}`);

  const changed = theo.next('WatchChanged');
  const title = { kind: 'movie', tmdbId: null, title: ' The slow one ' };
  const [entry]: WatchEntry[] = (await sam.request('POST', `${path}/entries`, title)).body.entries;
  await changed;
  // Sets a rating and notes together, so the check below can show that the rating gets through
  // while the notes arrive empty.
  await sam.request('PUT', `${path}/entries/${entry?.id}`, { ...entry, notes: 'Asleep by ten.', rating: 3 });
  const read = (await theo.request('GET', `/api/watch/shared/${shareToken}`)).body;
  expect(read).toMatchObject({ ownerName: 'Sam', mine: false, entries: [{ rating: 3, notes: '' }] });

  const withdrawn = theo.next('WatchChanged');
  // `input` still says `shared: false`, so sending it again ends the sharing.
  await sam.request('PUT', path, input);
  await withdrawn;
  expect((await theo.request('GET', `/api/watch/shared/${shareToken}`)).status).toBe(404);
  const saved = (await theo.request('GET', '/api/watch/bookmarks')).body;
  // The bookmark outlives the link: it keeps the last known name and is only marked as
  // unavailable.
  expect(saved).toMatchObject([{ name: 'Trains', available: false }]);
  // The collection's own address doesn't open for Theo either; it belongs to Sam.
  expect((await theo.request('GET', path)).status).toBe(404);
});

test('watched titles stay in the history when their collection is deleted', async () => {
  const input = { name: 'Tonight', description: '', shared: false };
  const { id } = (await theo.request('POST', '/api/watch/collections', input)).body;
  const path = `/api/watch/collections/${id}`;
  const { items } = (await theo.request('GET', '/api/watch/browse?kind=movie&q=last bus')).body;
  // Every plain object inherits `__proto__`, so looking up a sort order by this name could find
  // something that isn't one. The request should still succeed.
  expect((await theo.request('GET', '/api/watch/browse?kind=movie&sort=__proto__')).status).toBe(200);
  const title = { kind: 'movie', tmdbId: items[0].id, title: 'Whatever' };
  await theo.request('POST', `${path}/entries`, title);
  // Adds the same title a second time. The answer must still hold a single entry, and its name
  // must come from the catalog instead of the 'Whatever' that was sent.
  const [entry, ...others] = (await theo.request('POST', `${path}/entries`, title)).body.entries;
  expect(entry).toMatchObject({ title: 'Last Bus to Lemon Street', status: 'planned', genres: ['Comedy'] });
  expect(others).toEqual([]);

  await theo.request('PUT', `${path}/entries/${entry.id}`, { ...entry, status: 'finished' });
  // Marks the movie as watched in a second way, after the finished entry above. `toMatchObject`
  // also compares the length of arrays, so the check below fails if the history holds the movie
  // twice.
  await theo.request('PUT', `/api/watch/history/movie/${items[0].id}`);
  await theo.request('DELETE', path);
  const seen = (await historyOf(theo)).filter(one => one.tmdbId === items[0].id);
  expect(seen).toMatchObject([{ title: 'Last Bus to Lemon Street' }]);
  const news = (await sam.request('GET', `/api/users/${theo.id}/watch-activity`)).body;
  expect(news[0]).toMatchObject({ title: 'Last Bus to Lemon Street', episodes: [] });
});

test('combines the episodes watched in one evening into one activity item, and removes episodes that are unmarked later', async () => {
  const { collections } = { collections: (await sam.request('GET', '/api/watch/library')).body };
  const [{ id, entries }] = collections;
  const entry = entries.find(({ title }: WatchEntry) => title === 'Small Hours');
  // Sends the complete list of watched episodes each time, so leaving one out unmarks it. Returns
  // the episodes of each activity item that Theo sees.
  const track = async (...episodes: readonly number[]) => {
    const watchedEpisodes = episodes.map(episode => ({ season: 1, episode }));
    await sam.request('PUT', `/api/watch/collections/${id}/entries/${entry.id}`, {
      ...entry,
      watchedEpisodes,
    });
    const news = (await theo.request('GET', `/api/users/${sam.id}/watch-activity`)).body;
    return news.map((one: WatchEntry & { episodes: unknown }) => one.episodes);
  };
  // Sending 1 to 5 gives one item with episode 5 alone. Adding 6 extends that same item to 5 and
  // 6, and going back to 1 to 4 removes both, so the item disappears.
  expect(await track(1, 2, 3, 4, 5)).toEqual([[{ season: 1, episode: 5 }]]);
  expect(await track(1, 2, 3, 4, 5, 6)).toEqual([[5, 6].map(episode => ({ season: 1, episode }))]);
  expect(await track(1, 2, 3, 4)).toEqual([]);
});

test('friends see a watched title for a month, unless sharing was off or the title was removed again', async () => {
  // Only `Date` is faked. Real timers have to keep running, because requests and hub calls may
  // depend on them.
  vi.useFakeTimers({ toFake: ['Date'] });
  /** Moves the clock forward and signs both people in again, because their tokens have expired. */
  const pass = async (days: number) => {
    // `Date.now()` already reads the fake clock, so the steps add up: 1, 1 and 30 days make 32 in
    // total.
    vi.setSystemTime(Date.now() + days * 24 * 3_600_000);
    [sam, theo] = await Promise.all([signIn(server, 'sam'), signIn(server, 'theo')]);
  };
  const getReceived = async (): Promise<readonly string[]> =>
    (await theo.request('GET', `/api/users/${sam.id}/watch-activity`)).body.map(
      ({ title }: WatchEntry) => title,
    );
  const seen = (await historyOf(sam)).map(({ tmdbId }) => tmdbId);
  const { items } = (await sam.request('GET', '/api/watch/browse?kind=movie')).body;
  // Leaves out movies that Sam has already watched, so that each `watch` adds a new one. At least
  // four must remain, or `mistaken` would be undefined.
  const [secret, regretted, old, mistaken] = items.filter(({ id }: { id: number }) => !seen.includes(id));
  const watch = ({ id }: { id: number }) => sam.request('PUT', `/api/watch/history/movie/${id}`);
  const share = (enabled: boolean) =>
    sam.hub.invoke('SetActivitySharing', { enabled, friends: true, serverIds: [] });

  await share(false);
  // Watched while sharing is off. Turning sharing on afterwards must not reveal it, so only the
  // next movie is expected.
  await watch(secret);
  await share(true);
  await watch(regretted);
  expect(await getReceived()).toEqual([regretted.title]);
  await pass(1);
  const entry = (await historyOf(sam)).find(({ tmdbId }) => tmdbId === regretted.id);
  // The history is addressed by the entry's own id here, while `watch` uses the catalog id.
  await sam.request('DELETE', `/api/watch/history/${entry?.id}`);
  expect(await getReceived()).toEqual([]);

  await watch(old);
  const shelf = { name: 'Rainy days', description: '', shared: false };
  const path = `/api/watch/collections/${(await sam.request('POST', '/api/watch/collections', shelf)).body.id}/entries`;
  const [kept] = (await sam.request('POST', path, { kind: 'movie', tmdbId: mistaken.id, title: '-' })).body
    .entries;
  // Changes the status through a collection entry instead of the history, the other way to mark a
  // movie as watched.
  const track = (status: WatchEntry['status']) =>
    sam.request('PUT', `${path}/${kept.id}`, { ...kept, status });
  await track('finished');
  await pass(1);
  // The newest comes first: `mistaken` was finished after `old` was watched.
  expect(await getReceived()).toEqual([mistaken.title, old.title]);
  // Going back to planned withdraws the activity item, but the title stays in Sam's own history.
  await track('planned');
  expect(await getReceived()).toEqual([old.title]);
  expect((await historyOf(sam)).some(({ tmdbId }) => tmdbId === mistaken.id)).toBe(true);
  // `old` was watched on day 1 and the clock now stands at day 32, so it is 31 days old and no
  // longer shown.
  await pass(30);
  expect(await getReceived()).toEqual([]);
});

test('a title can only be shared where the user can post', async () => {
  const [porch] = (await sam.request('GET', '/api/servers')).body;
  const channels = (await sam.request('GET', `/api/servers/${porch.id}/channels`)).body;
  const [{ id: channelId }] = channels;
  await theo.hub.invoke('JoinChannel', channelId);
  const posted = theo.next('MessageReceived');
  await sam.hub.invoke('ShareWatchMessage', 'channel', channelId, 'Tonight?\n\nhttps://quorvel.example');
  expect(await posted).toMatchObject({ content: 'Tonight?\n\nhttps://quorvel.example' });
  // This conversation is between Theo and Noor. Sam isn't in it, so he gets the same answer as for
  // a conversation that doesn't exist.
  const theirs = (await theo.request('POST', '/api/dms', { userId: (await signIn(server, 'noor')).id })).body
    .id;
  await expect(sam.hub.invoke('ShareWatchMessage', 'dm', theirs, 'Psst')).rejects.toThrow('does not exist');
});
