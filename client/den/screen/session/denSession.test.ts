// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import type { LoungeSession } from '#rooms/session/loungeSession.ts';
import { getPhotoPins } from '#rules/den/photoBoards.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { DEMO_PASSWORD } from '../../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../../localserver/server.ts';
import { type Person, signIn } from '../../../../localserver/testPerson.ts';
import type { DenSession } from './denSession.ts';

let server: LocalServer;
/** Priya's den on this page. `elsewhere` is her other window. */
let denSession: DenSession;
let session: LoungeSession;
/**
 * Signed in with the same account, but its requests go around `denSession`. The page learns of
 * them only through the room's events or by loading again.
 */
let elsewhere: Person;

// The page is opened before the session modules are imported, and login comes before `start`,
// which sends its requests at once. `denSession.ts` is imported above only as a type, so nothing
// loads it earlier.
beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  elsewhere = await signIn(server, 'priya');
  openPage(server);
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('priya', DEMO_PASSWORD);
  const { createDenSession } = await import('./denSession.ts');
  denSession = createDenSession(elsewhere.id);
  denSession.start();
  // `start` gives no promise for its requests, so the state has to be polled. Until the den is
  // there, a draft would begin from null.
  await vi.waitFor(() => expect(now().den).not.toBeNull());

  const { createLoungeSession } = await import('#rooms/session/createLoungeSession.ts');
  const nothing = () => undefined;
  const { id } = elsewhere;
  session = createLoungeSession({
    channelId: id,
    userId: id,
    joinMethod: 'JoinDen',
    status: nothing,
    count: nothing,
    exit: nothing,
  });
  // Subscribed before the session starts, so the first join isn't missed. A join loads the den and
  // photos again and raises both version counters.
  denSession.followRoom(session);
  await session.start();
});
afterEach(async () => {
  await session.stop();
  await closePage(server);
});

/**
 * Zustand replaces the state object on each update, so call this inside the `waitFor` callbacks: a
 * result kept from before would never change.
 */
const now = () => denSession.useDenSessionState.getState();
const painted = (wall: string): DenLayout => ({ ...defaultDen(), wall });
const paintElsewhere = (wall: string) => elsewhere.request('PUT', '/api/dens/me', painted(wall));
const decorate = (den: DenLayout) => {
  denSession.decorate();
  denSession.change(den);
  return denSession.saveDraft();
};

test('keeps the draft and shows the reason if saving fails, and shows the saved den otherwise', async () => {
  await decorate({ ...defaultDen(), items: [{ type: 'sofa', x: 40, z: 0, rot: 0 }] });
  expect(now()).toMatchObject({ saveError: 'Some items are outside the room or not allowed.' });
  await decorate({ ...defaultDen(), items: [{ type: 'wallLabel', x: 0, z: -2, rot: 0, text: ' ' }] });
  expect(now().saveError).toMatch('A wall label is empty.');

  // This handler never calls `send`, so the server keeps its den, and the reason in the 409 body
  // has to show up in `saveError`.
  intercept('/api/dens/me', async () => Response.json({ error: 'Not now.' }, { status: 409 }));
  await decorate(painted('#111111'));
  expect(now()).toMatchObject({ saveError: 'Not now.', isSaving: false, draft: { wall: '#111111' } });
  // Ends the interception. The next save follows without `decorate` or `change`, so it can store
  // '#111111' only if the failed save left the draft in place.
  vi.unstubAllGlobals();
  await denSession.saveDraft();
  expect(now()).toMatchObject({ saveError: '', draft: null, den: { wall: '#111111' } });
});

