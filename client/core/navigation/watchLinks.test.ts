/*
 * Checks that built links parse back to their targets, and that near misses give null.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';

const ORIGIN = 'https://quorvel.test';
const TOKEN = 'A0EEBC99-9C0B-4EF8-BB6D-6BB9BD380A11';

let links: typeof import('./watchLinks.ts');
// Imported only after the stub is set, since a static import would load the module before it.
beforeAll(async () => {
  vi.stubEnv('VITE_WEB_APP_ORIGIN', ORIGIN);
  links = await import('./watchLinks.ts');
});
afterAll(() => {
  vi.unstubAllEnvs();
});

test('parses links to titles and collections', () => {
  const { parseWatchLink, watchListLink, watchTitleLink } = links;
  expect(parseWatchLink(watchTitleLink('tv', 2_147_483_647))).toEqual({
    type: 'title',
    kind: 'tv',
    id: 2_147_483_647,
  });
  expect(parseWatchLink(watchListLink(TOKEN))).toEqual({ type: 'list', token: TOKEN });
  // `searchParams` decodes `%2F` before the pattern is matched; the other parameter and the hash
  // don't matter.
  expect(parseWatchLink(`${ORIGIN}/?from=chat&watch=title%2Fmovie%2F603#top`)).toMatchObject({ id: 603 });
});

// The first id is one above the maximum, 2 ** 31 - 1, and the long token has 13 digits in its last
// group instead of 12.
test.each([
  `${ORIGIN}/?watch=title/movie/2147483648`,
  `${ORIGIN}/?watch=title/movie/0`,
  `${ORIGIN}/?watch=title/movie/007`,
  `${ORIGIN}/?watch=title/tv/5/`,
  `${ORIGIN}/?watch=title/show/5`,
  `${ORIGIN}/?watch=list/${TOKEN}0`,
  `${ORIGIN}/films?watch=title/movie/603`,
  'https://elsewhere.test/?watch=title/movie/603',
  'title/movie/603',
])('%s is not a watch link', text => {
  expect(links.parseWatchLink(text)).toBeNull();
});
