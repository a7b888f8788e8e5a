import type { Message, ReadableConversation } from '#core/messages/conversation.ts';
import { newest, type Part, shownOf, withNewer, withOlder } from './shownPart.ts';

type Messages = readonly Message[];

/** The messages as they were loaded then, and which of them have rows. */
type Shown = { readonly loaded: Messages; readonly part: Part };

type Events = {
  isAtEnd(): boolean;
  /** The first unread message among those loaded. */
  markIn(loaded: Messages): number | null;
  onChange(shown: Messages): void;
};

/**
 * Decides which messages of a conversation have rows. However many arrive at once, that changes once a frame; and however
 * long the evening, there are never too many.
 */
export function followMessages(
  { state, subscribe, isCurrent }: ReadableConversation,
  shown: Shown,
  { isAtEnd, markIn, onChange }: Events,
) {
  const loadedNow = () => state().messages;
  let { part, loaded: seen } = shown;
  let { isCounted } = state();
  /** Before the newest page is there, the first unread message may stand above what has come live. */
  let isOpened = isCounted && isCurrent();
  let frame = 0;

  function show(next: typeof part): void {
    part = next;
    seen = loadedNow();
    onChange(shownOf(seen, part));
  }
  function catchUp(most?: number): void {
    const loaded = loadedNow();
    const isNew = shownOf(loaded, part).length === 0;
    const next = isNew ? newest(loaded, markIn(loaded)) : withNewer(loaded, part, isAtEnd(), most);
    const first = isOpened ? next.first : Math.min(next.first, newest(loaded, markIn(loaded)).first);
    isOpened ||= isCounted && isCurrent();
    show({ ...next, first });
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
  function onNews(): void {
    // The list opens at the first unread message as soon as that is known, so it has its row by then.
    const isFirstCount = !isCounted && state().isCounted;
    isCounted ||= isFirstCount;
    // A page in the background has no frames, and would fall behind.
    if (document.hidden && (isFirstCount || loadedNow() !== seen)) catchUp(Infinity);
    else if (isFirstCount) catchUp();
    look();
  }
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
