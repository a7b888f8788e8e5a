import { create } from 'zustand';
import { inTurn } from '#core/async.ts';
import { lastingRequest } from '#core/hub/untilAnswered.ts';
import { api } from '#core/requests/api.ts';

type SavedMessages = {
  /** Of the messages that the user has saved, as far as they are known. */
  readonly ids: ReadonlySet<number>;
  readonly loaded: boolean;
  /** Asks the server, once. Never fails. */
  load(): Promise<void>;
  toggle(messageId: number): Promise<void>;
  /** Shows the change at once. When the server refuses, it is taken back, and the failure reaches the caller. */
  setSaved(messageId: number, isSaved: boolean): Promise<void>;
};

function withId(ids: ReadonlySet<number>, id: number, isIn: boolean): ReadonlySet<number> {
  const others = [...ids].filter(other => other !== id);
  return new Set(isIn ? [...others, id] : others);
}

export const useSavedMessages = create<SavedMessages>()((set, get) => {
  /** Changes made while the first answer is on its way: that may be older. */
  const wishes = new Map<number, boolean>();
  // Two quick changes of one message must not overtake each other.
  const tellServer = inTurn();

  return {
    ids: new Set(),
    loaded: false,

    async load() {
      if (get().loaded) return;
      // At once, so that all who ask meanwhile share the request.
      set({ loaded: true });
      try {
        const saved = new Set((await api.savedMessages()).map(({ id }) => id));
        set({
          ids: [...wishes].reduce<ReadonlySet<number>>(
            (ids, [id, isSaved]) => withId(ids, id, isSaved),
            saved,
          ),
        });
        wishes.clear();
      } catch {
        // The next who asks tries again.
        set({ loaded: false });
      }
    },

    toggle: messageId => get().setSaved(messageId, !get().ids.has(messageId)),

    async setSaved(messageId, isSaved) {
      const show = (isIn: boolean) => {
        wishes.set(messageId, isIn);
        set({ ids: withId(get().ids, messageId, isIn) });
      };
      show(isSaved);
      const request = () => (isSaved ? api.saveMessage(messageId) : api.unsaveMessage(messageId));
      try {
        await tellServer(() => lastingRequest(request));
      } catch (error) {
        // Unless it was changed again since.
        if (get().ids.has(messageId) === isSaved) show(!isSaved);
        throw error;
      }
    },
  };
});
