/*
 * Lets two people talk in a private conversation: it answers the web requests that list, open,
 * read and restyle conversations, and the live hub calls that write to them. Conversations live in
 * a map in the database, their messages are looked up by conversation id, and each read mark is
 * kept on the account. Both groups of functions first ask the access module for the conversation,
 * as reader or as writer, and act only once that has passed. New messages of every kind then go
 * through postDirect.
 */
import { randomUUID } from 'node:crypto';
import {
  BUZZ_MIME,
  DEN_INVITE_MIME,
  type DirectConversation,
  type DirectHubMethods,
  type directEndpoints,
  VOICE_INVITE_MIME,
} from '#contract/chat/direct.ts';
import { flag, list, number, orNull, record, text } from '#rules/checks.ts';
import { getEntry } from '#rules/keys.ts';
import { minutesAhead, ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount, toPublicUser } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { getConversationFor, getOtherPersonId, getWritableConversation } from './access.ts';
import * as changes from './changes.ts';
import { findForwardedAuthor } from './forwarded.ts';
import { createPoll } from './polls.ts';
import { attachmentCheck, checkMessage, postDirect } from './post.ts';
import { markRead } from './readMarks.ts';
import { toDirectMessage } from './records.ts';
import { getMessages, getPins, historyPage, MAX_TEXT_LENGTH } from './store.ts';
import type { StoredConversation, StoredMessage } from './stored.ts';

/** Icons for cards that are sent as attachments but have no file. */
const CARD_ICONS: Readonly<Record<string, string>> = {
  [BUZZ_MIME]: '🔔',
  [DEN_INVITE_MIME]: '🏡',
  [VOICE_INVITE_MIME]: '🔊',
};

/** Returns the preview of a message in the list of conversations. */
function getPreview({ content, poll, attachment, systemType }: StoredMessage): string {
  // The system type is tested before the content, so a call notice gets this label whatever its
  // text is.
  if (systemType?.startsWith('call')) return '📞 Call';
  // Text wins over a file, so a picture with a caption shows just the caption. With neither text
  // nor file, a poll shows its question, and anything else shows an empty text.
  if (content || !attachment) return content || (poll?.question ?? '');
  // A buzz is stored with the name "Buzz" and its own type, so it reads "🔔 Buzz". A type without a
  // card icon, such as image/png, gets the paperclip.
  return `${getEntry(CARD_ICONS, attachment.type) ?? '📎'} ${attachment.name}`;
}

/**
 * Describes a conversation from the side of one participant. The user field holds the other
 * person, so the same stored conversation gives a different result for each of the two.
 */
function toDirectConversation(
  database: Database,
  { id: userId }: Account,
  conversation: StoredConversation,
): DirectConversation {
  // This is undefined while nothing has been written yet. The preview is then empty and lastAt
  // stays undefined.
  const newest = getMessages(database, conversation.id).at(-1);
  return {
    id: conversation.id,
    user: toPublicUser(getAccount(database, getOtherPersonId(conversation, userId))),
    lastMessage: newest ? getPreview(newest) : '',
    lastAt: newest?.createdAt,
    backgroundUrl: conversation.backgroundUrl,
  };
}

/**
 * The order of the two ids doesn't matter, but they must differ: the same id given twice would
 * match any conversation of that person.
 */
const findConversation = ({ conversations }: Database, one: string, other: string) =>
  [...conversations.values()].find(({ people }) => people.includes(one) && people.includes(other));

/** Returns the conversation between two people. Creates it if they have none. */
export function getOrCreateConversation(
  database: Database,
  one: string,
  other: string,
  openedAt = new Date().toISOString(),
): StoredConversation {
  // Looking first keeps a pair to one conversation. Nothing is awaited between this search and the
  // set below, so two requests can't both find nothing and create one each.
  const existing = findConversation(database, one, other);
  if (existing) return existing;
  const conversation: StoredConversation = {
    id: randomUUID(),
    people: [one, other],
    openedAt,
    backgroundUrl: null,
  };
  database.conversations.set(conversation.id, conversation);
  return conversation;
}

