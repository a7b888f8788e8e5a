/*
 * Tests dens from the outside, with HTTP requests and hub calls to a real local server filled with
 * demo data. All tests share that server, the same signed-in people and one den, so they depend on
 * their order: visits, likes, access and the saved layout carry over from one test to the next.
 * Each person has a general connection, and two of them also have a room connection that receives
 * what happens inside the den. Where a test expects an event, it starts waiting before the action
 * that causes it, because the event could otherwise arrive unnoticed.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { openRoomHub, type Person, signIn } from '../testPerson.ts';

type RoomClient = Awaited<ReturnType<typeof openRoomHub>>;

let server: LocalServer;
/** Priya is at home. Sam is a friend she has let in, and Ada is a friend she hasn't. */
let priya: Person;
let sam: Person;
let ada: Person;
let home: RoomClient;
let visitor: RoomClient;

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

/**
 * Sends a file as a form. The content type isn't set here, because `fetch` has to add it together
 * with the boundary between the form's parts.
 */
async function upload(person: Person, path: string, name: string, bytes: Uint8Array<ArrayBuffer>) {
  const form = new FormData();
  form.set('file', new File([bytes], name));
  const headers = { Authorization: `Bearer ${person.accessToken}` };
  const answer = await fetch(server.origin + path, { method: 'POST', body: form, headers });
  // A 204 answer has no body, and parsing it as JSON would throw.
  return { status: answer.status, body: answer.status === 204 ? undefined : await answer.json() };
}

/**
 * The visitor asks and gets the id of the request, and the owner then accepts that id over their
 * own connection.
 */
async function letIn(visiting: Person, owner: Person) {
  const { id } = await visiting.hub.invoke('RequestDenEntry', owner.id);
  await owner.hub.invoke('RespondDenEntry', id, true);
}

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [priya, sam, ada] = await Promise.all([
    signIn(server, 'priya'),
    signIn(server, 'sam'),
    signIn(server, 'ada'),
  ]);
  [home, visitor] = await Promise.all([openRoomHub(server, priya), openRoomHub(server, sam)]);
  // This has to come before the visitor joins, because a den only opens to people its owner has
  // let in.
  await letIn(sam, priya);
  await home.hub.invoke('JoinDen', priya.id);
  await visitor.hub.invoke('JoinDen', priya.id);
});
afterAll(() => server.close());

/**
 * A function, because `priya` has no value until `beforeAll` has run.
 */
const den = (path = '') => `/api/dens/${priya.id}${path}`;
const piece = (type: DenItem['type'], x = 0, z = 0): DenItem => ({ type, x, z, rot: 0 });
/**
 * The default den without its furniture, so that a test sees only the items it adds.
 */
const room = (change: Partial<DenLayout> = {}): DenLayout => ({ ...defaultDen(), items: [], ...change });
/**
 * Accepts anything, so tests can also send layouts that the server must refuse.
 */
const save = (layout: unknown) => priya.request('PUT', '/api/dens/me', layout);

test('the furnished dens in the demo data are valid', async () => {
  for (const name of ['maya', 'theo', 'kofi']) {
    const owner = await signIn(server, name);
    const { body: layout } = await owner.request('GET', `/api/dens/${owner.id}`);
    // `validateDen` yields one value for each problem. The name is part of the comparison so that
    // a failure shows which den is wrong.
    expect([name, ...validateDen(layout)]).toEqual([name]);
    await owner.hub.stop();
  }
});

test('only the owner and visitors they let in can see a den, while other friends only see its likes and visits', async () => {
  for (const path of ['', '/photos', '/notes', '/tracks'])
    expect([path, (await ada.request('GET', den(path))).status]).toEqual([path, 403]);
  expect((await ada.request('GET', `/api/rooms/${priya.id}/memories`)).status).toBe(403);
  expect((await ada.request('POST', den('/like'))).status).toBe(403);
  // Two people joined in `beforeAll`, but the owner's own arrival doesn't count as a visit.
  expect((await ada.request('GET', den('/stats'))).body).toEqual({ likes: 0, visits: 1, liked: false });

  expect((await sam.request('POST', den('/like'))).body).toEqual({ likes: 1, visits: 1, liked: true });
  // A second like takes the first one back.
  expect((await sam.request('POST', den('/like'))).body.liked).toBe(false);
});

