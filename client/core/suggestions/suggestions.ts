import { create } from 'zustand';
import type { Suggestion, SuggestionStatus } from '#contract/installation/suggestions.ts';
import { askedAgain, ignoreFailure } from '../async.ts';
import { changedFields } from '../changedFields.ts';
import { subscribeHubReconnected } from '../hub/chatHub.ts';
import { hearHub } from '../hub/hearHub.ts';
import { together } from '../listeners.ts';
import type { AppNotification } from '../notices/noticeRules.ts';
import { notify } from '../notices/notify.ts';
import { mayCallUser } from '../people/blocks.ts';
import { personalKey } from '../personalKey.ts';
import { api } from '../requests/api.ts';
import { failureText } from '../requests/failure.ts';
import { makeOnce, type Writing } from '../requests/makeOnce.ts';
import { savesOver } from '../requests/savesOver.ts';
import { keepSame } from '../sameRecords.ts';
import { serverNow } from '../serverNow.ts';
import { useAuth } from '../session/auth.ts';
import { useSettings } from '../settings/settings.ts';
import { readStored, writeStored } from '../storage.ts';
import { addedNotice, deletedNotice, statusNotice, unseenSuggestionCount } from './suggestionRules.ts';

/** An idea as the board shows it. */
export type Idea = Suggestion & { readonly images: readonly string[] };

/** What becomes of an idea, and a moderator's word to everyone. */
export type Roadmap = { readonly status: SuggestionStatus; readonly note: string };

export const roadmapOf = ({ status, statusNote }: Suggestion): Roadmap => ({
  status,
  note: statusNote ?? '',
});

const saveRoadmap = savesOver(
  async (ideaId: string) => {
    const idea = (await api.suggestions()).items.find(({ id }) => id === ideaId);
    if (!idea) throw new Error('That idea was removed.');
    return roadmapOf(idea);
  },
  ({ status, note }, ideaId) => api.setSuggestionStatus(ideaId, status, note),
);

type Suggestions = {
  readonly items: readonly Idea[];
  /** The ideas with news since the user last saw the board. */
  readonly unseen: number;
  readonly canModerate: boolean;
  readonly loaded: boolean;
  /** Why the ideas could not be loaded. Empty without a reason. */
  readonly error: string;
  /** Why the last vote or move was taken back, and of which idea. Loading again would not repeat it. */
  readonly changeError: { readonly id: string; readonly text: string } | null;
  load(): Promise<void>;
  /** The changes pass a failure on, except `vote`: that one only shows it. */
  create(written: Writing, title: string, body: string, images: readonly string[]): Promise<void>;
  vote(id: string): Promise<void>;
  /** Shows the idea in its new column at once. */
  move(id: string, status: SuggestionStatus): Promise<void>;
  /** What of its status and the word about it is new. */
  setStatus(id: string, changes: Partial<Roadmap>): Promise<void>;
  remove(id: string): Promise<void>;
  /** Those of them that are still in this column: one after the other, up to the first failure. */
  removeMany(ids: readonly string[], status: SuggestionStatus): Promise<void>;
  /** The board tells when it comes and goes. */
  setBoardOpen(open: boolean): void;
  start(): () => void;
};

/** When the user last saw the board on this device. */
const SEEN_KEY = 'quorvel:suggestionsSeen';

const markSeen = () => writeStored(personalKey(SEEN_KEY), new Date(serverNow()).toISOString());
const alerts = () => useSettings.getState().suggestionAlerts;
const userId = () => useAuth.getState().user?.id;

