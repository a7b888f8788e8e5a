import { randomUUID } from 'node:crypto';
import type { SuggestionStatus, suggestionEndpoints } from '#contract/installation/suggestions.ts';
import { type Check, filled, list, record, text } from '#rules/checks.ts';
import {
  STATUS_NOTE_MAX,
  SUGGESTION_BODY_MAX,
  SUGGESTION_MAX_IMAGES,
  SUGGESTION_TITLE_MAX,
} from '#rules/suggestionLimits.ts';
import { ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import type { StoredSuggestion } from './stored.ts';

/** Only the owner of the installation moderates the board. */
const canModerate = ({ profile }: Account) => profile.role === 'Owner';

function find({ suggestions }: Database, id: string): StoredSuggestion {
  const found = suggestions.get(id);
  if (!found) throw new Refusal(404, 'That idea was removed.');
  return found;
}

/** Returns the author and the voters of an idea, without the person who is changing it. */
const getOtherFollowers = ({ profile }: Account, { authorId, voters }: StoredSuggestion) =>
  [...new Set([authorId, ...voters])].filter(id => id !== profile.id);

const statusCheck: Check<SuggestionStatus> = value => {
  const status = ([0, 1, 2, 3, 4] as const).find(one => one === value);
  if (status === undefined) throw new Refusal(400, 'There is no such status.');
  return status;
};

export const suggestionHandlers = {
  suggestions: ({ database, user }) => ({
    canModerate: canModerate(user),
    items: [...database.suggestions.values()].map(({ voters, ...given }) => ({
      ...given,
      votes: voters.size,
      voted: voters.has(user.id),
      authorName: getAccount(database, given.authorId).profile.displayName,
    })),
  }),

  createSuggestion({ database, user, body }) {
    const given = body(
      record({
        title: filled(SUGGESTION_TITLE_MAX, 'Give your idea a title.'),
        body: text(SUGGESTION_BODY_MAX),
        images: list(ownUpload, SUGGESTION_MAX_IMAGES),
      }),
    );
    const now = new Date().toISOString();
    const id = randomUUID();
    database.suggestions.set(id, {
      ...given,
      id,
      status: 0,
      statusNote: null,
      authorId: user.id,
      createdAt: now,
      updatedAt: now,
      voters: new Set([user.id]),
    });
    database.hub.sendToEveryone('SuggestionsChanged');
    const { displayName: authorName } = user.profile;
    database.hub.sendToEveryone('SuggestionAdded', { authorId: user.id, authorName, title: given.title });
  },

  voteSuggestion({ database, user, path }) {
    const { voters } = find(database, path.suggestionId);
    if (!voters.delete(user.id)) voters.add(user.id);
    database.hub.sendToEveryone('SuggestionsChanged');
  },

  setSuggestionStatus({ database, user, path, body }) {
    if (!canModerate(user)) throw new Refusal(403, "You don't have permission to do this.");
    const suggestion = find(database, path.suggestionId);
    const given = body(record({ status: statusCheck, note: text(STATUS_NOTE_MAX) }));
    const { status } = given;
    const note = given.note.trim() || null;
    const updatedAt = new Date().toISOString();
    database.suggestions.set(suggestion.id, { ...suggestion, status, statusNote: note, updatedAt });
    database.hub.sendToEveryone('SuggestionsChanged');
    const { title } = suggestion;
    database.hub.sendToPeople(getOtherFollowers(user, suggestion), 'SuggestionStatusChanged', {
      status,
      title,
      note,
    });
  },

  deleteSuggestion({ database, user, path }) {
    const suggestion = find(database, path.suggestionId);
    const isOwn = suggestion.authorId === user.id && suggestion.status === 0;
    if (!isOwn && !canModerate(user))
      throw new Refusal(403, "You don't have permission to remove this idea.");
    database.suggestions.delete(suggestion.id);
    database.hub.sendToEveryone('SuggestionsChanged');
    database.hub.sendToPeople(getOtherFollowers(user, suggestion), 'SuggestionDeleted', {
      title: suggestion.title,
    });
  },
} satisfies Handlers<typeof suggestionEndpoints>;