test('does not count a reconnect as another visit', async () => {
  await visitor.hub.invoke('JoinDen', priya.id);
  expect((await sam.request('GET', den('/stats'))).body.visits).toBe(1);
});

test('everyone in a den sees its new layout, and people stay on seats that still exist', async () => {
  // At x = 40 the sofa is far outside the walls.
  const bad = await save(room({ items: [piece('sofa', 40)] }));
  expect(bad).toEqual({ status: 400, body: { error: 'Some items are outside the room or not allowed.' } });

  const sofa = piece('sofa', 1, 1);
  expect((await save(room({ items: [sofa] }))).status).toBe(200);
  // Sits down on seat 1, which belongs to the sofa.
  await visitor.hub.invoke('MoveAt', 1.5, 1.05, 0, 1, 1);

  const changed = Promise.all([
    home.next('DenChanged'),
    visitor.next('RoomLayout'),
    visitor.next('DoorsChanged'),
  ]);
  const door = { x1: 0, z1: 0, x2: 0, z2: 2, door: true, style: 'wood' } as const;
  // The armchair comes before the sofa, so the seats of the sofa move up by one. The visitor stays
  // on the same cushion, but its number changes from 1 to 2.
  const layout = room({ items: [piece('armchair', -3), sofa], walls: [door] });
  expect((await save(layout)).body).toEqual(layout);
  const [seen, people, doors] = await changed;
  expect(seen).toEqual(layout);
  expect(people.find(({ userId }) => userId === sam.id)?.seat).toBe(2);
  // The new door is the first wall in the list, so its index is 0.
  expect(doors).toEqual([0]);
});

test('a new wall colour does not resend people, tables or doors', async () => {
  const interrupted = vi.fn();
  for (const event of ['RoomLayout', 'RoomTables', 'DoorsChanged'] as const)
    visitor.hub.on(event, interrupted);
  // Starts from the saved layout, so that the colour is the only difference.
  const { body: layout } = await priya.request('GET', den());
  const seen = visitor.next('DenChanged');
  await save({ ...layout, wall: '#123456' });
  expect((await seen).wall).toBe('#123456');
  // A round trip over the same connection. Anything the server sent before its answer has arrived
  // by then, so the check below can't pass just because it ran too early.
  await visitor.hub.invoke('Doors');
  expect(interrupted).not.toHaveBeenCalled();
});

test('does not save a new layout while a game is being played', async () => {
  const layout = room({ items: [piece('gameTable')] });
  await save(layout);
  // The two players take seats 0 and 1 on opposite sides of the table, because the game needs
  // both.
  await home.hub.invoke('MoveAt', 0, -1.2, 0, 0, 2);
  await visitor.hub.invoke('MoveAt', 0, 1.2, 0, 1, 2);
  await home.hub.invoke('SetupTable', 0, 'chess', 'slow', false);
  expect(await save(room())).toMatchObject({
    status: 409,
    body: { error: 'Room changes can’t be saved while a game is being played.' },
  });
  // Ends the game, after which the same layout can be saved.
  await home.hub.invoke('TableResign', 0);
  expect((await save(room())).status).toBe(200);
});

