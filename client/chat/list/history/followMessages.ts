import type { Message, ReadableConversation } from '#core/messages/conversation.ts';
import { shownOf, whole, withNewer, withOlder } from './shownPart.ts';

type Messages = readonly Message[];

type Events = {
  isAtEnd(): boolean;
  onChange(shown: Messages): void;
};

/**
 * Decides which messages of a conversation have rows. However many arrive at once, that changes once a frame; and however
 * long the evening, there are never too many.
 */
export function followMessages(
  { state, subscribe }: ReadableConversation,
  shown: Messages,
  { isAtEnd, onChange }: Events,
) {
  const loadedNow = () => state().messages;
  let part = whole(shown);
  let seen = shown;
  let frame = 0;

  function show(next: typeof part): void {
    part = next;
    seen = loadedNow();
    onChange(shownOf(seen, part));
  }
  function catchUp(most?: number): void {
    show(withNewer(loadedNow(), part, isAtEnd(), most));
  }
  function look(): void {
    const loaded = loadedNow();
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
  const onNews = () => (document.hidden && loadedNow() !== seen ? catchUp(Infinity) : look());
  look();
  const unsubscribe = subscribe(onNews);

  return {
    /** Shows earlier ones that are loaded: up to the given message, or just some more. Gives whether there were any. */
    goBack(messageId?: number): boolean {
      const earlier = withOlder(loadedNow(), part, messageId);
      if (earlier) show(earlier);
      return earlier !== null;
    },
    stop(): void {
      unsubscribe();
      cancelAnimationFrame(frame);
    },
  };
}
