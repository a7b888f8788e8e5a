// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { useSettings } from '#core/settings/settings.ts';
import { createRoomAudio } from './roomAudio.ts';

/**
 * The index signature lets the code under test set any property, and `buffer` later tells which
 * file a source was given.
 */
type Node = { readonly kind: string; buffer?: unknown; [name: string]: unknown };

/** An audio context that only records what was created with it. */
function serveAudio(isMissing: (url: string) => boolean = () => false) {
  // Holds the nodes in the order of their creation, over all contexts of one test.
  const made: Node[] = [];
  const devices: string[] = [];
  // Reading `value` gives the stored number, even 0, because `??` replaces only null and
  // undefined. Any other name gives a new mock function, so scheduling methods can be called
  // without being listed.
  const parameter = () =>
    new Proxy({ value: 0 }, { get: (known, name) => Reflect.get(known, name) ?? vi.fn() });
  const node = (kind: string) => {
    const fresh: Node = {
      kind,
      gain: parameter(),
      frequency: parameter(),
      playbackRate: parameter(),
      Q: parameter(),
      // Returns its argument as the real method does for nodes, so that chained calls of `connect`
      // work.
      connect: (next: unknown) => next,
      disconnect: vi.fn(),
      start: vi.fn(),
      stop: vi.fn(),
    };
    made.push(fresh);
    return fresh;
  };
  class FakeContext {
    state = 'running';
    sampleRate = 100;
    currentTime = 0;
    destination = node('output');
    sinkId = '';
    async setSinkId(device: string) {
      this.sinkId = device;
      devices.push(device);
    }
    createGain = () => node('gain');
    createBiquadFilter = () => node('filter');
    createOscillator = () => node('oscillator');
    createBufferSource = () => node('source');
    createBuffer = (_channels: number, length: number) => ({
      getChannelData: () => new Float32Array(length),
    });
    /**
     * The file passes through undecoded. As the fake `fetch` delivers the file's name as its
     * content, a source's `buffer` ends up as a name such as 'hard-1.ogg'.
     */
    decodeAudioData = async (file: unknown) => file;
    close = async () => undefined;
  }
  // Has to happen before `createRoomAudio`, which would otherwise meet the globals of the test
  // environment.
  vi.stubGlobal('AudioContext', FakeContext);
  vi.stubGlobal('fetch', async (url: string) => ({
    ok: !isMissing(url),
    status: 404,
    arrayBuffer: async () => url.replace(/.*\//, ''),
  }));
  // Lists every source created, whether or not it was started, with the buffer it has at the time
  // of the call.
  const getPlayed = () => made.filter(({ kind }) => kind === 'source').map(({ buffer }) => buffer);
  return { made, getPlayed, devices };
}
/**
 * The fake requests settle in microtasks, which run before this timer fires.
 */
const settle = () => new Promise(resolve => setTimeout(resolve, 5));

afterEach(() => vi.unstubAllGlobals());

test('footsteps cycle through four recordings, and a room with disabled sounds stays silent', async () => {
  const { made, getPlayed } = serveAudio();
  const audio = createRoomAudio('Lounge', vi.fn());
  // Sources that the room creates when it opens are left out of the count.
  const before = getPlayed().length;
  // Nothing has loaded yet, so this step is silent. It doesn't use up a recording either: the
  // first audible one is still number 1.
  audio.step();
  expect(getPlayed()).toHaveLength(before);
  await settle();
  // Hard and soft steps share one count: the third step is soft-3, and the next hard one is number
  // 4, not 3.
  for (const soft of [false, false, true, false, false]) audio.step(1, soft);
  expect(getPlayed().slice(before)).toEqual(
    ['hard-1', 'hard-2', 'soft-3', 'hard-4', 'hard-1'].map(name => `${name}.ogg`),
  );

  audio.setEnabled(false);
  const { length } = made;
  audio.table('win');
  audio.sit();
  audio.step();
  audio.fireDistance(3);
  // Compares all nodes, not just sources, so a disabled room may not even create an oscillator.
  expect(made).toHaveLength(length);
});

test('room sounds use the same output device as voices, and switch with them', () => {
  useSettings.getState().update({ outputDeviceId: 'headset' });
  const { devices } = serveAudio();
  const audio = createRoomAudio('Lounge', vi.fn());
  useSettings.getState().update({ outputDeviceId: 'speakers' });
  audio.dispose();
  // Comes after `dispose`, so it must not reach the context. It also resets the settings, which
  // outlive the test.
  useSettings.getState().update({ outputDeviceId: '' });
  expect(devices).toEqual(['headset', 'speakers']);
});

test('one notice appears if footsteps fail to load, and all other sounds still play', async () => {
  const { getPlayed } = serveAudio(url => url.includes('soft'));
  const onError = vi.fn();
  const audio = createRoomAudio('Campfire', onError);
  await settle();
  // Comparing the whole list of calls also proves that there was only one, however many soft files
  // failed.
  expect(onError.mock.calls).toEqual([
    ['Footstep audio could not load. Close and reopen the room to retry; voice is still connected.'],
  ]);
  audio.step(1, true);
  audio.step();
  // The soft step adds no source and takes no turn, so the hard step after it still plays number
  // 1.
  expect(getPlayed()).toEqual(['fire-loop.ogg', 'hard-1.ogg']);
});

test('files that load after the room has closed neither play nor cause errors', async () => {
  const { getPlayed } = serveAudio(url => url.includes('soft'));
  const onError = vi.fn();
  // Disposes before any file has arrived. With the soft files missing, both late successes and
  // late failures are covered.
  createRoomAudio('Campfire', onError).dispose();
  await settle();
  expect(onError).not.toHaveBeenCalled();
  expect(getPlayed()).toEqual([]);
});
