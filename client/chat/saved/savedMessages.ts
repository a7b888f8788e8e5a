import { create } from 'zustand';
import { api } from '#core/requests/api.ts';

type SavedMessages = {
  /** Ids of the user's saved messages, as far as they are known. */
  readonly ids: ReadonlySet<number>;
  readonly loaded: boolean;
  /** Loads the ids once. Never rejects. */
  load(): Promise<void>;
  /** Shows the change immediately. If it fails, undoes it and rejects. */
  setSaved(messageId: number, isSaved: boolean): Promise<void>;
};

export const useSavedMessages = create<SavedMessages>()((set, get) => {
  function show(messageId: number, isSaved: boolean): void {
    const ids = new Set(get().ids);
    if (isSaved) ids.add(messageId);
    else ids.delete(messageId);
    set({ ids });
  }

  return {
    ids: new Set(),
    loaded: false,

    async load() {
      if (get().loaded) return;
      // Set immediately, so that further calls don't send another request.
      set({ loaded: true });
      try {
        set({ ids: new Set((await api.savedMessages()).map(({ id }) => id)) });
      } catch {
        // Reset, so that the next call tries again.
        set({ loaded: false });
      }
    },

    async setSaved(messageId, isSaved) {
      show(messageId, isSaved);
      try {
        await (isSaved ? api.saveMessage(messageId) : api.unsaveMessage(messageId));
      } catch (failure) {
        show(messageId, !isSaved);
        throw failure;
      }
    },
  };
});
