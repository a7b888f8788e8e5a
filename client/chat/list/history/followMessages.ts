import type { ChannelMessage } from '#contract/talk/messages.ts';
import { useChat } from '#core/messages/chat.ts';
import { shownOf, whole, withNewer, withOlder } from './shownPart.ts';

type Messages = readonly ChannelMessage[];

/** Shared, so that a channel without messages does not seem to change with every render. */
const NO_MESSAGES: Messages = [];

export const loadedIn = (channelId: string): Messages =>
  useChat.getState().messages[channelId] ?? NO_MESSAGES;

type Events = {
  isAtEnd(): boolean;
  onChange(shown: Messages): void;
};

/**
 * Decides which messages of a channel have rows. However many arrive at once, that changes once a frame; and however
 * long the evening, there are never too many.
 */
export function followMessages(channelId: string, shown: Messages, { isAtEnd, onChange }: Events) {
  let part = whole(shown);
  let seen = shown;
  let frame = 0;

  function show(next: typeof part): void {
    part = next;
    seen = loadedIn(channelId);
    onChange(shownOf(seen, part));
  }
  function catchUp(most?: number): void {
    show(withNewer(loadedIn(channelId), part, isAtEnd(), most));
  }
  function look(): void {
    const loaded = loadedIn(channelId);
    const isBehind = loaded !== seen || (loaded.at(-1)?.id ?? 0) > part.last;
    if (isBehind && !frame) {
      frame = requestAnimationFrame(() => {
        frame = 0;
        catchUp();
        look();
      });
    }
  }
  // A page in the background has no frames: whoever comes back finds everything there.
  const onNews = () => (document.hidden && loadedIn(channelId) !== seen ? catchUp(Infinity) : look());
  look();
  const unsubscribe = useChat.subscribe(onNews);

  return {
    /** Shows earlier ones that are loaded: up to the given message, or just some more. Gives whether there were any. */
    goBack(messageId?: number): boolean {
      const earlier = withOlder(loadedIn(channelId), part, messageId);
      if (earlier) show(earlier);
      return earlier !== null;
    },
    stop(): void {
      unsubscribe();
      cancelAnimationFrame(frame);
    },
  };
}
