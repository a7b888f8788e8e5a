/*
 * Runs the meshes of Ada, Ben and Cleo in one real browser page and checks that they connect,
 * renegotiate and recover. A script sets up the seats and passes each signal to the addressee's
 * mesh after 5 ms, unless `held` collects it. The tests run code in the page through `evaluate`
 * and read the results back. They share the page and its links, so their order matters: later ones
 * rely on connections made earlier, and some near the end rename or close links for good.
 */
import { expect, test } from 'vitest';
import type { SignalPayload } from '#contract/voice/calls.ts';
import { openRealPage } from '../../../tools/realPage.ts';
import type { PeerMesh } from './meshTypes.ts';

/** Several meshes on one real page. The test controls the messages between them. */

type Post = { readonly from: string; readonly to: string; readonly payload: SignalPayload };
type Seat = {
  readonly mesh: PeerMesh;
  /** Every reported link state, such as `ben connected`. */
  readonly states: string[];
  /**
   * Each track that arrived, as peer, kind and stream id, such as `ada video` followed by the id.
   */
  readonly received: string[];
  /** The audio element that plays each peer's voice. */
  readonly speakers: Record<string, HTMLAudioElement>;
  readonly rebuilt: string[];
};

declare const seats: Record<string, Seat>;
declare const sent: Post[];
/** Messages that the test is holding back. */
declare let held: Post[] | null;
declare const mic: MediaStream;
declare const camera: MediaStream;

/**
 * Payloads go through JSON, so the receiving mesh gets plain data and not the sender's own
 * objects. A message to someone without a seat is recorded in `sent` and otherwise vanishes, which
 * the last test uses for a peer that never answers.
 */
const real = openRealPage(`
  import { createPeerMesh } from '/voice/mesh/peerMesh.ts';
  window.sent = [];
  window.seats = {};
  window.mic = await navigator.mediaDevices.getUserMedia({ audio: true });
  window.camera = await navigator.mediaDevices.getUserMedia({ video: true });
  for (const id of ['ada', 'ben', 'cleo']) {
    const seat = { states: [], received: [], speakers: {}, rebuilt: [] };
    seat.mesh = createPeerMesh({
      tag: id,
      myId: () => id,
      send(to, payload) {
        const post = { from: id, to, payload: JSON.parse(JSON.stringify(payload)) };
        sent.push(post);
        if (window.held) window.held.push(post);
        else setTimeout(() => seats[to]?.mesh.signal(id, post.payload), 5);
      },
      onLink: (peer, state) => seat.states.push(peer + ' ' + state),
      onGiveUp: () => undefined,
      onRebuilt: peer => seat.rebuilt.push(peer),
      onTrack(peer, track, stream) {
        seat.received.push(peer + ' ' + track.kind + ' ' + stream.id);
        if (track.kind !== 'audio') return;
        seat.speakers[peer] ??= new Audio();
        seat.speakers[peer].srcObject = stream;
        void seat.speakers[peer].play();
      },
    });
    seat.mesh.open();
    seat.mesh.setTrack('mic', window.mic.getAudioTracks()[0], window.mic);
    window.seats[id] = seat;
  }
`);

/** Returns true if the first person can hear the second. The fake microphone beeps every second. */
const hears = (id: string, peer: string) =>
  real.page.evaluate(
    async ([one = '', other = '']) => {
      const voice = seats[one]?.speakers[other]?.srcObject;
      if (!(voice instanceof MediaStream)) return false;
      const context = new AudioContext();
      const meter = context.createAnalyser();
      context.createMediaStreamSource(voice).connect(meter);
      const samples = new Float32Array(2048);
      let loudest = 0;
      // At most 50 checks of 40 ms, so about two seconds, which spans at least one beep. It stops
      // early at the first sample of 0.01 or more.
      for (let check = 0; check < 50 && loudest < 0.01; check += 1) {
        await new Promise(resolve => setTimeout(resolve, 40));
        meter.getFloatTimeDomainData(samples);
        loudest = Math.max(loudest, ...samples);
      }
      await context.close();
      return loudest >= 0.01;
    },
    [id, peer],
  );

async function hearEachOther(id: string, peer: string) {
  await expect.poll(() => hears(id, peer)).toBe(true);
  await expect.poll(() => hears(peer, id)).toBe(true);
}

test('merges links that both sides start at the same time, and carries sound both ways', async () => {
  await real.page.evaluate(() => {
    for (const [id, { mesh }] of Object.entries(seats)) {
      // Everyone adds everyone else, so in each pair both sides offer and the offers collide.
      for (const peer of Object.keys(seats)) if (peer !== id) mesh.add(peer);
    }
  });
  await hearEachOther('ada', 'ben');
  await hearEachOther('cleo', 'ada');
  await hearEachOther('ben', 'cleo');
  expect(
    await real.page.evaluate(() =>
      seats.ada?.received.map(entry => entry.split(' ').slice(0, 2).join(' ')).sort(),
    ),
  ).toEqual(['ben audio', 'cleo audio']);
  // The polite side of each pair has replaced its connection, because one in forty connections that roll back their first
  // offer stays silent for a long time.
  expect(
    await real.page.evaluate(() => Object.values(seats).map(({ rebuilt }) => [...rebuilt].sort())),
  ).toEqual([[], ['ada'], ['ada', 'ben']]);
});

