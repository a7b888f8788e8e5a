import { create } from 'zustand';
import type { Suggestion } from '#contract/installation/suggestions.ts';
import { createSharedData } from '../asking/sharedData.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { isUserActive, subscribeUserActive } from '../notifications/focus.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import { notify } from '../notifications/notify.ts';
import { canNotifyUser } from '../people/blocks.ts';
import { getForeignHost } from '../platform/origins.ts';
import { reuseEqualItems } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { useAuth } from '../session/auth.ts';
import { useSettings } from '../settings/settings.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { readStored, writeStored } from '../storage/storage.ts';
import { getServerTime } from '../time/serverTime.ts';
import {
  createAddedNotification,
  createDeletedNotification,
  createStatusNotification,
  unseenSuggestionCount,
} from './suggestionRules.ts';

/** An idea as the board shows it. */
export type Idea = Suggestion & { readonly images: readonly string[] };

/** They are uploaded first. What lies elsewhere would tell its site who looks. */
const ownImages = ({ images }: Suggestion) => (images ?? []).filter(path => !getForeignHost(path));

type Ideas = { readonly items: readonly Idea[]; readonly canModerate: boolean };

/** The ideas for the installation, and who wants what. */
export const ideas = createSharedData<Ideas>({
  async load() {
    const { items, canModerate } = await api.suggestions();
    return { items: items.map(item => ({ ...item, images: ownImages(item) })), canModerate };
  },
  keep: (known, loaded) => ({ ...loaded, items: reuseEqualItems(known.items, loaded.items) }),
  getErrorText: failure => getFailureText(failure, 'Could not load the ideas.'),
  follow: reload =>
    subscribeHubEvents({
      SuggestionsChanged: reload,
      // The ideas hold the names of who had them.
      DirectoryChanged: () => isBoardOpen && reload(),
    }),
});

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

const markSeen = () => writeStored(getPersonalKey(SEEN_KEY), new Date(getServerTime()).toISOString());
const alerts = () => useSettings.getState().suggestionAlerts;
const userId = () => useAuth.getState().user?.id;

let isBoardOpen = false;
/** A board that was left open is read by nobody. */
const isBoardSeen = () => isBoardOpen && isUserActive();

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
  if (isBoardSeen() || readStored(getPersonalKey(SEEN_KEY)) === null) markSeen();
  const seen = readStored(getPersonalKey(SEEN_KEY));
  useSuggestions.setState({ unseen: unseenSuggestionCount(data.items, userId(), seen, alerts()) });
}
ideas.store.subscribe(countUnseen);

/** Another window may have shown the board. */
function followWindows(): () => void {
  window.addEventListener('storage', countUnseen);
  return () => window.removeEventListener('storage', countUnseen);
}

const tellUnlessOff = (notification: AppNotification) => {
  if (alerts() !== 'off') notify(notification);
};

/** Gives the function that ends it. */
export const startIdeas = () =>
  combineStops([
    ideas.start(),
    subscribeUserActive(countUnseen),
    followWindows(),
    subscribeHubEvents({
      SuggestionAdded(added) {
        if (canNotifyUser(added.authorId) && alerts() === 'all' && !isBoardSeen())
          notify(createAddedNotification(added));
      },
      SuggestionStatusChanged: change => tellUnlessOff(createStatusNotification(change)),
      SuggestionDeleted: deleted => tellUnlessOff(createDeletedNotification(deleted)),
    }),
    () => useSuggestions.setState(NO_NEWS),
  ]);
