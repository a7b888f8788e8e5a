// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { useSettings } from '#core/settings/settings.ts';
import { click, render, unmount } from '#core/testing/screen.ts';
import VoiceNotePlayer from './VoiceNotePlayer.tsx';

/**
 * The names double as URLs and labels, so `player` can find an element by its `src` and a click
 * can find its button by "Play song".
 */
const Chat = () =>
  ['song', 'note'].map(name => <VoiceNotePlayer key={name} src={`blob:${name}`} label={name} />);
/**
 * The lookup throws while the element is missing, which makes `waitFor` try again until it has
 * been rendered.
 */
const player = (name: string) =>
  vi.waitFor(() => {
    const found = document.querySelector<HTMLAudioElement>(`audio[src="blob:${name}"]`);
    if (!found) throw new Error(`There is no ${name}.`);
    return found;
  });

afterEach(unmount);

test('starting a recording pauses the previous one, and the sound goes to the output device that is currently chosen', async () => {
  useSettings.getState().update({ outputDeviceId: 'headset' });
  render(Chat);
  const [song, note] = [await player('song'), await player('note')];
  await click('Play song');
  expect(song.paused).toBe(false);
  // The keys of a headset start a recording this way.
  await note.play();
  // Calling `play` directly skips `onToggle`, so this proves that the play event alone pauses the
  // previous player.
  expect([song.paused, note.paused]).toEqual([true, false]);
  await vi.waitFor(() => expect(note.sinkId).toBe('headset'));
  useSettings.getState().update({ outputDeviceId: '' });
  await vi.waitFor(() => expect(note.sinkId).toBe(''));
});

test('an interrupted recording can be played again', async () => {
  render(Chat);
  const song = await player('song');
  // A player with an error makes `onToggle` call `load` before it plays.
  const error = vi.spyOn(song, 'error', 'get').mockReturnValue({ code: 2 } as MediaError);
  // Browsers don't play an interrupted recording before it is loaded again.
  vi.spyOn(song, 'load').mockImplementation(() => void error.mockReturnValue(null));
  // The play event only follows once `load` has cleared the error, so the Pause button can't
  // appear if `load` is skipped or comes too late.
  vi.spyOn(song, 'play').mockImplementation(async () => {
    if (!song.error) song.dispatchEvent(new Event('play'));
  });
  await click('Play song');
  await vi.waitFor(() => expect(document.querySelector('[aria-label=Pause]')).not.toBeNull());
});