test('saving a den keeps everything that its owner did not change, whatever wrote it', async () => {
  const place = { x: 1, z: 2, rot: 1 } as const;
  const imageUrl = `/api/uploads/${'a'.repeat(32)}_${'b'.repeat(32)}.webp`;
  const imageCrop = { fit: 'cover', zoom: 2.5, x: -1, y: 0.25 } as const;
  // Mixes nulls, such as `wall: null`, with fields left out, as in the third window. `toEqual`
  // tells null from a missing field, so a null lost on the way fails the test.
  const den: DenLayout = {
    ...{ preset: 'cafe', wall: '#ABCDEF', floor: '#123456', mood: 'night', view: 'sea', weather: 'snow' },
    ...{ photoBoardInitialized: null, size: 14, tvColor: '#111111', windowPlantPotColor: '#222222' },
    ...{ floorStyle: 'marble', wallStyle: 'brick', ceilingStyle: 'wood', ceilingColor: '#333333' },
    windows: [
      { x: 3.5, w: 1.2, wall: 'N' },
      { x: -3, w: 3.2, wall: null },
      { x: 2, w: 2.2 },
    ],
    pendant: { x: 6.9, z: -6.9, hidden: true, brightness: 0.2 },
    walls: [
      { x1: 0, z1: 0, x2: 0, z2: 2.5, door: true, style: 'glass', color: '#444444', doorColor: '#555555' },
      { x1: -7, z1: 1, x2: 7, z2: 1, door: false, style: null },
    ],
    tv: { x: 6.85, z: 1.5, rot: 3 },
    items: [
      { ...place, type: 'bed', cushionColor: '#666666', accentColor: '#777777', frameColor: '#888888' },
      { ...place, type: 'plant', color: null, potColor: '#999999' },
      { ...place, type: 'poster', heightOffset: -1.3, imageUrl, imageCrop },
      { ...place, type: 'photoBoard', pins: [{ imageUrl, caption: 'Us', imageCrop }, { imageUrl }] },
      { ...place, type: 'wallLabel', text: ' Soup ', textColor: '#aaaaaa' },
      { ...place, type: 'arcade', variant: 'maze' },
      { ...place, type: 'figTree', planted: '2026-02-28' },
      { ...place, type: 'fishTank', variant: 'jelly', brightness: 3 },
      { ...place, type: 'trophyCase', slots: [null, { prop: 'card', label: 'Holo', imageUrl, imageCrop }] },
    ],
  };
  expect((await elsewhere.request('PUT', '/api/dens/me', den)).status).toBe(200);
  // The room's event has to arrive first: `decorate` begins from the den shown, which would
  // otherwise still be the earlier one.
  await vi.waitFor(() => expect(now().den).toEqual(den));
  await decorate({ ...den, wall: '#000000' });
  const { body } = await elsewhere.request('GET', `/api/dens/${elsewhere.id}`);
  expect(body).toEqual({ ...den, wall: '#000000' });
});

test('saves a den with pieces from a newer version, and lets the server check them', async () => {
  const newer = { ...defaultDen(), items: [{ type: 'hologram', x: 0, z: 0, rot: 0 }], floorStyle: 'lava' };
  intercept(`/api/dens/${elsewhere.id}`, async () => Response.json(newer));
  const save = intercept('/api/dens/me', async () => Response.json({ ...newer, wall: '#111111' }));
  await session.stop();
  const { createDenSession } = await import('./denSession.ts');
  denSession = createDenSession(elsewhere.id);
  const end = denSession.start();
  await vi.waitFor(() => expect(now().den).not.toBeNull());
  await decorate({ ...(now().den ?? defaultDen()), wall: '#111111' });
  expect(now()).toMatchObject({ saveError: '', den: { ...newer, wall: '#111111' } });
  // An empty `saveError` alone wouldn't show that anything was sent. The call proves that the
  // unknown pieces didn't stop the save on the page.
  expect(save).toHaveBeenCalledOnce();
  end();
});

