import { create } from 'zustand';
import type { Suggestion, SuggestionStatus } from '#contract/installation/suggestions.ts';
import { kept } from '../asking/kept.ts';
import { ignoreFailure } from '../async.ts';
import { hearHub } from '../hub/hearHub.ts';
import { together } from '../listeners.ts';
import { isUserHere, onUserHere } from '../notifications/focus.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import { notify } from '../notifications/notify.ts';
import { mayCallUser } from '../people/blocks.ts';
import { personalKey } from '../personalKey.ts';
import { foreignHost } from '../platform/origins.ts';
import { changedFields } from '../records/changedFields.ts';
import { keepSame } from '../records/sameRecords.ts';
import { api } from '../requests/api.ts';
import { failureText } from '../requests/failure.ts';
import { makeOnce, type Writing } from '../requests/makeOnce.ts';
import { savesOver } from '../requests/savesOver.ts';
import { useAuth } from '../session/auth.ts';
import { useSettings } from '../settings/settings.ts';
import { readStored, writeStored } from '../storage.ts';
import { serverNow } from '../time/serverNow.ts';
import {
  addedNotification,
  deletedNotification,
  statusNotification,
  unseenSuggestionCount,
} from './suggestionRules.ts';

/** An idea as the board shows it. */
export type Idea = Suggestion & { readonly images: readonly string[] };

/** The status of an idea, and a moderator's comment for everyone. */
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

/** They are uploaded first. What lies elsewhere would tell its site who looks. */
const ownImages = ({ images }: Suggestion) => (images ?? []).filter(path => !foreignHost(path));

type Ideas = { readonly items: readonly Idea[]; readonly canModerate: boolean };

/** The ideas for the installation, and who wants what. */
export const ideas = kept<Ideas>({
  async load() {
    const { items, canModerate } = await api.suggestions();
    return { items: items.map(item => ({ ...item, images: ownImages(item) })), canModerate };
  },
  keep: (known, loaded) => ({ ...loaded, items: keepSame(known.items, loaded.items) }),
  explain: failure => failureText(failure, 'Could not load the ideas.'),
  follow: reload =>
    hearHub({
      SuggestionsChanged: reload,
      // The ideas hold the names of who had them.
      DirectoryChanged: () => isBoardOpen && reload(),
    }),
});
const find = (id: string) => ideas.now()?.items.find(item => item.id === id);

type Board = {
  /** The ideas with news since the user last saw the board. */
  readonly unseen: number;
  /** Why the last vote or move was taken back, and of which idea. Loading again would not repeat it. */
  readonly changeError: { readonly id: string; readonly text: string } | null;
};
const NO_NEWS: Board = { unseen: 0, changeError: null };

/** What the user has to see on the board. */
export const useSuggestions = create<Board>()(() => NO_NEWS);

/** When the user last saw the board on this device. */
const SEEN_KEY = 'quorvel:suggestionsSeen';

const markSeen = () => writeStored(personalKey(SEEN_KEY), new Date(serverNow()).toISOString());
const alerts = () => useSettings.getState().suggestionAlerts;
const userId = () => useAuth.getState().user?.id;

let isBoardOpen = false;
/** A board that was left open is read by nobody. */
const isBoardSeen = () => isBoardOpen && isUserHere();

/** The board tells when it comes and goes. */
export function setBoardOpen(isOpen: boolean): void {
  isBoardOpen = isOpen;
  if (isOpen) useSuggestions.setState({ changeError: null });
  countUnseen();
}

function countUnseen(): void {
  const data = ideas.now();
  if (!data) return;
  // What is there when a device first looks is no news.
  if (isBoardSeen() || readStored(personalKey(SEEN_KEY)) === null) markSeen();
  const seen = readStored(personalKey(SEEN_KEY));
  useSuggestions.setState({ unseen: unseenSuggestionCount(data.items, userId(), seen, alerts()) });
}
ideas.store.subscribe(countUnseen);

