import { create } from 'zustand';
import type { Suggestion } from '#contract/installation/suggestions.ts';
import { kept } from '../asking/kept.ts';
import { hearHub } from '../hub/hearHub.ts';
import { together } from '../listeners.ts';
import { isUserHere, onUserHere } from '../notifications/focus.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import { notify } from '../notifications/notify.ts';
import { mayCallUser } from '../people/blocks.ts';
import { personalKey } from '../personalKey.ts';
import { foreignHost } from '../platform/origins.ts';
import { keepSame } from '../records/sameRecords.ts';
import { api } from '../requests/api.ts';
import { failureText } from '../requests/failure.ts';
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
