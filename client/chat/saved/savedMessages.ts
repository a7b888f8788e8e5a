import { create } from 'zustand';
import { createQueue } from '#core/async.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { api } from '#core/requests/api.ts';

type SavedMessages = {
  /** Ids of the user's saved messages, as far as they are known. */
  readonly ids: ReadonlySet<number>;
  readonly loaded: boolean;
  /** Loads the ids once. Never rejects. */
  load(): Promise<void>;
  /** Shows the change immediately. If the server refuses it, undoes it and rejects. */
  setSaved(messageId: number, isSaved: boolean): Promise<void>;
};

function withId(ids: ReadonlySet<number>, id: number, isIn: boolean): ReadonlySet<number> {
  const others = [...ids].filter(other => other !== id);
  return new Set(isIn ? [...others, id] : others);
}

export const useSavedMessages = create<SavedMessages>()((set, get) => {
  /** Changes made while the first response is loading, which may not contain them. */
  const recentChanges = new Map<number, boolean>();
  // Keeps quick changes to the same message in order.
  const enqueue = createQueue();

  return {
    ids: new Set(),
    loaded: false,

    async load() {
      if (get().loaded) return;
      // Set immediately, so that further calls don't send another request.
      set({ loaded: true });
      try {
        const saved = new Set((await api.savedMessages()).map(({ id }) => id));
        set({
          ids: [...recentChanges].reduce<ReadonlySet<number>>(
            (ids, [id, isSaved]) => withId(ids, id, isSaved),
            saved,
          ),
        });
        recentChanges.clear();
      } catch {
        // Reset, so that the next call tries again.
        set({ loaded: false });
      }
    },

    async setSaved(messageId, isSaved) {
      const show = (isIn: boolean) => {
        recentChanges.set(messageId, isIn);
        set({ ids: withId(get().ids, messageId, isIn) });
      };
      show(isSaved);
      const request = () => (isSaved ? api.saveMessage(messageId) : api.unsaveMessage(messageId));
      try {
        await enqueue(() => retryUntilAnswered(request));
      } catch (error) {
        // Keeps a change that the user has made since.
        if (get().ids.has(messageId) === isSaved) show(!isSaved);
        throw error;
      }
    },
  };
});
