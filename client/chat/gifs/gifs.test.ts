// @vitest-environment happy-dom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { isGifUrl } from './isGifUrl.ts';

let server: LocalServer;
let gifs: typeof import('./searchGifs.ts');

// The order matters: `providers.ts` reads the variables when it is first imported. They must be
// set before, and `resetModules` drops any copy that was loaded with other values.
beforeAll(async () => {
  server = await startLocalServer();
  vi.stubEnv('VITE_GIPHY_ORIGIN', server.origin);
  vi.stubEnv('VITE_KLIPY_ORIGIN', server.origin);
  vi.resetModules();
  gifs = await import('./searchGifs.ts');
});
afterAll(async () => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  await server.close();
});

const search = async (query: string, provider: 'giphy' | 'klipy') =>
  (await gifs.searchGifProvider(query, 12, provider)).map(({ title }) => title);

test('searches both providers, and one can fail without the other', async () => {
  expect((await search('', 'giphy')).length).toBeGreaterThan(0);
  expect((await search('', 'klipy')).length).toBeGreaterThan(0);
  // The spaces around the query are trimmed, and the two providers together find exactly one GIF.
  expect([...(await search(' soup ', 'giphy')), ...(await search(' soup ', 'klipy'))]).toEqual(['both soup']);
  // The query makes the local server refuse only KLIPY, so GIPHY still answers with an empty list.
  expect(await search('klipy 429', 'giphy')).toEqual([]);
  await expect(search('klipy 429', 'klipy')).rejects.toMatchObject({ status: 429 });
  await expect(search('giphy 500', 'giphy')).rejects.toMatchObject({ status: 500 });
});

// The first row succeeds with the second key. In the next two, 429 is reported whether it came
// first or last. Without a 429, the last status counts.
test.each([
  [[403, 200], null],
  [[429, 500], 429],
  [[500, 429], 429],
  [[500, 500], 500],
])('tries both GIPHY keys when the status codes are %j', async (statuses, failed) => {
  const keys: (string | null)[] = [];
  // Stays in place until `afterAll`, so tests that need the local server have to come before this
  // one.
  vi.stubGlobal('fetch', async (url: URL) => {
    if (url.pathname.startsWith('/api/')) return Response.json({});
    keys.push(url.searchParams.get('api_key'));
    // The key was just added, so the first request gets the first status. A third request would
    // get 0, which `Response` doesn't accept.
    return Response.json({ data: [] }, { status: statuses[keys.length - 1] ?? 0 });
  });
  expect(
    await search('cat', 'giphy').then(
      () => null,
      ({ status }) => status,
    ),
  ).toBe(failed);
  // Two different keys show that the second request didn't repeat the first.
  expect(new Set(keys).size).toBe(2);
});

// Item 7 has its URL directly in one place and inside an object in another. Item 8 has no title
// and only one file, which serves as both preview and URL. Item 9 and null have no file, so they
// are dropped.
test('finds the URLs in the different response formats of KLIPY', () => {
  const found = gifs.mapKlipyGifs([
    {
      id: 7,
      title: 'Both',
      file: { hd: { gif: 'https://k.example/a.gif' }, tiny: { webp: { url: 'https://k.example/a.webp' } } },
    },
    { id: 8, content_description: 'Small', file: { md: { webp: { url: 'https://k.example/b.WEBP?x' } } } },
    { id: 9, title: 'Nothing', file: {} },
    null,
  ]);
  expect(found).toEqual([
    {
      id: '7',
      title: 'Both',
      preview: 'https://k.example/a.webp',
      url: 'https://k.example/a.gif',
      mimeType: 'image/gif',
    },
    {
      id: '8',
      title: 'Small',
      preview: 'https://k.example/b.WEBP?x',
      url: 'https://k.example/b.WEBP?x',
      mimeType: 'image/webp',
    },
  ]);
});

// `.gift` must not pass as `.gif`. Subdomains count regardless of case, but `notgifs.example`
// merely ends with the same letters. The last URL can't be parsed, so it has no host.
test.each([
  ['/api/uploads/a.png', 'image/gif', true],
  ['/api/uploads/a.GIF?once', null, true],
  ['/api/uploads/a.gift', 'image/png', false],
  ['https://Media.Gifs.example/7', 'image/webp', true],
  ['https://notgifs.example/7', 'image/webp', false],
  ['https://%', 'image/webp', false],
])('detects whether %s of type %s is animated', (url, type, moves) => {
  expect(isGifUrl(url, type, ['gifs.example'])).toBe(moves);
});