test('hangs photos on the first board with space, or keeps them until there is a board', async () => {
  const { url: imageUrl } = (await upload(sam, '/api/uploads', 'memory.jpg', PNG)).body;
  const add = (caption: string) => sam.request('POST', den('/photos'), { imageUrl, caption });
  const photos = async () => (await sam.request('GET', den('/photos'))).body.photos;

  const huge = Buffer.from(PNG);
  // A PNG file stores its width at byte 16. The file stays tiny but claims to be 64,000,001 pixels
  // wide, which is over the limit at any height.
  huge.writeUInt32BE(64_000_001, 16);
  const { url: freezing } = (await upload(sam, '/api/uploads', 'small.png', huge)).body;
  expect(
    (await sam.request('POST', den('/photos'), { imageUrl: freezing, caption: '' })).body.error,
  ).toContain('maximum 64 megapixels');

  // The flag decides what happens without a board. If it is true, the photo is refused. If it is
  // null, the photo waits for the first board.
  await save(room({ photoBoardInitialized: true }));
  expect((await add('Nowhere')).body.error).toBe('There is no photo board here.');
  await save(room({ photoBoardInitialized: null }));
  expect((await add('Waits')).status).toBe(204);
  expect(await photos()).toMatchObject([{ text: 'Waits', authorId: sam.id, imageUrl }]);

  // Twelve photos fill a board, so the waiting photo has to go to the next one. The padded numbers
  // give each photo a different address.
  const pins = Array.from({ length: 12 }, (_, index) => ({
    imageUrl: `/api/uploads/${String(index).padStart(32, '0')}.png`,
  }));
  const [full, free] = [{ ...piece('photoBoard', -5.81), pins }, piece('photoBoard', 5.81)];
  const saved = (await save(room({ items: [full, free] }))).body;
  expect(saved.items[1].pins).toEqual([{ imageUrl, caption: 'Waits' }]);

  // Photos are listed board by board, so the one on the second board comes last.
  const [mine] = (await photos()).slice(-1);
  // The owner may not change the caption of someone else's photo, but may remove the photo, as the
  // end of this test shows.
  expect((await priya.request('PUT', den(`/photos/${mine.id}`), { caption: 'Mine' })).status).toBe(403);
  const seen = home.next('DenChanged');
  expect((await sam.request('PUT', den(`/photos/${mine.id}`), { caption: 'Hangs' })).status).toBe(204);
  expect((await seen).items[1]?.pins?.[0]?.caption).toBe('Hangs');
  const { photos: inMemories } = (await sam.request('GET', `/api/rooms/${priya.id}/memories`)).body;
  expect(inMemories).toEqual(await photos());
  expect((await priya.request('DELETE', den(`/photos/${mine.id}`))).status).toBe(204);
  // Thirteen photos were hanging, and one was removed.
  expect(await photos()).toHaveLength(12);
});

test('visitors can leave notes and gifts, which they and the owner can remove', async () => {
  const leave = (text: string, gift: string | null) => sam.request('POST', den('/notes'), { text, gift });
  // A note needs text or a gift, and spaces don't count as text. The gift has to be one that the
  // server offers.
  expect((await leave('  ', null)).status).toBe(400);
  expect((await leave('', '💣')).status).toBe(400);
  const notified = home.next('NotesChanged');
  await leave('Lovely', null);
  await notified;
  await leave('', '🍪');
  const { notes, canModerate } = (await priya.request('GET', den('/notes'))).body;
  expect(canModerate).toBe(true);
  // Newest first, so the gift comes before the text that was left earlier.
  expect(notes).toMatchObject([
    { text: '', gift: '🍪', authorName: 'Sam', mine: false },
    { text: 'Lovely', gift: null },
  ]);
  // The owner removes a visitor's note, and then the visitor removes their own.
  expect((await priya.request('DELETE', den(`/notes/${notes[0].id}`))).status).toBe(204);
  expect((await sam.request('DELETE', den(`/notes/${notes[1].id}`))).status).toBe(204);

  await sam.request('POST', `/api/rooms/${priya.id}/memories`, { text: 'For the panel' });
  const memories = (await priya.request('GET', `/api/rooms/${priya.id}/memories`)).body;
  expect(memories.notes).toMatchObject([{ text: 'For the panel', authorId: sam.id }]);
  expect(
    (await priya.request('DELETE', `/api/rooms/${priya.id}/memories/${memories.notes[0].id}`)).status,
  ).toBe(204);
});

test('checks the name, content and dimensions of uploaded pictures', async () => {
  // The name says JPEG and the bytes say PNG. The upload is accepted and reported as PNG, so the
  // type comes from the content. Capital letters in the ending don't matter.
  const picture = await upload(priya, '/api/dens/me/wall-art', 'Lake.JPEG', PNG);
  expect(picture.body).toMatchObject({ type: 'image/png', size: PNG.length });
  const frame = { ...piece('wallArt', 0, -5.8), imageUrl: picture.body.url };
  expect((await save(room({ items: [frame] }))).status).toBe(200);

  const huge = Buffer.from(PNG);
  huge.writeUInt32BE(64_000_001, 16);
  // Each file fails a different check: the ending of its name, its content, and its dimensions.
  // `Promise.all` keeps the order, so the errors can be compared as a list.
  const refusals = await Promise.all([
    upload(priya, '/api/dens/me/wall-art', 'lake.gif', PNG),
    upload(priya, '/api/dens/me/wall-art', 'lake.png', Buffer.from('<svg onload="alert(1)">')),
    upload(priya, '/api/dens/me/wall-art', 'lake.png', huge),
  ]);
  expect(refusals.map(({ body }) => body.error)).toEqual([
    'Choose a JPEG, PNG or WebP image up to 100 MB.',
    "That file isn't an image.",
    'Image dimensions are too large (maximum 64 megapixels).',
  ]);
});

