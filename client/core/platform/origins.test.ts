/*
 * Checks how media paths become URLs when the API origin is configured.
 */
import { expect, test, vi } from 'vitest';

test.each([
  ['/api/uploads/a.png', 'https://quorvel.example/api/uploads/a.png'],
  ['HTTPS://media.gifs.example/a.gif', 'HTTPS://media.gifs.example/a.gif'],
  // These must not continue the name of the host.
  ['.evil.example/a.png', 'https://quorvel.example/.evil.example/a.png'],
  ['@evil.example/a.png', 'https://quorvel.example/@evil.example/a.png'],
])('loads %s from %s', async (path, url) => {
  // `origins.ts` reads this while it loads, so the import must come afterwards. Its final slash is
  // removed, or the first path would get two.
  vi.stubEnv('VITE_API_BASE', 'https://quorvel.example/');
  const { getMediaUrl } = await import('./origins.ts');
  expect(getMediaUrl(path)).toBe(url);
});
