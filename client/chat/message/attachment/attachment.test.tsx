// @vitest-environment happy-dom
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import type { Message } from '#core/messages/conversation.ts';
import { render, unmount } from '#core/testing/screen.ts';
import { getChannelAppearance } from '../../ChannelChat.tsx';
import { ConversationContext } from '../../conversationContext.ts';
import { Attachment } from './Attachment.tsx';

/**
 * Context that Attachment reads its appearance from. The tests share it, as none of them changes
 * it.
 */
const open = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};

// Without this, a rendered attachment or a stubbed fetch or Image would leak into the next test.
afterEach(() => {
  unmount();
  vi.unstubAllGlobals();
});

// Neither type is in SUPPORTED_BY_ALL, so failures may go from 0 to 1 to 2, and above 1 the file
// link replaces the player or picture.
test.each([
  ['image/heic', 'img'],
  ['video/mp4', 'source'],
])('%s is only shown as a file after it has failed twice', async (type, part) => {
  // An empty Response has status 200, so existsOnServer resolves to true and each error counts as
  // a failure.
  vi.stubGlobal('fetch', async () => new Response());
  const message = { attachmentType: type, attachmentName: 'lake' } as Message;
  render(() => (
    <ConversationContext value={open}>
      <Attachment message={message} url="/lake" />
    </ConversationContext>
  ));
  // Each failure changes the key, which mounts a new element. Waiting for one that differs from
  // the previous proves that the retry has happened.
  const shown = (other?: Element) =>
    vi.waitFor(() => {
      const element = document.querySelector(part);
      if (!element || element === other) throw new Error(`There is no ${part}.`);
      return element;
    });
  const first = await shown();
  first.dispatchEvent(new Event('error'));
  const second = await shown(first);
  second.dispatchEvent(new Event('error'));
  await vi.waitFor(() => expect(document.querySelector('a')?.textContent).toContain('lake'));
});

// A voice message renders no link at all, so the optional chain gives undefined instead of a file
// name.
test.each([
  ['River Road.mp3', 'River Road.mp3'],
  ['Voice message', undefined],
])('offers to save an audio file, but not a voice message: %s', async (attachmentName, savedAs) => {
  const message = { attachmentType: 'audio/mpeg', attachmentName } as Message;
  render(() => (
    <ConversationContext value={open}>
      <Attachment message={message} url="/api/uploads/1.mp3" />
    </ConversationContext>
  ));
  await vi.waitFor(() => expect(document.querySelector('audio')).not.toBeNull());
  expect(document.querySelector('a')?.download).toBe(savedAs);
});

test('a picture that fails to load during a short connection loss comes back by itself', async () => {
  // While timers are faked, vi.waitFor advances them itself between its checks, so long delays
  // pass without real waiting.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.stubGlobal('fetch', async () => new Response());
  // Reports a successful load as soon as src is set, without any request.
  vi.stubGlobal(
    'Image',
    class {
      onload = () => undefined;
      set src(_: string) {
        this.onload();
      }
    },
  );
  const message = { attachmentType: 'image/jpeg', attachmentName: 'lake' } as Message;
  render(() => (
    <ConversationContext value={open}>
      <Attachment message={message} url="/lake" />
    </ConversationContext>
  ));
  const until = (isWanted: (picture: Element | null) => boolean) =>
    vi.waitFor(() => {
      const picture = document.querySelector('img');
      if (!isWanted(picture)) throw new Error(`There is ${picture ? 'a' : 'no'} picture.`);
      return picture;
    }, 10_000);
  const first = await until(Boolean);
  first?.dispatchEvent(new Event('error'));
  // The picture is requested again immediately, and fails again.
  const second = await until(picture => picture !== null && picture !== first);
  // For a JPEG, failures stop at 1, so this error leaves the key unchanged. Picture stays mounted
  // and shows its placeholder, which has no img.
  second?.dispatchEvent(new Event('error'));
  await until(picture => picture === null);
  // No event is sent here: the picture has to return without help.
  await until(Boolean);
});