/** The ideas for the installation, and who wants what. */
export const useSuggestions = create<Suggestions>()((set, get) => {
  const list = askedAgain(api.suggestions);
  let boardOpen = false;

  function show(id: string, change: Partial<Idea>): void {
    set({ items: get().items.map(item => (item.id === id ? { ...item, ...change } : item)) });
  }

  /** Shows a change at once, and takes it back when it fails, unless only the answer got lost. */
  async function showEarly(
    before: Idea,
    change: Partial<Idea>,
    { request, otherwise }: { request(): Promise<void>; otherwise: string },
  ): Promise<void> {
    show(before.id, change);
    set({ changeError: null });
    try {
      await request();
    } catch (error) {
      show(before.id, before);
      set({ changeError: { id: before.id, text: failureText(error, otherwise) } });
      await get().load();
      const isMade = Object.keys(changedFields(change, find(before.id) ?? {})).length === 0;
      if (!isMade) throw error;
      set({ changeError: null });
    }
  }

  const find = (id: string) => get().items.find(item => item.id === id);

  const tellUnlessOff = (notice: AppNotification) => {
    if (alerts() !== 'off') notify(notice);
  };

  const createIdea = makeOnce((title: string, body: string, images: readonly string[]) => ({
    known: get().loaded ? get().items : undefined,
    list: async () => (await api.suggestions()).items,
    isIt: item => item.authorId === userId() && item.title === title,
    send: () => api.createSuggestion(title, body, images),
  }));

  /** One request both votes and takes the vote back: it is made only where the vote is not yet as wanted. */
  async function setVote(id: string, isWanted: boolean): Promise<void> {
    const { items } = await api.suggestions();
    if (items.some(item => item.id === id && item.voted !== isWanted)) await api.voteSuggestion(id);
  }

  return {
    items: [],
    unseen: 0,
    canModerate: false,
    loaded: false,
    error: '',
    changeError: null,

    async load() {
      try {
        const answer = await list.load();
        if (!answer) return;
        const { items: loaded, canModerate } = answer;
        const items = keepSame(
          get().items,
          loaded.map(item => ({ ...item, images: item.images ?? [] })),
        );
        // What is there when a device first looks is no news.
        if (boardOpen || readStored(personalKey(SEEN_KEY)) === null) markSeen();
        const unseen = unseenSuggestionCount(items, userId(), readStored(personalKey(SEEN_KEY)), alerts());
        set({ items, canModerate, unseen, loaded: true, error: '' });
      } catch (error) {
        if (list.isOld()) set({ error: failureText(error, 'Could not load the ideas.') });
      }
    },

    async create(...idea) {
      await createIdea(...idea);
      await get().load();
    },
    async vote(id) {
      const item = find(id);
      if (!item) return;
      const voted = !item.voted;
      show(id, { votes: item.votes + (voted ? 1 : -1) });
      const vote = showEarly(
        item,
        { voted },
        { request: () => setVote(id, voted), otherwise: 'Could not save your vote. Please try again.' },
      );
      await ignoreFailure(vote, 'the board shows the error');
    },
    async move(id, status) {
      const item = find(id);
      if (!item || item.status === status) return;
      await showEarly(
        item,
        { status },
        {
          request: () => saveRoadmap(() => ({ status }), id),
          otherwise: 'Could not move the idea. Please try again.',
        },
      );
      await get().load();
    },
    async setStatus(id, changes) {
      await saveRoadmap(() => changes, id);
      await get().load();
    },
    async remove(id) {
      await api.deleteSuggestion(id);
      await get().load();
    },
    async removeMany(ids, status) {
      try {
        for (const id of ids) {
          // Somebody may take one up again meanwhile.
          const { items } = await api.suggestions();
          if (items.some(item => item.id === id && item.status === status)) await api.deleteSuggestion(id);
        }
      } finally {
        await get().load();
      }
    },

    setBoardOpen(open) {
      boardOpen = open;
      if (!open) return;
      markSeen();
      set({ unseen: 0, changeError: null });
    },

    start() {
      const load = () => void get().load();
      const stop = together([
        hearHub({
          SuggestionsChanged: load,
          // The ideas hold the names of who had them.
          DirectoryChanged: () => boardOpen && load(),
          SuggestionAdded(added) {
            if (mayCallUser(added.authorId) && alerts() === 'all' && !boardOpen) notify(addedNotice(added));
          },
          SuggestionStatusChanged: change => tellUnlessOff(statusNotice(change)),
          SuggestionDeleted: deleted => tellUnlessOff(deletedNotice(deleted)),
        }),
        subscribeHubReconnected(load),
      ]);
      load();
      return stop;
    },
  };
});
