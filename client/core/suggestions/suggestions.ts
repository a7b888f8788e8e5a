import { create } from 'zustand';
import type { Suggestion } from '#contract/installation/suggestions.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { createSharedData } from '../loading/sharedData.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import { notify } from '../notifications/notify.ts';
import { canNotifyUser } from '../people/blocks.ts';
import { reuseEqualItems } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { useAuth } from '../session/auth.ts';
import { useSettings } from '../settings/settings.ts';
import { readStored, writeStored } from '../storage/storage.ts';
import { getServerTime } from '../time/serverTime.ts';
import {
  createAddedNotification,
  createDeletedNotification,
  createStatusNotification,
  unseenSuggestionCount,
} from './suggestionRules.ts';

export type Idea = Suggestion & { readonly images: readonly string[] };

type Ideas = { readonly items: readonly Idea[]; readonly canModerate: boolean };

/** The ideas for the installation, with their votes. */
export const ideas = createSharedData<Ideas>({
  async load() {
    const { items, canModerate } = await api.suggestions();
    return { items: items.map(item => ({ ...item, images: item.images ?? [] })), canModerate };
  },
  merge: (shown, loaded) => ({ ...loaded, items: reuseEqualItems(shown.items, loaded.items) }),
  getErrorText: failure => getFailureText(failure, 'Could not load the ideas.'),
  follow: reload =>
    subscribeHubEvents({
      SuggestionsChanged: reload,
      // Ideas contain the names of their authors.
      DirectoryChanged: () => isBoardOpen && reload(),
    }),
});

type Board = {
  /** Number of ideas that are new or changed since the user last saw the board. */
  readonly unseen: number;
  /**
   * Why the last vote or move was reverted, and for which idea. Separate from loading errors, because loading the list
   * again wouldn't repeat the change.
   */
  readonly changeError: { readonly id: string; readonly text: string } | null;
};
const NOTHING_UNSEEN: Board = { unseen: 0, changeError: null };

/** Notices about the board: new ideas, and a change that failed. */
export const useSuggestions = create<Board>()(() => NOTHING_UNSEEN);

/** Storage key for the time when the user last saw the board on this device. */
const SEEN_KEY = 'quorvel:suggestionsSeen';

const markSeen = () => writeStored(SEEN_KEY, new Date(getServerTime()).toISOString());
const alerts = () => useSettings.getState().suggestionAlerts;
const userId = () => useAuth.getState().user?.id;

let isBoardOpen = false;

/** Call this when the board opens or closes. */
export function setBoardOpen(isOpen: boolean): void {
  isBoardOpen = isOpen;
  if (isOpen) useSuggestions.setState({ changeError: null });
  countUnseen();
}

function countUnseen(): void {
  const data = ideas.now();
  if (!data) return;
  // On a new device, all existing ideas count as seen.
  if (isBoardOpen || readStored(SEEN_KEY) === null) markSeen();
  const seen = readStored(SEEN_KEY);
  useSuggestions.setState({ unseen: unseenSuggestionCount(data.items, userId(), seen, alerts()) });
}
ideas.store.subscribe(countUnseen);

const notifyUnlessOff = (notification: AppNotification) => {
  if (alerts() !== 'off') notify(notification);
};

/** Loads the ideas and notifies the user about them. Returns a function that stops it. */
export const startIdeas = () =>
  combineStops([
    ideas.start(),
    subscribeHubEvents({
      SuggestionAdded(added) {
        if (canNotifyUser(added.authorId) && alerts() === 'all' && !isBoardOpen)
          notify(createAddedNotification(added));
      },
      SuggestionStatusChanged: change => notifyUnlessOff(createStatusNotification(change)),
      SuggestionDeleted: deleted => notifyUnlessOff(createDeletedNotification(deleted)),
    }),
    () => useSuggestions.setState(NOTHING_UNSEEN),
  ]);
