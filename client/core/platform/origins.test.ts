import { expect, test, vi } from 'vitest';

test.each([
  ['/api/uploads/a.png', null],
  ['https://quorvel.example/api/uploads/a.png', null],
  ['https://media.gifs.example/a.gif', null],
  ['https://pictures.example/a.jpg', null],
  ['https://evil.example/a.png', 'evil.example'],
  ['HTTPS://Evil.example:8443/a.png', 'evil.example:8443'],
  ['https://quorvel.example@evil.example/a.png', 'evil.example'],
  ['https://quorvel.example.evil.example/a.png', 'quorvel.example.evil.example'],
  ['https://notgifs.example/a.gif', 'notgifs.example'],
  // These are on the user's own server, whatever they look like.
  ['.evil.example/a.png', null],
  ['@evil.example/a.png', null],
  ['//evil.example/a.png', null],
])('loading %s would contact the foreign host %s', async (path, host) => {
  vi.stubEnv('VITE_API_BASE', 'https://quorvel.example');
  vi.stubEnv('VITE_GIPHY_DOMAIN', 'gifs.example');
  vi.stubEnv('VITE_GAME_PICTURES_ORIGIN', 'https://pictures.example');
  const { getForeignHost, getMediaUrl } = await import('./origins.ts');
  expect(getForeignHost(path)).toBe(host);
  if (!host && !path.startsWith('https')) expect(new URL(getMediaUrl(path)).host).toBe('quorvel.example');
});
