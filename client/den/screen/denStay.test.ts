// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import type { LoungeSession } from '#rooms/session/loungeSession.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { type Person, signIn } from '../../../localserver/testPerson.ts';
import type { DenStay } from './denStay.ts';

let server: LocalServer;
/** Priya's, on the page; and her other window. */
let stay: DenStay;
/**
 * The page's connection to the room, through which `stay` hears of changes.
 */
let session: LoungeSession;
/**
 * The same owner signed in a second time, so what she saves here reaches the page only through the
 * server.
 */
let elsewhere: Person;

// The modules are imported after `openPage` and the login comes before the stay, so the den is
// loaded with the page and the account in place. Each test starts with its own server and a den
// that has arrived.
beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  elsewhere = await signIn(server, 'priya');
  openPage(server);
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('priya', DEMO_PASSWORD);
  const { createDenStay } = await import('./denStay.ts');
  stay = createDenStay(elsewhere.id);
  stay.start();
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
  // Before `start`, so that the first join is heard too; each join loads the den and photos again
  // and raises both version counts.
  stay.follow(session);
  await session.start();
});
afterEach(async () => {
  await session.stop();
  await closePage(server);
});

const now = () => stay.useState.getState();
/**
 * The wall colour marks which version of the den a test is looking at.
 */
const painted = (wall: string): DenLayout => ({ ...defaultDen(), wall });
const paintElsewhere = (wall: string) => elsewhere.ask('PUT', '/api/dens/me', painted(wall));
/**
 * Replaces the whole working copy and saves it. The promise resolves even when saving fails, so
 * tests read `saveError` instead of catching.
 */
const decorate = (den: DenLayout) => {
  stay.decorate();
  stay.change(den);
  return stay.saveDraft();
};

test('what is saved is shown, and what cannot be saved stays with its reason', async () => {
  // At x 40 the sofa fails `validateDen`, so `saveDraft` returns before any request is made.
  await decorate({ ...defaultDen(), items: [{ type: 'sofa', x: 40, z: 0, rot: 0 }] });
  expect(now()).toMatchObject({ saveError: 'Some items are outside the room or not allowed.' });

  intercept('/api/dens/me', async () => Response.json({ error: 'Not now.' }, { status: 409 }));
  await decorate(painted('#111111'));
  expect(now()).toMatchObject({ saveError: 'Not now.', isSaving: false, draft: { wall: '#111111' } });
  // Ends the interception. The draft is still there after the 409, so the same one can be saved
  // without decorating again.
  vi.unstubAllGlobals();
  await stay.saveDraft();
  expect(now()).toMatchObject({ saveError: '', draft: null, den: { wall: '#111111' } });
});

test('the last to save wins, however late the answers come', async () => {
  // Releases for the answers held back: the server has saved by then, but the page does not know
  // it yet.
  const held: (() => void)[] = [];
  intercept('/api/dens/me', async send => {
    const answer = await send();
    await new Promise<void>(resolve => held.push(resolve));
    return answer;
  });
  const saved = decorate(painted('#111111'));
  // The room tells of the first save while its answer is still held. `save` keeps that den in
  // `heard`, which is how it later recognises its answer as old.
  await vi.waitFor(() => expect(now().den?.wall).toBe('#111111'));
  vi.unstubAllGlobals();
  await paintElsewhere('#222222');
  await vi.waitFor(() => expect(now().den?.wall).toBe('#222222'));
  // The late answer carries #111111, which equals a den already heard, so it is not shown and
  // #222222 stays. Without that check the wall would turn back.
  held[0]?.();
  await saved;
  expect(now()).toMatchObject({ draft: null, den: { wall: '#222222' } });
});

test('a photo that a visitor takes while the owner decorates still hangs there after the save', async () => {
  const sam = await signIn(server, 'sam');
  // Sam asks to enter and the owner lets him in, by the id of his request, before he hangs a
  // photo.
  const { id } = await sam.hub.invoke('RequestDenEntry', elsewhere.id);
  await elsewhere.hub.invoke('RespondDenEntry', id, true);
  const form = new FormData();
  const png =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
  form.set('file', new File([Buffer.from(png, 'base64')], 'us.png', { type: 'image/png' }));
  const headers = { Authorization: `Bearer ${sam.accessToken}` };
  const upload = await fetch(`${server.origin}/api/uploads`, { method: 'POST', body: form, headers });
  const { url: imageUrl } = await upload.json();

  // Decorating begins before the photo exists, so neither the draft nor the den it was made from
  // contains it. `mergePhotos` adds it on saving because only the current den has it.
  stay.decorate();
  await sam.ask('POST', `/api/dens/${elsewhere.id}/photos`, { imageUrl, caption: 'Us' });
  // The merge works from the den the page knows, so the photo must have arrived before the save.
  await vi.waitFor(() => expect(JSON.stringify(now().den)).toContain(imageUrl));
  await stay.saveDraft();
  // Asks the server, since the page could show a photo that the save had dropped.
  expect(JSON.stringify((await elsewhere.ask('GET', `/api/dens/${elsewhere.id}`)).body)).toContain(imageUrl);
  await sam.hub.stop();
});

test('whatever changes while the connection is away is there when it is back', async () => {
  // Read first rather than taken as 0, because the join in the setup may have raised them already.
  const { notesVersion, tracksVersion } = now();
  server.hangUp();
  await paintElsewhere('#333333');
  // Longer than the usual wait, as the connection has to come back first. The change itself was
  // missed, and the new join loads it.
  await vi.waitFor(() => expect(now().den?.wall).toBe('#333333'), 5_000);
  expect(now()).toMatchObject({ notesVersion: notesVersion + 1, tracksVersion: tracksVersion + 1 });
});

test('photos are moved on their board for everybody', async () => {
  const pins = ['a', 'b', 'c'].map(letter => ({ imageUrl: `/api/uploads/${letter.repeat(32)}.png` }));
  await elsewhere.ask('PUT', '/api/dens/me', {
    ...defaultDen(),
    items: [{ type: 'photoBoard', x: -5.81, z: 0, rot: 1, pins }],
  });
  // `movePhoto` works on the den the page has, so the board must be there as item 0.
  await vi.waitFor(() => expect(now().den?.items).toHaveLength(1));
  await stay.movePhoto(0, { from: 0, to: 2 });
  const { body } = await elsewhere.ask('GET', `/api/dens/${elsewhere.id}`);
  // Moving from 0 to 2 takes the first pin out and puts it last: a, b, c becomes b, c, a.
  expect(body.items[0].pins).toEqual([pins[1], pins[2], pins[0]]);
  expect(now().den).toEqual(body);
});
