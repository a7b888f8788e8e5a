// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { channelConversation } from '#core/messages/channelConversation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { useNews } from '#core/notifications/news.ts';
import { leave, press, see, show } from '#core/testing/screen.ts';
import { lookOfChannel } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { getDraft, openDraft } from '../drafts/drafts.ts';
import { markDraftVisible } from '../drafts/unsentNotice.ts';
import type { recordVoice, StopRecording } from './recordVoice.ts';
import { VoiceNoteRecorder } from './VoiceNoteRecorder.tsx';

/** Until then the microphone is opening. */
let opened = Promise.resolve();

/** Recordings that end a moment after they were stopped, like real ones. */
vi.mock('./recordVoice.ts', () => ({
  canRecord: () => true,
  recordVoice: async ({ onEnd }: Parameters<typeof recordVoice>[0]): Promise<StopRecording> => {
    await opened;
    return isWanted => {
      const recording = () => (isWanted === false ? null : new File(['la'], 'voice.webm'));
      setTimeout(() => onEnd(recording(), isWanted !== undefined));
    };
  },
}));

const onRecorded = vi.fn(async () => undefined);
const sofa = {
  conversation: channelConversation('sofa'),
  look: lookOfChannel({ name: 'the-sofa', backgroundUrl: null }),
};
const Recorder = () => (
  <ConversationContext value={sofa}>
    <VoiceNoteRecorder disabled={false} onRecorded={onRecorded} onAnswer={() => undefined} />
  </ConversationContext>
);
const DEN = { id: 'den', name: 'My Room', close: () => undefined };
const waiting = () => getDraft('sofa').files.map(({ name }) => name);

test.each([
  ['somebody has gone elsewhere, who is told', false, leave, 'Your message was not sent'],
  ['the same conversation is drawn anew', true, () => show(Recorder), undefined],
  ['a 3D room covers it', true, () => useRoom.getState().enter(DEN), undefined],
])('what was said waits in the draft when %s', async (_, isShown, go, title) => {
  openDraft({ kind: 'channel', id: 'sofa' });
  const before = waiting().length;
  show(Recorder);
  await press('Record a voice message');
  await see('0:00');
  const end = isShown ? markDraftVisible('sofa') : undefined;
  go();
  await vi.waitFor(() => expect(waiting().slice(before)).toEqual(['Voice message']));
  expect(useNews.getState().news?.title).toBe(title);
  end?.();
  useRoom.getState().exit(DEN.id);
});

test('nothing is recorded when a 3D room covers the page while the microphone opens', async () => {
  let open: (() => void) | undefined;
  opened = new Promise(resolve => {
    open = resolve;
  });
  const before = waiting();
  show(Recorder);
  await press('Record a voice message');
  useRoom.getState().enter(DEN);
  await new Promise(resolve => setTimeout(resolve));
  open?.();
  await new Promise(resolve => setTimeout(resolve, 20));
  useRoom.getState().exit(DEN.id);
  await press('Record a voice message');
  await see('0:00');
  await press('Cancel');
  expect(waiting()).toEqual(before);
});

test.each([
  ['Cancel', 0],
  ['Send', 1],
])('"%s" counts, though the conversation is left at once', async (answer, times) => {
  const before = waiting();
  show(Recorder);
  await press('Record a voice message');
  await press(answer);
  leave();
  await new Promise(resolve => setTimeout(resolve, 20));
  expect([onRecorded.mock.calls.length, waiting()]).toEqual([times, before]);
});
