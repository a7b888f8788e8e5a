import { expect, test } from 'vitest';
import type { SignalPayload } from '#contract/voice/calls.ts';
import { openRealPage } from '../../../tools/realPage.ts';
import type { PeerMesh } from './meshTypes.ts';

/** Several meshes in one real page, which talk through a post office that the test controls. */

type Post = { readonly from: string; readonly to: string; readonly payload: SignalPayload };
type Seat = {
  readonly mesh: PeerMesh;
  /** `peer state`, in the order told. */
  readonly told: string[];
  readonly heard: string[];
  /** What each peer's voice is played with. */
  readonly speakers: Record<string, HTMLAudioElement>;
  readonly rebuilt: string[];
};

declare const seats: Record<string, Seat>;
declare const sent: Post[];
/** What is on its way while the test holds the post back. */
declare let held: Post[] | null;
declare const mic: MediaStream;
declare const camera: MediaStream;

const real = openRealPage(`
  import { createPeerMesh } from '/voice/mesh/peerMesh.ts';
  window.sent = [];
  window.seats = {};
  window.mic = await navigator.mediaDevices.getUserMedia({ audio: true });
  window.camera = await navigator.mediaDevices.getUserMedia({ video: true });
  for (const id of ['ada', 'ben', 'cleo']) {
    const seat = { told: [], heard: [], speakers: {}, rebuilt: [] };
    seat.mesh = createPeerMesh({
      tag: id,
      myId: () => id,
      send(to, payload) {
        const post = { from: id, to, payload: JSON.parse(JSON.stringify(payload)) };
        sent.push(post);
        if (window.held) window.held.push(post);
        else setTimeout(() => seats[to]?.mesh.signal(id, post.payload), 5);
      },
      onLink: (peer, state) => seat.told.push(peer + ' ' + state),
      onGiveUp: () => undefined,
      onRebuilt: peer => seat.rebuilt.push(peer),
      onTrack(peer, track, stream) {
        seat.heard.push(peer + ' ' + track.kind + ' ' + stream.id);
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

/** Whether one hears the other. The fake microphone beeps every second. */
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
      for (let look = 0; look < 50 && loudest < 0.01; look += 1) {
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
  await expect.poll(() => hears(id, peer), { timeout: 20_000 }).toBe(true);
  await expect.poll(() => hears(peer, id), { timeout: 20_000 }).toBe(true);
}

test('links that both sides begin at once become one each, and carry sound both ways', async () => {
  await real.page.evaluate(() => {
    for (const [id, { mesh }] of Object.entries(seats)) {
      for (const peer of Object.keys(seats)) if (peer !== id) mesh.add(peer);
    }
  });
  await hearEachOther('ada', 'ben');
  await hearEachOther('cleo', 'ada');
  await hearEachOther('ben', 'cleo');
  expect(
    await real.page.evaluate(() =>
      seats.ada?.heard.map(entry => entry.split(' ').slice(0, 2).join(' ')).sort(),
    ),
  ).toEqual(['ben audio', 'cleo audio']);
  // Of connections that go on after taking back their first offer, one in forty stays silent for long.
  expect(
    await real.page.evaluate(() => Object.values(seats).map(({ rebuilt }) => [...rebuilt].sort())),
  ).toEqual([[], ['ada'], ['ada', 'ben']]);
});

test('a camera that comes back is shown again without another announcement', async () => {
  /** How many descriptions there are once nobody says anything more. */
  const saidAfter = (isOn: boolean) =>
    real.page.evaluate(async on => {
      const [track] = camera.getVideoTracks();
      seats.ada?.mesh.setTrack('camera', on && track ? track : null, camera);
      const count = () => sent.filter(({ payload }) => 'description' in payload).length;
      let said: number;
      do {
        said = count();
        await new Promise(resolve => setTimeout(resolve, 500));
      } while (count() > said);
      return said;
    }, isOn);
  const said = await saidAfter(true);
  expect(await real.page.evaluate(() => seats.ben?.heard)).toContain(
    await real.page.evaluate(() => `ada video ${camera.id}`),
  );
  expect([await saidAfter(false), await saidAfter(true)]).toEqual([said, said]);
});

test('a screen whose offer was lost on the way is seen all the same', async () => {
  const rebuilt = await real.page.evaluate(() => [...(seats.ben?.rebuilt ?? [])]);
  const screenId = await real.page.evaluate(async () => {
    const screen = new MediaStream(camera.getVideoTracks().map(track => track.clone()));
    const lost: Post[] = [];
    held = lost;
    seats.ada?.mesh.setTrack('screen', screen.getVideoTracks()[0] ?? null, screen);
    while (!lost.some(({ payload }) => 'description' in payload))
      await new Promise(resolve => setTimeout(resolve, 20));
    held = null;
    return screen.id;
  });
  await expect
    .poll(() => real.page.evaluate(() => seats.ben?.heard), { timeout: 20_000 })
    .toContain(`ada video ${screenId}`);
  expect(await real.page.evaluate(() => seats.ben?.rebuilt)).toEqual(rebuilt);
});

test('a link that one side has thrown away is built anew by both', async () => {
  await real.page.evaluate(() => {
    seats.ada?.mesh.remove('ben');
    seats.ada?.mesh.add('ben');
    void seats.ben?.mesh.signal('ada', { reset: true });
  });
  await hearEachOther('ada', 'ben');
  expect(await real.page.evaluate(() => seats.ben?.rebuilt)).toContain('ada');
});

test('signals that were held up by a lost network and arrive all at once do no harm', async () => {
  await real.page.evaluate(async () => {
    // They have nothing but a microphone to offer, so nothing else makes them talk again.
    const pair = [
      ['cleo', 'ben'],
      ['ben', 'cleo'],
    ] as const;
    const post: Post[] = [];
    held = post;
    for (let repair = 0; repair < 2; repair += 1) {
      for (const [from, to] of pair) {
        // As after a repair of its own.
        post.push({ from, to, payload: { reset: true } });
        void seats[from]?.mesh.signal(to, { reset: true });
      }
      await new Promise(resolve => setTimeout(resolve, 300));
    }
    held = null;
    // Each hears that the other has begun anew, and then the offers of connections that are gone by now.
    for (const { from, to, payload } of post)
      if ('reset' in payload) void seats[to]?.mesh.signal(from, payload);
    await Promise.resolve();
    for (const { from, to, payload } of post)
      if (!('reset' in payload)) void seats[to]?.mesh.signal(from, payload);
  });
  await hearEachOther('cleo', 'ben');
  // A later repair would have helped as well.
  const log = await real.page.evaluate(() => seats.cleo?.mesh.diagnostics());
  expect(log).not.toContain('action rebuild');
});

test('two who change what they send at the same moment still hear each other', async () => {
  await real.page.evaluate(() => {
    seats.cleo?.mesh.remove('ben');
    seats.ben?.mesh.remove('cleo');
    seats.ben?.mesh.add('cleo');
  });
  await hearEachOther('ben', 'cleo');
  await real.page.evaluate(async () => {
    const post: Post[] = [];
    held = post;
    const [track = null] = camera.getVideoTracks();
    for (const id of ['ben', 'cleo']) seats[id]?.mesh.setTrack('screen', track, camera);
    const hasOffered = (id: string) =>
      post.some(({ from, payload }) => from === id && 'description' in payload);
    while (!hasOffered('ben') || !hasOffered('cleo')) await new Promise(resolve => setTimeout(resolve, 20));
    held = null;
    for (const { from, to, payload } of post) void seats[to]?.mesh.signal(from, payload);
  });
  for (const [id, peer] of [
    ['ben', 'cleo'],
    ['cleo', 'ben'],
  ] as const)
    await expect
      .poll(() => real.page.evaluate(who => seats[who]?.heard, id), { timeout: 20_000 })
      .toContain(await real.page.evaluate(who => `${who} video ${camera.id}`, peer));
  await hearEachOther('ben', 'cleo');
});

test('unfinished work of a removed link does not hold up the next one', async () => {
  const isHandled = await real.page.evaluate(async () => {
    const offer = sent.findLast(
      ({ from, to, payload }) =>
        from === 'cleo' && to === 'ben' && 'description' in payload && payload.description.type === 'offer',
    );
    if (!offer) throw new Error('Cleo has never offered anything to Ben.');
    const handled = seats.ben?.mesh.signal('cleo', offer.payload).then(() => true);
    // The browser has begun with it by then.
    for (let turn = 0; turn < 10; turn += 1) await null;
    seats.ben?.mesh.remove('cleo');
    return Promise.race([handled, new Promise(resolve => setTimeout(resolve, 5_000, false))]);
  });
  expect(isHandled).toBe(true);
});

test.each([
  ['resets', () => ({ reset: true })],
  // Each from a connection that the peer never had.
  [
    'offers',
    (sdp, index) => ({ description: { type: 'offer', sdp: sdp.replace(/^o=\S+ \d+/m, `o=- ${index}9`) } }),
  ],
  ['answers', (sdp, index) => ({ description: { type: 'answer', sdp: `${sdp}a=x-answers:${index} 2\r\n` } })],
  [
    'malformed words',
    (_, index) =>
      index % 2
        ? { description: { type: 'offer', sdp: `${index}` } }
        : { candidate: { candidate: 'x'.repeat(1_000), sdpMLineIndex: -1 } },
  ],
] satisfies [string, (sdp: string, index: number) => object][])(
  'a thousand %s cost each side ten connections and one more every two seconds at most, and the peers then talk as before',
  async (_, signal) => {
    await hearEachOther('ada', 'ben');
    const { made, ms } = await real.page.evaluate(async source => {
      const make = new Function(`return ${source}`)() as (sdp: string, index: number) => SignalPayload;
      const offer = sent.findLast(
        ({ from, to, payload }) =>
          from === 'ada' && to === 'ben' && 'description' in payload && payload.description.type === 'offer',
      );
      const sdp = offer && 'description' in offer.payload ? (offer.payload.description.sdp ?? '') : '';
      const Connection = RTCPeerConnection;
      let count = 0;
      window.RTCPeerConnection = class extends Connection {
        constructor(wishes?: RTCConfiguration) {
          super(wishes);
          count += 1;
        }
      };
      const beganAt = performance.now();
      for (let index = 0; index < 1_000; index += 1) {
        void seats.ben?.mesh.signal('ada', make(sdp, index));
        if (index % 20 === 0) await new Promise(resolve => setTimeout(resolve));
      }
      await new Promise(resolve => setTimeout(resolve, 1_000));
      window.RTCPeerConnection = Connection;
      return { made: count, ms: performance.now() - beganAt };
    }, signal.toString());
    // Both sides live on this page.
    expect(made).toBeLessThanOrEqual(2 * (10 + ms / 2_000));
    // As after a repair of her own.
    await real.page.evaluate(() => {
      void seats.ada?.mesh.signal('ben', { reset: true });
      void seats.ben?.mesh.signal('ada', { reset: true });
    });
    await hearEachOther('ada', 'ben');
  },
);

test('a peer goes on under its new address, unless that is taken', async () => {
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

test('a closed mesh holds nothing and hears nothing', async () => {
  const left = await real.page.evaluate(async () => {
    const mesh = seats.cleo?.mesh;
    mesh?.close();
    await mesh?.signal('ada', { reset: true });
    mesh?.add('ben');
    return [mesh?.size, mesh?.stats()];
  });
  expect(left).toEqual([0, null]);
});

test.each(['the peer', 'the user'])(
  'when %s comes back after most of a minute, there is time to hear each other again before the talk is given up',
  async who => {
    const log = await real.page.evaluate(async back => {
      const mesh = seats.ben?.mesh;
      const now = performance.now.bind(performance);
      let ahead = 0;
      performance.now = () => now() + ahead;
      /** Looks every five seconds. */
      async function pass(looks: number) {
        for (let look = 0; look < looks; look += 1) {
          ahead += 5_000;
          mesh?.wake();
          await new Promise(resolve => setTimeout(resolve, 100));
        }
      }
      mesh?.add('dora');
      await pass(8);
      if (back === 'the peer') mesh?.rename('dora', 'dora again');
      else mesh?.refreshRoles();
      await pass(4);
      performance.now = now;
      const links = mesh?.diagnostics().split('\n\n');
      mesh?.remove('dora');
      return links?.findLast(link => link.startsWith('peer dora'));
    }, who);
    expect(log).toContain('action rebuildRelay');
    expect(log).not.toContain('action giveUp');
  },
);
