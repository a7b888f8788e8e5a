// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { getDraft } from '../drafts/drafts.ts';
import type { recordVoice, StopRecording } from './recordVoice.ts';
import { VoiceNoteRecorder } from './VoiceNoteRecorder.tsx';

/** Resolves once the microphone is open. */
let opened = Promise.resolve();

/** Recordings end a moment after they are stopped, like real ones. */
vi.mock('./recordVoice.ts', () => ({
  canRecord: () => true,
  // Reads `opened` at each call, so a test can delay the microphone by replacing the promise.
  recordVoice: async ({ onEnd }: Parameters<typeof recordVoice>[0]): Promise<StopRecording> => {
    await opened;
    return isWanted => {
      const recording = () => (isWanted === false ? null : new File(['la'], 'voice.webm'));
      // The delay leaves time to unmount between the user's decision and the end of the recording.
      setTimeout(() => onEnd(recording(), isWanted !== undefined));
    };
  },
}));

/**
 * Its calls are not cleared in this file, so the counts in the last test rely on no earlier test
 * sending anything.
 */
const onRecorded = vi.fn(async () => undefined);
const sofa = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};
const Recorder = () => (
  <ConversationContext value={sofa}>
    <VoiceNoteRecorder disabled={false} onRecorded={onRecorded} onDone={() => undefined} />
  </ConversationContext>
);
const DEN = { id: 'den', name: 'My Room', close: () => undefined };
const waiting = () => getDraft('sofa').files.map(({ name }) => name);

test.each([
  ['the user leaves the conversation', unmount],
  ['the same conversation is rendered again', () => render(Recorder)],
  ['a 3D room covers it', () => useRoom.getState().enter(DEN)],
  ['a call is answered', () => useDirectCalls.setState({ running: true })],
])('keeps the recording in the draft when %s', async (_, go) => {
  // The draft outlives each case, so only files added after this point are compared.
  const before = waiting().length;
  render(Recorder);
  await click('Record a voice message');
  // The clock appears once the recorder holds its stop function. Going on earlier would test the
  // opening of the microphone instead.
  await waitForText('0:00');
  go();
  await vi.waitFor(() => expect(waiting().slice(before)).toEqual(['Voice message']));
  // Both stores are shared, so the next case would otherwise start covered or in a call.
  useRoom.getState().exit(DEN.id);
  useDirectCalls.setState({ running: false });
});

test('does not record if a 3D room covers the page while the microphone is opening', async () => {
  let open: (() => void) | undefined;
  opened = new Promise(resolve => {
    open = resolve;
  });
  const before = waiting();
  render(Recorder);
  await click('Record a voice message');
  useRoom.getState().enter(DEN);
  await new Promise(resolve => setTimeout(resolve));
  open?.();
  // Lets the discarded recording end, which makes the recorder idle again. Until then, a click on
  // the button would be ignored.
  await new Promise(resolve => setTimeout(resolve, 20));
  useRoom.getState().exit(DEN.id);
  await click('Record a voice message');
  await waitForText('0:00');
  await click('Cancel');
  expect(waiting()).toEqual(before);
});

test.each([
  ['Cancel', 0],
  ['Send', 1],
])('"%s" takes effect even if the user leaves the conversation immediately', async (answer, times) => {
  const before = waiting();
  render(Recorder);
  await click('Record a voice message');
  await click(answer);
  // Unmounting also stops a running recording, with no decision. If the recorder still held its
  // stop function, "Cancel" would be followed by a second end that puts the file into the draft.
  unmount();
  await new Promise(resolve => setTimeout(resolve, 20));
  expect([onRecorded.mock.calls.length, waiting()]).toEqual([times, before]);
});