test('a camera that is turned on again needs no new offer', async () => {
  /** Turns Ada's camera on or off. Returns the number of descriptions sent so far, once no more follow. */
  const countDescriptions = (isOn: boolean) =>
    real.page.evaluate(async on => {
      const [track] = camera.getVideoTracks();
      seats.ada?.mesh.setTrack('camera', on && track ? track : null, camera);
      const count = () => sent.filter(({ payload }) => 'description' in payload).length;
      let sentCount: number;
      do {
        sentCount = count();
        await new Promise(resolve => setTimeout(resolve, 500));
      } while (count() > sentCount);
      return sentCount;
    }, isOn);
  // Turning the camera on for the first time needs a new sender and so an exchange of
  // descriptions. Off and on again only swaps the sender's track, so the count has to stay the
  // same.
  const sentCount = await countDescriptions(true);
  expect(await real.page.evaluate(() => seats.ben?.received)).toContain(
    await real.page.evaluate(() => `ada video ${camera.id}`),
  );
  expect([await countDescriptions(false), await countDescriptions(true)]).toEqual([sentCount, sentCount]);
});

test('shows a screen even if its offer was lost on the way', async () => {
  const rebuilt = await real.page.evaluate(() => [...(seats.ben?.rebuilt ?? [])]);
  const screenId = await real.page.evaluate(async () => {
    // A new stream has its own id, so the expected entry can't come from the camera that Ada is
    // already sending.
    const screen = new MediaStream(camera.getVideoTracks().map(track => track.clone()));
    const lost: Post[] = [];
    // From here on messages pile up in `lost` and are never delivered. Waiting for a description
    // makes sure that the offer is among them before delivery resumes.
    held = lost;
    seats.ada?.mesh.setTrack('screen', screen.getVideoTracks()[0] ?? null, screen);
    while (!lost.some(({ payload }) => 'description' in payload))
      await new Promise(resolve => setTimeout(resolve, 20));
    held = null;
    return screen.id;
  });
  await expect.poll(() => real.page.evaluate(() => seats.ben?.received)).toContain(`ada video ${screenId}`);
  // No new entry, so Ben got the screen over the existing connection.
  expect(await real.page.evaluate(() => seats.ben?.rebuilt)).toEqual(rebuilt);
});

test('both sides rebuild a link that one of them has dropped', async () => {
  await real.page.evaluate(() => {
    // Removing and adding sends no reset by itself, so Ben is told by hand. Until then his mesh
    // still holds a link to a connection that Ada has closed.
    seats.ada?.mesh.remove('ben');
    seats.ada?.mesh.add('ben');
    void seats.ben?.mesh.signal('ada', { reset: true });
  });
  await hearEachOther('ada', 'ben');
  expect(await real.page.evaluate(() => seats.ben?.rebuilt)).toContain('ada');
});

test('a link survives signals that were delayed by an outage and arrive all at once', async () => {
  await real.page.evaluate(async () => {
    // Cleo and Ben only send a microphone, so nothing else makes them negotiate again.
    const pair = [
      ['cleo', 'ben'],
      ['ben', 'cleo'],
    ] as const;
    const post: Post[] = [];
    // Holding the post simulates the outage: both sides repair twice, 300 ms apart, and neither
    // hears of the other's repairs until the end.
    held = post;
    for (let repair = 0; repair < 2; repair += 1) {
      for (const [from, to] of pair) {
        // Pretends that the sender has repaired the link.
        post.push({ from, to, payload: { reset: true } });
        // Handling a reset replaces the sender's own link, whose new connection then offers into
        // the held post. The second round makes the first round's offers outdated.
        void seats[from]?.mesh.signal(to, { reset: true });
      }
      await new Promise(resolve => setTimeout(resolve, 300));
    }
    held = null;
    // Each side receives the other's reset first, and then offers from connections that no longer exist.
    for (const { from, to, payload } of post)
      if ('reset' in payload) void seats[to]?.mesh.signal(from, payload);
    await Promise.resolve();
    for (const { from, to, payload } of post)
      if (!('reset' in payload)) void seats[to]?.mesh.signal(from, payload);
  });
  await hearEachOther('cleo', 'ben');
  // They would also hear each other after a later repair, so check that there was none.
  const log = await real.page.evaluate(() => seats.cleo?.mesh.diagnostics());
  // This also rules out `action rebuildRelay`, which begins with the same text.
  expect(log).not.toContain('action rebuild');
});

