/*
 * Lets people open someone else's collection through its share token, save it as a bookmark, and
 * post a message to a conversation or channel. Opening and bookmarking both resolve the token
 * against the owners' current libraries, so later edits by the owner show up. A bookmark also
 * keeps a summary of the collection, which is what remains once the token stops resolving. The hub
 * method at the end is separate from the tokens and checks that the person may write before it
 * posts.
 */
import type { WatchBookmark, WatchHubMethods, watchEndpoints } from '#contract/library/watch.ts';
import { filled, oneOf, text } from '#rules/checks.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import { type HubMethods, hubMethod } from '../../hub/methods.ts';
import { getWritableConversation } from '../../messages/access.ts';
import { slowmodeSecondsLeft, slowmodeText } from '../../messages/messages.ts';
import { postDirect, postInChannel } from '../../messages/post.ts';
import { MAX_TEXT_LENGTH } from '../../messages/store.ts';
import type { Account } from '../../people/accounts.ts';
import { getAccount } from '../../people/directory.ts';
import { getChannelFor } from '../../places/membership.ts';
import type { Handlers } from '../../web/handlers.ts';
import { getLibrary, sendChanged, toEntry } from './library.ts';

/** Finds the collection that a link opens, and its owner. */
function findShared(database: Database, token: string) {
  for (const [ownerId, { collections }] of database.watchLibraries) {
    // Only the given token is lowercased, so a stored token has to be in lowercase to be found. A
    // link typed in capitals still works.
    const collection = collections.find(({ shareToken }) => shareToken === token.toLowerCase());
    if (!collection) continue;
    return { collection, ownerId, ownerName: getAccount(database, ownerId).profile.displayName };
  }
  return undefined;
}

function getShared(database: Database, token: string) {
  const shared = findShared(database, token);
  if (!shared) throw new Refusal(404, 'This collection is no longer shared.');
  return shared;
}

/**
 * Throws a 404 for a token that no longer resolves. The token stays as the caller wrote it, so it
 * equals the key under which `bookmark` saves the result.
 */
function toBookmark(database: Database, token: string): WatchBookmark {
  const { collection, ownerName } = getShared(database, token);
  return { token, name: collection.name, ownerName, count: collection.entries.length, available: true };
}

/**
 * Returns the collections that a person saved. If a collection's link no longer works, returns the
 * collection as it last was.
 */
function getBookmarks(database: Database, { id }: Account): readonly WatchBookmark[] {
  const { bookmarks } = getLibrary(database, id);
  for (const [token, saved] of bookmarks) {
    // The lookup has to come first, because `toBookmark` throws for a dead token and one ended
    // share would then make the whole list fail.
    const current = findShared(database, token) && toBookmark(database, token);
    // Saves the fresh summary, so that it is the last known state if sharing ends later. Setting a
    // key that the map already has adds nothing to it, so the loop still ends.
    bookmarks.set(token, current ?? { ...saved, available: false });
  }
  return [...bookmarks.values()];
}

export const sharingHandlers = {
  /** Everyone who is signed in can call this. Leaves out the owner's notes. */
  shared({ database, user, path }) {
    const { collection, ownerId, ownerName } = getShared(database, path.token);
    const { name, description } = collection;
    // The empty `notes` must come after the spread, or the entry's own notes would overwrite it.
    const entries = collection.entries.map(entry => ({ ...toEntry(database, entry), notes: '' }));
    return { name, ownerName, description, entries, mine: ownerId === user.id };
  },

  bookmarks: ({ database, user }) => getBookmarks(database, user),

  bookmark({ database, user, path }) {
    // `toBookmark` runs before `set`, so an unknown token ends in a 404 and nothing is saved.
    // Saving the same token again replaces its summary.
    getLibrary(database, user.id).bookmarks.set(path.token, toBookmark(database, path.token));
    sendChanged(database, user);
  },

  removeBookmark({ database, user, path }) {
    getLibrary(database, user.id).bookmarks.delete(path.token);
    sendChanged(database, user);
  },
} satisfies Partial<Handlers<typeof watchEndpoints>>;

export const watchMethods = {
  /** Slowmode is an error here, because the client waits for the result of this method. */
  ShareWatchMessage: hubMethod(
    [oneOf('dm', 'channel'), text(), filled(MAX_TEXT_LENGTH, 'Write something first.')],
    ({ database, user }, kind, targetId, content) => {
      if (kind === 'dm') {
        const conversation = getWritableConversation(database, user, targetId);
        postDirect(database, conversation, { authorId: user.id, content });
        return;
      }
      const place = getChannelFor(database, user, targetId, 'SendMessages');
      // This has to be checked before posting. With 12 seconds left the person gets a 429 and no
      // message is stored; at 0 the message goes out.
      const seconds = slowmodeSecondsLeft(database, place, user);
      if (seconds > 0) throw new Refusal(429, slowmodeText(seconds));
      postInChannel(database, place.server, { chatId: targetId, authorId: user.id, content });
    },
  ),
} satisfies HubMethods<WatchHubMethods>;
