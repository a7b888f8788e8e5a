/*
 * Serves channel messages in two ways: request handlers that read history, pins, threads and
 * search results, and hub methods that change things over a live connection. Handlers check access
 * first, then turn stored messages into the form clients get with `toChannelMessage`. Sending,
 * forwarding and creating polls share one path: `getServerToPostIn` checks permission and
 * slowmode, then `postInChannel` stores and delivers. Each connection keeps a set of joined
 * channels, which `JoinChannel` and `LeaveChannel` change and `Typing` reads.
 */
import type {
  ChannelMessage,
  MessageHubMethods,
  messageEndpoints,
  OutgoingAttachment,
} from '#contract/chat/messages.ts';
import { flag, list, number, orNull, record, text } from '#rules/checks.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { minutesAhead } from '../checks.ts';
import type { Database } from '../database.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import type { Account } from '../people/accounts.ts';
import {
  type ChannelAccess,
  getChannelFor,
  getServerToChange,
  getVisibleChannelIds,
  isAllowed,
  requirePermission,
} from '../places/membership.ts';
import type { StoredServer } from '../places/stored.ts';
import { MUSIC_BOT_ID, runMusicCommand } from '../voice/music.ts';
import type { Handlers } from '../web/handlers.ts';
import * as changes from './changes.ts';
import { findForwardedAuthor } from './forwarded.ts';
import { createPoll } from './polls.ts';
import { attachmentCheck, checkMessage, postInChannel } from './post.ts';
import { markRead } from './readMarks.ts';
import { receiptHandlers } from './receipts.ts';
import { toChannelMessage } from './records.ts';
import { getMessages, getPins, historyPage, MAX_TEXT_LENGTH } from './store.ts';

const MAX_RESULTS = 50;

/** Returns how many seconds a member still has to wait in slowmode. Moderators never have to wait. */
export function slowmodeSecondsLeft(
  database: Database,
  { server, channel }: ChannelAccess,
  { id }: Account,
): number {
  // The setting is in seconds and timestamps are in milliseconds. A channel without the setting
  // counts as 0, so nobody waits.
  const wait = (channel.slowmodeSeconds ?? 0) * 1000;
  if (wait === 0 || isAllowed(server, id, 'BypassSlowmode') || isAllowed(server, id, 'ManageMessages'))
    return 0;
  // System messages are skipped because a join announcement is stored with the new member as its
  // author. Otherwise, joining would already start the wait.
  const last = getMessages(database, channel.id).findLast(
    ({ authorId, systemType }) => authorId === id && !systemType,
  );
  // Rounds up, so the wait is never shown as shorter than it is: with 10 seconds of slowmode and a
  // last message 3.4 seconds ago, 6.6 becomes 7. Once the time has passed the result is 0 or
  // negative, so callers must compare with 0 instead of testing for truth.
  return last ? Math.ceil((Date.parse(last.createdAt) + wait - Date.now()) / 1000) : 0;
}

export const slowmodeText = (seconds: number): string =>
  `Slowmode is on. Wait ${seconds} more ${seconds === 1 ? 'second' : 'seconds'}.`;

/**
 * Returns the channel's server. Rejects if the person isn't allowed to post there, or to attach files. Slowmode is not an
 * error: the result is null, and the client gets a separate event before the method returns.
 */
function getServerToPostIn(
  { database, user, connection }: Caller,
  channelId: string,
  attachment: OutgoingAttachment | null = null,
): StoredServer | null {
  // Permissions come before slowmode, so someone who may not post gets an error and not a waiting
  // time.
  const place = getChannelFor(database, user, channelId, 'SendMessages');
  if (attachment) requirePermission(place.server, user, 'AttachFiles');
  const seconds = slowmodeSecondsLeft(database, place, user);
  if (seconds <= 0) return place.server;
  connection.send('MessageRejected', {
    channelId,
    reason: slowmodeText(seconds),
  });
  return null;
}

