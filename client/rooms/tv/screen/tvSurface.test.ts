// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRoomTvSurface, type RoomTvSurface } from './tvSurface.ts';

const PLAYER = 'https://porch.example';
const video = {
  videoId: 'qLr0Porch42',
  playing: true,
  position: 30,
  updatedAt: '',
  revision: 4,
  receivedAt: 0,
};

const handlers = {
  onElement: vi.fn(),
  onError: vi.fn(),
  onBlocked: vi.fn(),
  onEnded: vi.fn(),
};
/** The messages sent to the player page, as "type" or "type position". */
const posted: string[] = [];
let surface: RoomTvSurface;

/**
 * Reads the first call, so the element is still found after `dispose` has reported null.
 */
const shown = (): HTMLElement | undefined => handlers.onElement.mock.calls[0]?.[0];

/** Sends a message as if it came from the player page. */
function post(
  type: string,
  { origin = PLAYER, token = '', ...content }: Partial<Record<string, unknown>> = {},
) {
  const frame = shown()?.querySelector('iframe');
  // The token is made inside the surface, so it is read back from the hash of the frame's address.
  const sent = new URLSearchParams(new URL(frame?.src ?? PLAYER).hash.slice(1)).get('token');
  const data = { channel: 'quorvel-tv', token: token || sent, type, ...content };
  const event = Object.assign(new Event('message'), { data, origin, source: frame?.contentWindow });
  window.dispatchEvent(event);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(performance, 'now').mockReturnValue(2_000);
  // Leaves out the target if it is the player's origin, so a plain "audio" also proves that the
  // message went to the right origin. A position of 0 would be dropped too.
  const postMessage = ({ type, position }: { type: string; position?: number }, target: string) =>
    posted.push([type, position, target === PLAYER ? undefined : target].filter(Boolean).join(' '));
  vi.spyOn(HTMLIFrameElement.prototype, 'contentWindow', 'get').mockReturnValue({ postMessage } as never);
  surface = createRoomTvSurface({ playerUrl: `${PLAYER}/lounge/player`, ...handlers });
});
afterEach(() => {
  // Must come before the mocks are cleared: it reports a null element, and the next test must not
  // see that call.
  surface.dispose();
  posted.length = 0;
  vi.restoreAllMocks();
  vi.clearAllMocks();
  vi.useRealTimers();
});

test('creates the player for the first video, and sends everything once the player is ready', () => {
  surface.update({ ...video, videoId: null });
  expect(handlers.onElement).not.toHaveBeenCalled();
  surface.update(video);
  surface.update(video);
  expect(handlers.onElement).toHaveBeenCalledTimes(1);
  // Drops the two syncs that the updates posted before the player was ready.
  posted.length = 0;
  post('ready');
  // The position is 30 plus the 2 seconds between `receivedAt` and the mocked clock.
  expect(posted).toEqual(['audio', 'cc', 'sync 32']);
  surface.retry();
  expect(posted.slice(3)).toEqual(['sync 32', 'retry']);
});

test('reports a player that does not respond, and ignores messages with the wrong origin, token or type', () => {
  surface.update(video);
  post('ready', { origin: 'https://elsewhere.example' });
  post('ready', { token: 'another' });
  post('error', { message: 4 });
  // If one of the three messages were accepted, the timer would be stopped and this error would
  // not come.
  vi.advanceTimersByTime(20_000);
  expect(handlers.onError).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/did not respond/));
  post('error', { message: 'This video is private.' });
  expect(handlers.onError).toHaveBeenLastCalledWith('This video is private.');
});

test('ignores a player that was removed', () => {
  surface.update(video);
  surface.dispose();
  // Origin, token and source are still right here, so only the removed listener keeps `onEnded`
  // from being called.
  post('ended');
  vi.advanceTimersByTime(20_000);
  expect(handlers.onElement).toHaveBeenLastCalledWith(null);
  expect([handlers.onEnded, handlers.onError].map(({ mock }) => mock.calls)).toEqual([[], []]);
});
