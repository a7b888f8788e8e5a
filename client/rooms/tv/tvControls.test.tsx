// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { api } from '#core/requests/api.ts';
import { click, fill, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { fakeSession } from '../testing/fakeSession.ts';
import { LoungeTvControls } from './LoungeTvControls.tsx';

afterEach(unmount);

const IN_ROOM = {
  queue: [],
  userId: 'me',
  onElement: () => undefined,
  focused: false,
  onFocus: () => undefined,
  watching: true,
  onWatch: () => undefined,
  deafened: false,
  tvGain: 1,
} as const;

const playing = (videoId: string) =>
  ({ videoId, playing: true, position: 0, updatedAt: '', revision: 1, receivedAt: 0 }) as const;

test('shows an error even if the video changed before it arrived, and hides it when the video changes again', async () => {
  // Replaced by the state setter at the first render. `controlVideo` reads it only when called, so
  // the session can be created before the component.
  let load: (videoId: string) => void = () => undefined;
  const { session } = fakeSession({
    controlVideo: vi.fn(async () => {
      // Changes the video while the request is still running, so that the error belongs to a press
      // on the previous video.
      load('PorchEnds01');
      throw new Error('Slow down.');
    }),
  });
  render(() => {
    const [videoId, setVideoId] = useState('qLr0Porch42');
    load = setVideoId;
    return <LoungeTvControls {...IN_ROOM} session={session} video={playing(videoId)} />;
  });
  await click('Pause for everyone');
  await waitForText('Slow down.');
  load('PorchFails1');
  await vi.waitFor(() => expect(getScreenText()).not.toContain('Slow down.'));
});

test('the link stays in its field, so that a playlist can be played again', async () => {
  // Needs more than one video, because `play` calls `queueAddMany` only if something is left after
  // the first.
  vi.spyOn(api, 'youtubePlaylist').mockResolvedValue({ videoIds: ['PorchVideoA', 'PorchVideoB'] });
  const queueAddMany = vi.fn(async () => undefined);
  const { session } = fakeSession({ queueAddMany });
  render(() => <LoungeTvControls {...IN_ROOM} session={session} video={null} />);
  await click('YouTube / load video');
  await fill('YouTube video or playlist link', 'https://www.youtube.com/playlist?list=PLporch12345');
  await click('Play');
  // This is the last call in `play`, so by now the video has been loaded too.
  await vi.waitFor(() => expect(queueAddMany).toHaveBeenCalledTimes(1));
  await click('YouTube / load video');
  // Nothing is typed before this press. A second call of `queueAddMany` therefore shows that the
  // link was kept, unlike after `addToQueue`, which empties the field.
  await click('Play');
  await vi.waitFor(() => expect(queueAddMany).toHaveBeenCalledTimes(2));
});
