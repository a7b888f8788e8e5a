// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useSettings } from '#core/settings/settings.ts';
import { click, render, unmount } from '#core/testing/screen.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import VoiceNotePlayer from './VoiceNotePlayer.tsx';

const open = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};
const Chat = () => (
  <ConversationContext value={open}>
    {['song', 'note'].map(name => (
      <VoiceNotePlayer key={name} src={`blob:${name}`} label={name} />
    ))}
  </ConversationContext>
);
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
  expect([song.paused, note.paused]).toEqual([true, false]);
  await vi.waitFor(() => expect(note.sinkId).toBe('headset'));
  useSettings.getState().update({ outputDeviceId: '' });
  await vi.waitFor(() => expect(note.sinkId).toBe(''));
});

test('a recording continues or stays paused when its conversation is rendered again', async () => {
  render(Chat);
  await click('Play song');
  const state = { currentTime: 42, volume: 0.5, muted: true };
  Object.assign(await player('song'), state);
  const renderAgain = async () => {
    render(Chat);
    await player('song');
    // On a slow connection, the chat is rendered again before the recording has loaded.
    render(Chat);
    const song = await player('song');
    song.dispatchEvent(new Event('loadedmetadata'));
    return song;
  };
  const song = await renderAgain();
  expect(song).toMatchObject({ ...state, paused: false });
  song.pause();
  expect(await renderAgain()).toMatchObject({ ...state, paused: true });
  expect(await player('note')).toMatchObject({ currentTime: 0, paused: true });
});

test('an interrupted recording can be played again', async () => {
  render(Chat);
  const song = await player('song');
  const error = vi.spyOn(song, 'error', 'get').mockReturnValue({ code: 2 } as MediaError);
  // Browsers don't play an interrupted recording before it is loaded again.
  vi.spyOn(song, 'load').mockImplementation(() => void error.mockReturnValue(null));
  vi.spyOn(song, 'play').mockImplementation(async () => {
    if (!song.error) song.dispatchEvent(new Event('play'));
  });
  await click('Play song');
  await vi.waitFor(() => expect(document.querySelector('[aria-label=Pause]')).not.toBeNull());
});
