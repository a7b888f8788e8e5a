import type { Message, ReadableConversation } from '#core/messages/conversation.ts';
import { addNewer, addOlder, getNewestRange, getRendered, type RenderedRange } from './renderedRange.ts';

type Messages = readonly Message[];

/** The loaded messages when the list was first rendered, and which of them have rows. */
type Shown = { readonly loaded: Messages; readonly part: RenderedRange };

type Events = {
  isAtEnd(): boolean;
  /** Returns the id of the first unread message among those loaded, or null. */
  findFirstUnread(loaded: Messages): number | null;
  onChange(shown: Messages): void;
};

/**
 * Decides which messages of a conversation have rows. The rows change at most once per frame, however many messages arrive,
 * and their number stays limited, however long the conversation is open.
 */
export function followMessages(
  { state, subscribe, isCurrent }: ReadableConversation,
  shown: Shown,
  { isAtEnd, findFirstUnread, onChange }: Events,
) {
  const loadedNow = () => state().messages;
  let { part, loaded: seen } = shown;
  let { isCounted } = state();
  /**
   * False until the newest page is loaded, because the first unread message may be above the ones that have just arrived.
   */
  let isOpened = isCounted && isCurrent();
  let frame = 0;

  function show(next: typeof part): void {
    part = next;
    seen = loadedNow();
    onChange(getRendered(seen, part));
  }
  function catchUp(most?: number): void {
    const loaded = loadedNow();
    const isNew = getRendered(loaded, part).length === 0;
    const next = isNew
      ? getNewestRange(loaded, findFirstUnread(loaded))
      : addNewer(loaded, part, isAtEnd(), most);
    const first = isOpened
      ? next.first
      : Math.min(next.first, getNewestRange(loaded, findFirstUnread(loaded)).first);
    isOpened ||= isCounted && isCurrent();
    show({ ...next, first });
  }
  function updateLater(): void {
    const loaded = loadedNow();
    const isBehind = loaded !== seen || (loaded.at(-1)?.id ?? 0) > part.last;
    if (isBehind && !frame) {
      frame = requestAnimationFrame(() => {
        frame = 0;
        catchUp();
        updateLater();
      });
    }
  }
  function handleChange(): void {
    // Shows the first unread message as soon as it is known, because the list opens there.
    const isFirstCount = !isCounted && state().isCounted;
    isCounted ||= isFirstCount;
    // Pages in the background get no animation frames, so update immediately.
    if (document.hidden && (isFirstCount || loadedNow() !== seen)) catchUp(Infinity);
    else if (isFirstCount) catchUp();
    updateLater();
  }
  updateLater();
  const unsubscribe = subscribe(handleChange);

  return {
    /**
     * Shows earlier messages that are already loaded: back to the given one, or just some more.
     * Returns false if there are none.
     */
    goBack(messageId?: number): boolean {
      const earlier = addOlder(loadedNow(), part, messageId);
      if (earlier) show(earlier);
      return earlier !== null;
    },
    stop(): void {
      unsubscribe();
      cancelAnimationFrame(frame);
    },
  };
}
