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
let elsewhere: Person;

beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  elsewhere = await signIn(server, 'priya');
  openPage(server);
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('priya', DEMO_PASSWORD);
  const { createDenSession } = await import('./denSession.ts');
  denSession = createDenSession(elsewhere.id);
  denSession.start();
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
  denSession.followRoom(session);
  await session.start();
});
afterEach(async () => {
  await session.stop();
  await closePage(server);
});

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

  intercept('/api/dens/me', async () => Response.json({ error: 'Not now.' }, { status: 409 }));
  await decorate(painted('#111111'));
  expect(now()).toMatchObject({ saveError: 'Not now.', isSaving: false, draft: { wall: '#111111' } });
  vi.unstubAllGlobals();
  await denSession.saveDraft();
  expect(now()).toMatchObject({ saveError: '', draft: null, den: { wall: '#111111' } });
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
  expect(save).toHaveBeenCalledOnce();
  end();
});

test('the last save wins, however late the responses arrive', async () => {
  const held: (() => void)[] = [];
  intercept('/api/dens/me', async send => {
    const answer = await send();
    await new Promise<void>(resolve => held.push(resolve));
    return answer;
  });
  const saved = decorate(painted('#111111'));
  await vi.waitFor(() => expect(now().den?.wall).toBe('#111111'));
  vi.unstubAllGlobals();
  await paintElsewhere('#222222');
  await vi.waitFor(() => expect(now().den?.wall).toBe('#222222'));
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

  denSession.decorate();
  denSession.change({ ...(now().den ?? defaultDen()), wall: '#222222' });
  await sam.request('DELETE', `${album}/${older.replace(/^.*\/|\.\w+$/g, '')}`);
  const newer = await pin();
  await vi.waitFor(() => expect(photos()).toEqual([newer]));
  await denSession.saveDraft();
  expect(now()).toMatchObject({ draft: null, den: { wall: '#222222' } });
  expect(photos()).toEqual([newer]);
});

test('loads everything that changed while offline', async () => {
  const { notesVersion, tracksVersion } = now();
  server.hangUp();
  await paintElsewhere('#333333');
  const newest = { notesVersion: notesVersion + 1, tracksVersion: tracksVersion + 1 };
  await vi.waitFor(() => expect(now()).toMatchObject({ den: { wall: '#333333' }, ...newest }));
});

test('moves photos on their board for everyone', async () => {
  const pins = ['a', 'b', 'c'].map(letter => ({ imageUrl: `/api/uploads/${letter.repeat(32)}.png` }));
  await elsewhere.request('PUT', '/api/dens/me', {
    ...defaultDen(),
    items: [{ type: 'photoBoard', x: -5.81, z: 0, rot: 1, pins }],
  });
  await vi.waitFor(() => expect(now().den?.items).toHaveLength(1));
  await denSession.movePhoto(0, { from: 0, to: 2 });
  const { body } = await elsewhere.request('GET', `/api/dens/${elsewhere.id}`);
  expect(body.items[0].pins).toEqual([pins[1], pins[2], pins[0]]);
  expect(now().den).toEqual(body);
});
