// @vitest-environment happy-dom
import { flushSync } from 'react-dom';
import { afterEach, expect, test } from 'vitest';
import { useMusic } from '#core/music/music.ts';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { hasJustShifted } from '#ui/layoutShifts.ts';
import { NowPlaying } from './NowPlaying.tsx';

afterEach(unmount);

test('a press just as a friend starts a song does not skip it', async () => {
  render(() => (
    <>
      <p>Silence</p>
      <NowPlaying channelId="den" />
    </>
  ));
  // The page must be on screen without the player first, so that the player's arrival moves
  // something.
  await waitForText('Silence');
  const current = { title: 'Slow Tide', webpageUrl: '', requestedBy: 'sam', requestedByName: 'Sam' };
  const music = { channelId: 'den', active: true, current, queue: [], paused: false };
  // `flushSync` makes React render the player before the next line looks for its button.
  flushSync(() => useMusic.setState({ byChannel: { den: music } }));
  const target = document.querySelector('[aria-label="Skip"]');
  expect(target).not.toBeNull();
  // The press carries the current time, directly after the player appeared, and must therefore
  // count as one made during a shift.
  expect(hasJustShifted({ target, clientX: 0, clientY: 0, timeStamp: performance.now() })).toBe(true);
});