/** Another window may have shown the board. */
function followWindows(): () => void {
  window.addEventListener('storage', countUnseen);
  return () => window.removeEventListener('storage', countUnseen);
}

const show = (id: string, change: Partial<Idea>) =>
  ideas.change(({ items, ...others }) => ({
    ...others,
    items: items.map(item => (item.id === id ? { ...item, ...change } : item)),
  }));

/** Shows a change at once, and takes it back when it fails, unless only the answer got lost. */
async function showEarly(
  before: Idea,
  change: Partial<Idea>,
  { request, otherwise }: { request(): Promise<void>; otherwise: string },
): Promise<void> {
  void show(before.id, change);
  useSuggestions.setState({ changeError: null });
  try {
    await request();
  } catch (error) {
    void show(before.id, before);
    useSuggestions.setState({ changeError: { id: before.id, text: failureText(error, otherwise) } });
    await ideas.reload();
    const isMade = Object.keys(changedFields(change, find(before.id) ?? {})).length === 0;
    if (!isMade) throw error;
    useSuggestions.setState({ changeError: null });
  }
}

const makeIdea = makeOnce((title: string, body: string, images: readonly string[]) => ({
  known: ideas.now()?.items,
  list: async () => (await api.suggestions()).items,
  isIt: item => item.authorId === userId() && item.title === title,
  send: () => api.createSuggestion(title, body, images),
}));

/** The changes pass a failure on, except `vote`: that one only shows it. */
export async function createIdea(
  ...idea: [written: Writing, title: string, body: string, images: readonly string[]]
): Promise<void> {
  await makeIdea(...idea);
  await ideas.reload();
}

/** One request both votes and takes the vote back: it is made only where the vote is not yet as wanted. */
async function setVote(id: string, isWanted: boolean): Promise<void> {
  const { items } = await api.suggestions();
  if (items.some(item => item.id === id && item.voted !== isWanted)) await api.voteSuggestion(id);
}

export async function vote(id: string): Promise<void> {
  const item = find(id);
  if (!item) return;
  const voted = !item.voted;
  void show(id, { votes: item.votes + (voted ? 1 : -1) });
  const voting = showEarly(
    item,
    { voted },
    { request: () => setVote(id, voted), otherwise: 'Could not save your vote. Please try again.' },
  );
  await ignoreFailure(voting, 'the board shows the error');
}

/** Shows the idea in its new column at once. */
export async function moveIdea(id: string, status: SuggestionStatus): Promise<void> {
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
  await ideas.reload();
}

/** Saves what was changed of its status and comment. */
export async function setRoadmap(id: string, changes: Partial<Roadmap>): Promise<void> {
  await saveRoadmap(() => changes, id);
  await ideas.reload();
}

export async function deleteIdea(id: string): Promise<void> {
  await api.deleteSuggestion(id);
  await ideas.reload();
}

/** Those of them that are still in this column: one after the other, up to the first failure. */
export async function deleteIdeas(ids: readonly string[], status: SuggestionStatus): Promise<void> {
  try {
    for (const id of ids) {
      // Somebody may have moved one to another column meanwhile.
      const { items } = await api.suggestions();
      if (items.some(item => item.id === id && item.status === status)) await api.deleteSuggestion(id);
    }
  } finally {
    await ideas.reload();
  }
}

const tellUnlessOff = (notification: AppNotification) => {
  if (alerts() !== 'off') notify(notification);
};

/** Gives the function that ends it. */
export const startIdeas = () =>
  together([
    ideas.start(),
    onUserHere(countUnseen),
    followWindows(),
    hearHub({
      SuggestionAdded(added) {
        if (mayCallUser(added.authorId) && alerts() === 'all' && !isBoardSeen())
          notify(addedNotification(added));
      },
      SuggestionStatusChanged: change => tellUnlessOff(statusNotification(change)),
      SuggestionDeleted: deleted => tellUnlessOff(deletedNotification(deleted)),
    }),
    () => useSuggestions.setState(NO_NEWS),
  ]);