test('the last save wins, however late the responses arrive', async () => {
  const held: (() => void)[] = [];
  intercept('/api/dens/me', async send => {
    // The server handles the save at once. Only its answer is kept back, until the test calls the
    // stored `resolve`.
    const answer = await send();
    await new Promise<void>(resolve => held.push(resolve));
    return answer;
  });
  const saved = decorate(painted('#111111'));
  await vi.waitFor(() => expect(now().den?.wall).toBe('#111111'));
  vi.unstubAllGlobals();
  await paintElsewhere('#222222');
  await vi.waitFor(() => expect(now().den?.wall).toBe('#222222'));
  // Releases the outdated answer with '#111111'. The `DenChanged` events have called
  // `startDenLoad` since, so `saveDen` finds its request no longer the latest and drops the
  // answer: the wall stays '#222222'.
  held[0]?.();
  await saved;
  expect(now()).toMatchObject({ draft: null, den: { wall: '#222222' } });
});

test('saving keeps photos that friends pinned in the meantime, and does not restore those that they removed', async () => {
  const sam = await signIn(server, 'sam');
  const { id } = await sam.hub.invoke('RequestDenEntry', elsewhere.id);
  await elsewhere.hub.invoke('RespondDenEntry', id, true);
  const png =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
  const album = `/api/dens/${elsewhere.id}/photos`;
  const pin = async (): Promise<string> => {
    const form = new FormData();
    form.set('file', new File([Buffer.from(png, 'base64')], 'us.png', { type: 'image/png' }));
    const headers = { Authorization: `Bearer ${sam.accessToken}` };
    const upload = await fetch(`${server.origin}/api/uploads`, { method: 'POST', body: form, headers });
    const { url: imageUrl } = await upload.json();
    await sam.request('POST', album, { imageUrl, caption: 'Us' });
    return imageUrl;
  };
  const photos = () => getPhotoPins(now().den ?? defaultDen()).map(({ imageUrl }) => imageUrl);
  const older = await pin();
  await vi.waitFor(() => expect(photos()).toEqual([older]));

  // The draft is made while the den's only photo is `older`, and it keeps that photo through the
  // two changes that follow.
  denSession.decorate();
  denSession.change({ ...(now().den ?? defaultDen()), wall: '#222222' });
  // The path needs the bare file name: '/api/uploads/abc.png' becomes 'abc'.
  await sam.request('DELETE', `${album}/${older.replace(/^.*\/|\.\w+$/g, '')}`);
  const newer = await pin();
  await vi.waitFor(() => expect(photos()).toEqual([newer]));
  // Writing the draft as it stands would bring back `older` and lose `newer`, so the photos have
  // to be merged.
  await denSession.saveDraft();
  expect(now()).toMatchObject({ draft: null, den: { wall: '#222222' } });
  expect(photos()).toEqual([newer]);
});

test('loads everything that changed while offline', async () => {
  const { notesVersion, tracksVersion } = now();
  // The den is painted while the connection is down, so its event is missed and only the loading
  // after the next join can bring '#333333'.
  server.hangUp();
  await paintElsewhere('#333333');
  // Each join raises both counters by one. They are awaited together with the den because its
  // request ends later than they change.
  const newest = { notesVersion: notesVersion + 1, tracksVersion: tracksVersion + 1 };
  await vi.waitFor(() => expect(now()).toMatchObject({ den: { wall: '#333333' }, ...newest }));
});

test('moves photos on their board for everyone', async () => {
  const pins = ['a', 'b', 'c'].map(letter => ({ imageUrl: `/api/uploads/${letter.repeat(32)}.png` }));
  await elsewhere.request('PUT', '/api/dens/me', {
    ...defaultDen(),
    items: [{ type: 'photoBoard', x: -5.81, z: 0, rot: 1, pins }],
  });
  // `movePhoto` works on the den shown and moves nothing if the item at that index has no pins, so
  // the new board has to arrive first.
  await vi.waitFor(() => expect(now().den?.items).toHaveLength(1));
  // Taking the first of [a, b, c] to index 2 gives [b, c, a]. This saves directly, without a
  // draft.
  await denSession.movePhoto(0, { from: 0, to: 2 });
  const { body } = await elsewhere.request('GET', `/api/dens/${elsewhere.id}`);
  expect(body.items[0].pins).toEqual([pins[1], pins[2], pins[0]]);
  expect(now().den).toEqual(body);
});