test('two people who start sharing their screens at the same time can see and hear each other', async () => {
  await real.page.evaluate(() => {
    // Both drop the link, but only Ben opens it again. Cleo's side is created when his signals
    // arrive.
    seats.cleo?.mesh.remove('ben');
    seats.ben?.mesh.remove('cleo');
    seats.ben?.mesh.add('cleo');
  });
  await hearEachOther('ben', 'cleo');
  await real.page.evaluate(async () => {
    const post: Post[] = [];
    held = post;
    // Both share the same camera track and stream, so each is expected below to receive
    // `camera.id` from the other.
    const [track = null] = camera.getVideoTracks();
    for (const id of ['ben', 'cleo']) seats[id]?.mesh.setTrack('screen', track, camera);
    const hasOffered = (id: string) =>
      post.some(({ from, payload }) => from === id && 'description' in payload);
    // Both offers must exist before either is delivered, otherwise one side could simply answer
    // the other and nothing would collide.
    while (!hasOffered('ben') || !hasOffered('cleo')) await new Promise(resolve => setTimeout(resolve, 20));
    held = null;
    for (const { from, to, payload } of post) void seats[to]?.mesh.signal(from, payload);
  });
  for (const [id, peer] of [
    ['ben', 'cleo'],
    ['cleo', 'ben'],
  ] as const)
    await expect
      .poll(() => real.page.evaluate(who => seats[who]?.received, id))
      .toContain(await real.page.evaluate(who => `${who} video ${camera.id}`, peer));
  await hearEachOther('ben', 'cleo');
});

test('handling a signal finishes even if its link is removed', async () => {
  const isHandled = await real.page.evaluate(async () => {
    const offer = sent.findLast(
      ({ from, to, payload }) =>
        from === 'cleo' && to === 'ben' && 'description' in payload && payload.description.type === 'offer',
    );
    if (!offer) throw new Error('Cleo has never offered anything to Ben.');
    const handled = seats.ben?.mesh.signal('cleo', offer.payload).then(() => true);
    // Wait until the browser has started to handle the offer.
    for (let turn = 0; turn < 10; turn += 1) await null;
    // Closes the connection while the offer is being handled, when the browser's own promises may
    // never settle.
    seats.ben?.mesh.remove('cleo');
    // `setTimeout` passes `false` to `resolve`, so a handler that hangs yields false after five
    // seconds.
    return Promise.race([handled, new Promise(resolve => setTimeout(resolve, 5_000, false))]);
  });
  expect(isHandled).toBe(true);
});

test('keeps the link when a peer gets a new id, unless that id is taken', async () => {
  // Ada already has a link to Cleo, so the first call is refused and changes nothing. The second
  // moves the link to `ben2`, and the number of links stays 2.
  const renamed = await real.page.evaluate(() => {
    const mesh = seats.ada?.mesh;
    return [
      mesh?.rename('ben', 'cleo'),
      mesh?.rename('ben', 'ben2'),
      mesh?.has('ben'),
      mesh?.has('ben2'),
      mesh?.size,
    ];
  });
  expect(renamed).toEqual([false, true, false, true, 2]);
});

test('a closed mesh has no links and ignores signals', async () => {
  const left = await real.page.evaluate(async () => {
    const mesh = seats.cleo?.mesh;
    mesh?.close();
    // A closed mesh does nothing on either call, so no link comes back.
    await mesh?.signal('ada', { reset: true });
    mesh?.add('ben');
    return [mesh?.size, mesh?.stats()];
  });
  expect(left).toEqual([0, null]);
});

test.each(['the peer', 'the user'])(
  'when %s reconnects after 40 seconds, the link gets more time before giving up',
  async who => {
    // Nobody sits at `dora`, so the link never connects and its repairs follow the clock, which
    // the test moves by hand.
    const log = await real.page.evaluate(async back => {
      const mesh = seats.ben?.mesh;
      const now = performance.now.bind(performance);
      let time = now();
      performance.now = () => time;
      // The prefix also matches `peer dora again`, so the log is still found after the rename.
      const getLog = () =>
        mesh
          ?.diagnostics()
          .split('\n\n')
          .find(link => link.startsWith('peer dora'));
      /** Measures the link repeatedly, with the clock five seconds further each time. */
      async function pass(measurements: number) {
        for (let measured = 0; measured < measurements; measured += 1) {
          time += 5_000;
          // Starts a measurement at once. Each one adds a line to the log, so the loop below waits
          // for the log to change.
          mesh?.wake();
          const before = getLog();
          while (getLog() === before) await new Promise(resolve => setTimeout(resolve, 20));
        }
      }
      mesh?.add('dora');
      // 8 steps of 5 seconds make 40, and the 4 after the reconnection add 20.
      await pass(8);
      if (back === 'the peer') mesh?.rename('dora', 'dora again');
      else mesh?.refreshRoles();
      await pass(4);
      performance.now = now;
      const result = getLog();
      mesh?.remove(back === 'the peer' ? 'dora again' : 'dora');
      return result;
    }, who);
    expect(log).toContain('action rebuildRelay');
    expect(log).not.toContain('action giveUp');
  },
);