export const messageHandlers = {
  history({ database, user, path, query }): readonly ChannelMessage[] {
    getChannelFor(database, user, path.channelId, 'ReadMessageHistory');
    return historyPage(database, path.channelId, query.before).map(message =>
      toChannelMessage(database, message),
    );
  },

  channelPins({ database, user, path }) {
    getChannelFor(database, user, path.channelId, 'ReadMessageHistory');
    return getPins(database, path.channelId).map(message => toChannelMessage(database, message));
  },

  thread({ database, user, path }) {
    getChannelFor(database, user, path.channelId, 'ReadMessageHistory');
    // The id arrives as text, but stored ids are numbers. Text that isn't a number becomes NaN,
    // which equals nothing, so the thread is then empty.
    const rootId = Number(path.messageId);
    // Finds the root and its direct replies. A reply to one of those replies belongs to that
    // reply's own thread.
    return getMessages(database, path.channelId)
      .filter(({ id, replyToId }) => id === rootId || replyToId === rootId)
      .map(message => toChannelMessage(database, message));
  },

  searchMessages({ database, user, path, query }) {
    const server = getServerToChange(database, user, path.serverId, 'ReadMessageHistory');
    const finds = createTextFilter(query.q ?? '');
    const findsAuthor = createTextFilter(query.from ?? '');
    // Starting from the visible channels means that `channelId` can only narrow the search, never
    // open a hidden channel. The author filter runs after the conversion because names come from
    // the account, not the stored message. The limit comes last, or matches by the wanted author
    // could be cut off by messages from others.
    return getVisibleChannelIds(server, user.id)
      .filter(id => !query.channelId || id === query.channelId)
      .flatMap(id => getMessages(database, id))
      .filter(
        ({ content, poll, attachment }) =>
          finds(content, poll?.question ?? '', attachment?.name ?? '') &&
          (!query.hasAttachment || attachment),
      )
      .sort((one, other) => other.id - one.id)
      .map(message => toChannelMessage(database, message))
      .filter(one => findsAuthor(one.authorName, one.authorDisplayName))
      .slice(0, MAX_RESULTS);
  },

  markChannelRead({ database, user, path, body }) {
    getChannelFor(database, user, path.channelId);
    markRead(database, user, path.channelId, body(record({ messageId: number })).messageId);
  },
  ...receiptHandlers,
} satisfies Handlers<typeof messageEndpoints>;

export const messageMethods = {
  JoinChannel: hubMethod([text()], ({ database, user, connection }, channelId) => {
    getChannelFor(database, user, channelId);
    // Joining counts for this connection, not for the account, so a second device has to join by
    // itself. `postInChannel` also reads this set, to choose who gets `ServerActivity`.
    connection.joinedChannels.add(channelId);
  }),

  LeaveChannel: hubMethod([text()], ({ connection }, channelId) => {
    // Needs no access check: removing an id that isn't there does nothing, and someone who lost
    // access can still leave.
    connection.joinedChannels.delete(channelId);
  }),

  SendMessage: hubMethod(
    [text(), text(MAX_TEXT_LENGTH), orNull(attachmentCheck), orNull(number)],
    (caller, chatId, content, attachment, replyToId) => {
      const { database, user } = caller;
      // Runs before the slowmode check, so an empty message is refused with an error even while
      // the author has to wait.
      checkMessage(content, attachment);
      const server = getServerToPostIn(caller, chatId, attachment);
      if (!server) return;
      postInChannel(database, server, { chatId, authorId: user.id, content, attachment, replyToId });
      // The command runs after the member's message is posted, so the bot's answer comes below it.
      // The answer goes straight to `postInChannel`, so slowmode doesn't hold it back.
      const answer = runMusicCommand(database, server, user, content);
      if (answer) postInChannel(database, server, { chatId, authorId: MUSIC_BOT_ID, content: answer });
    },
  ),

  ForwardToChannel: hubMethod(
    [text(), text(MAX_TEXT_LENGTH), orNull(attachmentCheck), text()],
    (caller, chatId, content, attachment, fromName) => {
      const { database, user } = caller;
      checkMessage(content, attachment);
      const server = getServerToPostIn(caller, chatId, attachment);
      if (!server) return;
      // The message stores the result of this lookup, not the name the client sent. Forwarded text
      // isn't passed to `runMusicCommand`, so forwarding a command doesn't run it.
      const forwardedFromName = findForwardedAuthor(database, user, fromName, { content, attachment });
      postInChannel(database, server, { chatId, authorId: user.id, content, attachment, forwardedFromName });
    },
  ),

  CreatePoll: hubMethod(
    [text(), text(300), list(text(150)), flag, orNull(minutesAhead)],
    (caller, chatId, question, options, allowAdd, minutes) => {
      const { database, user } = caller;
      const server = getServerToPostIn(caller, chatId);
      if (!server) return;
      // `getServerToPostIn` only asks for the general right to post, so polls need this extra
      // check before anything is stored.
      requirePermission(server, user, 'CreatePolls');
      const poll = createPoll({ creatorId: user.id, question, options, allowAdd, minutes });
      postInChannel(database, server, { chatId, authorId: user.id, content: '', poll });
    },
  ),

  Typing: hubMethod([text()], ({ database, user }, channelId) => {
    getChannelFor(database, user, channelId);
    // Leaves out all of the typist's own connections, including other devices. `send` is taken off
    // its connection here, so it has to work without `this`.
    for (const { userId, joinedChannels, send } of database.hub.connections) {
      if (userId !== user.id && joinedChannels.has(channelId)) {
        send('UserTyping', { channelId, userId: user.id });
      }
    }
  }),

  EditMessage: changes.edit,
  DeleteMessage: changes.remove,
  AddReaction: changes.addReaction,
  RemoveReaction: changes.removeReaction,
  PinMessage: changes.pin,
  VotePoll: changes.votePoll,
  AddPollOption: changes.addPollOption,
  EditPoll: changes.changePollText,
  EndPoll: changes.endPoll,
} satisfies HubMethods<MessageHubMethods>;
