/*
 * Checks how artwork for games is looked up, cached and repaired, with the two server requests
 * replaced by mocks. The caches are module-level maps, so each test imports the module anew after
 * `resetModules` and starts with empty ones. The counts of mock calls show when a cached answer
 * was used.
 */
import { beforeEach, expect, test, vi } from 'vitest';

const gameArt = vi.fn();
const gameDetails = vi.fn();
// Vitest moves this call above the constants. That works because the factory runs only at a test's
// dynamic import; a static import would run it before `gameArt` exists.
vi.mock('./gameApi.ts', () => ({ gameApi: { gameArt, gameDetails } }));

beforeEach(() => {
  vi.useRealTimers();
  vi.resetModules();
  gameArt.mockReset();
  gameDetails.mockReset();
  vi.spyOn(console, 'warn').mockReturnValue();
});

const HOUR_MS = 3_600_000;
const headerOf = (appId: number) => expect.stringMatching(`/steam/apps/${appId}/header.jpg$`);

test('has artwork for well-known games without a request, however their names are written', async () => {
  const art = await import('./gameArt.ts');
  const names = ['counter strike 2', 'MINECRAFT', ' Paper Harbor '];
  await art.resolveGameArt('counter strike 2');
  await art.resolveGameArt('minecraft');
  expect(gameArt).not.toHaveBeenCalled();
  expect(names.map(art.gameArtFor)).toEqual([
    { color: '#f0a500', image: headerOf(730), fit: 'cover' },
    {
      color: '#5d9c4b',
      image: expect.stringContaining('Minecraft-creeper-face.svg?width=256'),
      fit: 'contain',
    },
    { color: art.gameArtFor('Paper Harbor').color, image: null, fit: 'contain' },
  ]);
  // The hash goes 97, then 97 * 31 + 98 = 3,105, then 3,105 * 31 + 99 = 96,354, and 96,354 % 360
  // is 234.
  expect(art.gameArtFor('abc').color).toBe('hsl(234 55% 52%)');
});

test('shares one request for a game, and repeats it within a day only if nothing was found', async () => {
  vi.useFakeTimers();
  const art = await import('./gameArt.ts');
  gameArt.mockResolvedValue({ appId: 77, image: 'https://pictures.example/harbor.jpg' });
  // Both spellings give the key `paperharbor`, so the second call joins the running request.
  await Promise.all([art.resolveGameArt('Paper Harbor'), art.resolveGameArt(' paper harbor')]);
  vi.advanceTimersByTime(23 * HOUR_MS);
  await art.resolveGameArt('Paper Harbor');
  expect(gameArt).toHaveBeenCalledTimes(1);
  expect(art.gameArtFor('Paper Harbor')).toMatchObject({ image: 'https://pictures.example/harbor.jpg' });

  // Without an app id the picture is ignored, and the answer stays fresh for only 5 minutes.
  gameArt.mockResolvedValue({ appId: null, image: 'https://pictures.example/moth.jpg' });
  await art.resolveGameArt('Moth Hotel');
  await art.resolveGameArt('Moth Hotel');
  expect(gameArt).toHaveBeenCalledTimes(2);
  expect(art.gameArtFor('Moth Hotel').image).toBeNull();
  // Six minutes, just past that limit.
  vi.advanceTimersByTime(HOUR_MS / 10);
  gameArt.mockRejectedValue(new Error('down'));
  expect(await art.resolveGameArt('Moth Hotel')).toBe(false);
  // A failed request saves nothing, so this call sends another one, the fourth.
  await art.resolveGameArt('Moth Hotel');
  expect(gameArt).toHaveBeenCalledTimes(4);
});

test('replaces a picture that cannot be loaded, but only once', async () => {
  const art = await import('./gameArt.ts');
  const { image } = art.gameArtFor('Portal 2');
  gameDetails.mockResolvedValue({ headerImage: 'https://pictures.example/new.jpg' });
  expect(await art.repairGameArt('Portal 2', image ?? '')).toBe(true);
  expect(art.gameArtFor('Portal 2').image).toBe('https://pictures.example/new.jpg');
  // The saved replacement is itself the broken picture, so this resolves to false without a
  // request. The next call has no app id to ask with.
  expect(await art.repairGameArt('Portal 2', 'https://pictures.example/new.jpg')).toBe(false);
  expect(await art.repairGameArt('Nobody knows it', 'x')).toBe(false);
  expect(gameDetails).toHaveBeenCalledTimes(1);
});

test('ignores a picture URL that would run a script', async () => {
  const art = await import('./gameArt.ts');
  const { useGameDetails } = await import('./gameDetails.ts');
  // `open` hands the picture to the cache, which registered itself on import. The URL is filtered
  // only when it is read, and the store's header for app 88 takes its place.
  useGameDetails.getState().open('Moth Hotel', 88, 'javascript:alert(1)');
  expect(art.steamAppIdFor('moth hotel')).toBe(88);
  expect(art.gameArtFor('Moth Hotel').image).toEqual(headerOf(88));
});