export const directHandlers = {
  conversations({ database, user }) {
    // Sorts by the newest message, or by the opening time while there is none, so a conversation
    // that was just opened appears near the top. The times are compared as texts, which matches
    // their order in time as long as they share the same ISO form.
    return [...database.conversations.values()]
      .filter(({ people }) => people.includes(user.id))
      .map(conversation => ({
        conversation,
        at: getMessages(database, conversation.id).at(-1)?.createdAt ?? conversation.openedAt,
      }))
      .sort((one, other) => other.at.localeCompare(one.at))
      .map(({ conversation }) => toDirectConversation(database, user, conversation));
  },

  openDm({ database, user, body }) {
    const other = getAccount(database, body(record({ userId: text() })).userId);
    // Must come before the search below, which needs two different ids.
    if (other.id === user.id) throw new Refusal(400, "You can't message yourself.");
    const shareServer = [...database.servers.values()].some(
      ({ members }) => members.has(user.id) && members.has(other.id),
    );
    // An existing conversation is enough by itself, so two people who are no longer friends and
    // share no server can still open their old one.
    if (!shareServer && !user.friends.has(other.id) && !findConversation(database, user.id, other.id))
      throw new Refusal(403, 'You must be friends or share a server.');
    return toDirectConversation(database, user, getOrCreateConversation(database, user.id, other.id));
  },

  dmHistory({ database, user, path, query }) {
    // The result is dropped, because the call is here to refuse people who may not read. It has to
    // come first: historyPage gets just the id and knows nothing about the user.
    getConversationFor(database, user, path.conversationId);
    return historyPage(database, path.conversationId, query.before).map(message =>
      toDirectMessage(database, message),
    );
  },

  dmPins({ database, user, path }) {
    getConversationFor(database, user, path.conversationId);
    return getPins(database, path.conversationId).map(message => toDirectMessage(database, message));
  },

  setDmBackground({ database, user, path, body }) {
    const conversation = getWritableConversation(database, user, path.conversationId);
    // An empty address becomes null as well, so null is the one value that means "no background".
    conversation.backgroundUrl = body(record({ url: orNull(ownUpload) })).url || null;
    const { id: conversationId, backgroundUrl } = conversation;
    // The background belongs to the conversation, not to one person, so both get the news,
    // including the one who changed it.
    database.hub.sendToPeople(conversation.people, 'ConversationUpdated', { conversationId, backgroundUrl });
    return { backgroundUrl };
  },

  markDirectRead({ database, user, path, body }) {
    getConversationFor(database, user, path.conversationId);
    markRead(database, user, path.conversationId, body(record({ messageId: number })).messageId);
  },

  markDirectUnread({ database, user, path, body }) {
    getConversationFor(database, user, path.conversationId);
    // Puts the mark just before the given message. For message 42 the mark becomes 41, so 42 and
    // everything after it is unread again.
    user.readUpTo.set(path.conversationId, body(record({ messageId: number })).messageId - 1);
  },
} satisfies Handlers<typeof directEndpoints>;

/**
 * Each list of checks follows the order of the arguments after the context, so a new argument
 * needs a check at the same position.
 */
export const directMethods = {
  SendDirectMessage: hubMethod(
    [text(), text(MAX_TEXT_LENGTH), orNull(attachmentCheck), orNull(number)],
    ({ database, user }, conversationId, content, attachment, replyToId) => {
      checkMessage(content, attachment);
      const conversation = getWritableConversation(database, user, conversationId);
      postDirect(database, conversation, { authorId: user.id, content, attachment, replyToId });
    },
  ),

  ForwardToDirect: hubMethod(
    [text(), text(MAX_TEXT_LENGTH), orNull(attachmentCheck), text()],
    ({ database, user }, conversationId, content, attachment, fromName) => {
      checkMessage(content, attachment);
      const conversation = getWritableConversation(database, user, conversationId);
      // The client merely proposes the name. It comes back unchanged if a readable message matches
      // it, and as an empty text otherwise. The message is posted in both cases.
      const forwardedFromName = findForwardedAuthor(database, user, fromName, { content, attachment });
      postDirect(database, conversation, { authorId: user.id, content, attachment, forwardedFromName });
    },
  ),

  CreateDirectPoll: hubMethod(
    [text(), text(300), list(text(150)), flag, orNull(minutesAhead)],
    ({ database, user }, conversationId, question, options, allowAdd, minutes) => {
      const conversation = getWritableConversation(database, user, conversationId);
      const poll = createPoll({ creatorId: user.id, question, options, allowAdd, minutes });
      // The empty content makes the list of conversations fall back to the poll's question.
      postDirect(database, conversation, { authorId: user.id, content: '', poll });
    },
  ),

  DirectTyping: hubMethod([text()], ({ database, user }, conversationId) => {
    const conversation = getWritableConversation(database, user, conversationId);
    // Nothing is stored, and the person who is typing isn't told.
    database.hub.sendToPeople([getOtherPersonId(conversation, user.id)], 'DirectTyping', { conversationId });
  }),

  BuzzDirect: hubMethod([text()], ({ database, user }, conversationId) => {
    const conversation = getWritableConversation(database, user, conversationId);
    // A card without a file: the url is just a marker and the size is 0. It is built here and goes
    // straight to postDirect, so attachmentCheck, which covers attachments from clients, doesn't
    // see it.
    const attachment = { url: 'buzz', name: 'Buzz', type: BUZZ_MIME, size: 0 };
    postDirect(database, conversation, { authorId: user.id, content: '', attachment });
    // Sent in addition to the message that was just posted, so a buzz stays in the history and
    // also causes a live event for both people.
    database.hub.sendToPeople(conversation.people, 'DirectBuzzReceived', {
      from: toPublicUser(user),
      conversationId,
    });
  }),

  EditDirectMessage: changes.edit,
  DeleteDirectMessage: changes.remove,
  AddDirectReaction: changes.addReaction,
  RemoveDirectReaction: changes.removeReaction,
  PinDirectMessage: changes.pin,
  VoteDirectPoll: changes.votePoll,
  AddDirectPollOption: changes.addPollOption,
  EndDirectPoll: changes.endPoll,
} satisfies HubMethods<DirectHubMethods>;