test('the bot plays songs and uploaded tracks for people in the den, but no links to other sites', async () => {
  // Nobody has joined the voice chat yet, and music can't be started without that.
  await expect(priya.hub.invoke('DenMusicPlay', 'Slow Tide')).rejects.toThrow('Join your own room');
  // Ogg files start with `OggS`. The upload is accepted although the rest isn't audio, while the
  // same bytes are refused under an MP3 name.
  const track = Buffer.from('OggS and then some');
  expect((await upload(priya, '/api/dens/me/tracks', 'Ten Past Two.ogg', track)).status).toBe(204);
  expect((await upload(priya, '/api/dens/me/tracks', 'page.mp3', track)).status).toBe(400);
  expect((await sam.request('GET', den('/tracks'))).body).toEqual([{ title: 'Ten Past Two' }]);

  await Promise.all([priya, sam].map(({ hub }) => hub.invoke('JoinVoice', priya.id)));
  const received = priya.next('MusicStateChanged');
  // Tracks are played by their position in the list. Nothing else is playing, so this one starts
  // at once and the queue stays empty.
  await sam.hub.invoke('DenMusicPlayTrack', 0);
  expect(await received).toMatchObject({
    channelId: priya.id,
    current: { title: 'Ten Past Two' },
    queue: [],
  });
  const queued = sam.next('MusicStateChanged');
  // The uploaded track is still playing, so this song has to wait in the queue.
  await sam.hub.invoke('DenMusicPlay', 'Re: Stacks');
  expect((await queued).queue).toMatchObject([{ title: 'Re: Stacks', requestedBy: sam.id }]);

  const failed = sam.next('MusicError');
  // The call itself succeeds, and the refusal arrives as a `MusicError` event.
  await sam.hub.invoke('DenMusicPlay', 'http://192.168.0.1/admin');
  expect(await failed).toMatchObject({ channelId: priya.id });
  expect((await priya.request('DELETE', '/api/dens/me/tracks/0')).status).toBe(204);
  // The list is empty now, so position 0 no longer leads to a track.
  await expect(sam.hub.invoke('DenMusicPlayTrack', 0)).rejects.toThrow('has been removed');
});

test('using a room link makes the visitor and the owner friends', async () => {
  const luca = await signIn(server, 'luca');
  const { token } = (await sam.request('POST', '/api/dens/me/invite-link')).body;
  // Waits on the owner's connection, because the owner should hear about the new friend without
  // asking.
  const notified = sam.next('FriendsChanged');
  expect((await luca.request('POST', '/api/dens/join-link', { token })).body).toEqual({
    ownerId: sam.id,
    ownerName: 'Sam',
  });
  await notified;
  expect((await sam.request('GET', '/api/friends')).body.some(({ id }: Person) => id === luca.id)).toBe(true);
  expect((await luca.request('POST', '/api/dens/join-link', { token: 'made-up' })).status).toBe(404);
  await luca.hub.stop();
});

test('removing a visitor from a den also removes them from its voice chat', async () => {
  await sam.hub.invoke('JoinVoice', priya.id);
  const out = sam.next('VoiceMoved');
  // Sent over the owner's room connection, while the visitor's general connection is the one that
  // gets moved out of the voice chat.
  await home.hub.invoke('RemoveFromRoom', sam.id);
  expect(await out).toEqual({ channelId: priya.id });
  // Removal also takes away the permission to enter, so the visitor would have to ask again. A
  // test added after this one can't count on that access.
  await expect(sam.hub.invoke('JoinVoice', priya.id)).rejects.toThrow('let you in');
});
