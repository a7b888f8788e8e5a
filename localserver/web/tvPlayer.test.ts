// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const callback = vi.fn();
/**
 * State 1 differs from the stubbed `ENDED` value of 0, so the page sees a video that hasn't ended.
 */
const screen = {
  time: 0,
  state: 1,
  getCurrentTime: () => screen.time,
  getPlayerState: () => screen.state,
  seekTo: vi.fn(),
  playVideo: vi.fn(),
  pauseVideo: vi.fn(),
  setVolume: vi.fn(),
  mute: vi.fn(),
  unMute: vi.fn(),
  loadModule: vi.fn(),
  unloadModule: vi.fn(),
};

/** Sends the page a message from the room. */
function post(type: string, content: object = {}) {
  // The page ignores messages whose channel or token differs, so the token has to match the one in
  // the hash below.
  const data = { channel: 'quorvel-tv', token: 'one', type, ...content };
  const event = Object.assign(new Event('message'), {
    data,
    origin: 'https://porch.example',
    source: window,
  });
  window.dispatchEvent(event);
}

beforeEach(async () => {
  vi.useFakeTimers();
  // Keeps the page's script element from loading YouTube. `getReady` plays that part instead.
  vi.spyOn(HTMLScriptElement.prototype, 'src', 'set').mockReturnValue();
  // A top-level window is its own parent, so the page's reports arrive here. Only their type is
  // recorded.
  vi.spyOn(window, 'postMessage').mockImplementation(({ type }) => callback(type));
  // Has to come before the import, because the page reads the hash while its module loads.
  location.hash = String(new URLSearchParams({ parent: 'https://porch.example', token: 'one' }));
  await import('./tvPlayer.js');
});
afterEach(() => {
  document.body.replaceChildren();
  vi.resetModules();
  vi.clearAllMocks();
  vi.useRealTimers();
});

const SYNC = { videoId: 'abcdefghijk', position: 60, playing: true, revision: 1 };

/** Simulates that YouTube's player is ready. */
function getReady() {
  let ready = () => undefined;
  // The page calls this with `new`, and a constructor that returns an object yields that object,
  // here `screen`.
  function Player(_place: Element, { events }: { events: { onReady: typeof ready } }) {
    ready = events.onReady;
    return screen;
  }
  Object.assign(window, { YT: { Player, PlayerState: { ENDED: 0 } } });
  Reflect.apply(Reflect.get(window, 'onYouTubeIframeAPIReady'), window, []);
  // Runs only after the constructor has returned, because `onReady` reads the constant that holds
  // the new player.
  ready();
}

test('changing the volume does not seek the video, or restart one that has ended', () => {
  post('sync', SYNC);
  getReady();
  // The player stands at 0 and the room at 60, which is more than the allowed drift of 1.5
  // seconds.
  expect(screen.seekTo).toHaveBeenCalledExactlyOnceWith(60, true);
  for (const volume of [40, 30, 20]) post('audio', { volume, muted: false });
  expect(screen.setVolume).toHaveBeenLastCalledWith(20);
  // `screen.time` is still 0, so a seek caused by `audio` would show up here.
  expect(screen.seekTo).toHaveBeenCalledTimes(1);

  // The video has ended, and someone walks away from the TV, which lowers the volume.
  Object.assign(screen, { state: 0 });
  screen.playVideo.mockClear();
  post('audio', { volume: 10, muted: false });
  expect(screen.playVideo).not.toHaveBeenCalled();
});

test('a video that is queued twice reports its end twice', () => {
  const sync = { videoId: 'PorchEnds01', position: 0, playing: true };
  for (const revision of [1, 2]) {
    post('sync', { ...sync, revision });
    // The video lasts 4 seconds. The ticks in the remaining second must not report its end again.
    vi.advanceTimersByTime(5_000);
  }
  expect(callback.mock.calls).toEqual([['ready'], ['ended'], ['ended']]);
});

test('removes the error message if YouTube answers late', () => {
  post('sync', SYNC);
  vi.advanceTimersByTime(15_000);
  const words = 'YouTube did not answer. Check your connection.';
  expect(document.body.textContent).toBe(words);
  getReady();
  expect(document.body.textContent).toBe('');
});
