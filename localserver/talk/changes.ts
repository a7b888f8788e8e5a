/*
 * Changes stored messages and their polls on behalf of a person. Each change first gets the
 * message through messageFor, which checks access to the place where it stands, then checks any
 * further rights, changes the stored message and tells the clients. Refusals are thrown before the
 * message is changed. Poll changes share one path, changePoll, which takes a function from the old
 * poll to the new one.
 */
import type { Poll } from '#contract/talk/messages.ts';
import { flag, list, number, orNull, Refusal, record, text } from '../checks.ts';
import type { Account, House } from '../house.ts';
import { hubMethod } from '../hub/methods.ts';
import { accountById } from '../people/directory.ts';
import { noteModeration } from '../places/auditLog.ts';
import { findChannel, may } from '../places/membership.ts';
import { conversationToWriteIn, messageFor } from './access.ts';
import { addOption, editPoll, isOver, vote } from './polls.ts';
import { LONGEST_TEXT, removeMessage } from './store.ts';
import { noticeReaction, tellDeleted, tellEdited, tellPinned, tellPoll, tellReactions } from './telling.ts';

/** What people do to messages that are already there: the same in channels and in direct conversations. */

export const edit = hubMethod([number, text(LONGEST_TEXT)], ({ house, user }, messageId, content) => {
  // In a direct conversation, any permission other than ReadMessageHistory also demands that
  // neither person blocked the other.
  const message = messageFor(house, user, messageId, 'SendMessages');
  if (message.authorId !== user.id) throw new Refusal(403, 'Only the author can edit a message.');
  // Holds even for a message with a file, which could have been sent without text.
  if (!content.trim()) throw new Refusal(400, 'The message is empty.');
  message.content = content;
  message.editedAt = new Date().toISOString();
  tellEdited(house, message);
});

export const remove = hubMethod([text(), number], ({ house, user }, _placeId, messageId) => {
  // Asks only for reading, so people can still delete their own messages in a conversation after a
  // block. The place comes from the message, not from the client.
  const message = messageFor(house, user, messageId);
  const server = findChannel(house, message.placeId)?.server;
  // Without a server, as in a direct conversation, only the author can delete.
  if (message.authorId !== user.id && !(server && may(server, user.id, 'ManageMessages'))) {
    throw new Refusal(403, 'You may not delete this message.');
  }
  // Only deleting somebody else's message is noted, not tidying up one's own.
  if (server && message.authorId !== user.id) {
    noteModeration(server, user, 'message_delete', accountById(house, message.authorId).profile.displayName);
  }
  removeMessage(house, message);
  tellDeleted(house, message);
});

export const addReaction = hubMethod([number, text(64)], ({ house, user }, messageId, emoji) => {
  const message = messageFor(house, user, messageId, 'AddReactions');
  const userIds = message.reactions.get(emoji) ?? new Set();
  // Repeating a reaction changes nothing, so nobody is told or notified twice.
  if (userIds.has(user.id)) return;
  // add returns the set itself, so this line adds the person and also stores a set that was just
  // created for a new emoji.
  message.reactions.set(emoji, userIds.add(user.id));
  tellReactions(house, message);
  noticeReaction(house, user, message, emoji);
});

export const removeReaction = hubMethod([number, text(64)], ({ house, user }, messageId, emoji) => {
  const message = messageFor(house, user, messageId);
  const userIds = message.reactions.get(emoji);
  // Covers both an emoji that nobody used and one that this person did not use.
  if (!userIds?.delete(user.id)) return;
  // Keeps the rule that every stored emoji has at least one person. With two people, the first
  // removal leaves one and the second removes the emoji.
  if (userIds.size === 0) message.reactions.delete(emoji);
  tellReactions(house, message);
});

export const pin = hubMethod([number, flag], ({ house, user }, messageId, pinned) => {
  const message = messageFor(house, user, messageId);
  const server = findChannel(house, message.placeId)?.server;
  if (!server) {
    // Called only for its check: messageFor above asked for reading alone, which a block still
    // allows.
    conversationToWriteIn(house, user, message.placeId);
  } else if (!may(server, user.id, 'PinMessages') && !may(server, user.id, 'ManageMessages')) {
    throw new Refusal(403, 'You may not pin messages here.');
  }
  message.isPinned = pinned;
  tellPinned(house, message);
});

/** Applies a change to an open poll. */
function changePoll(house: House, account: Account, pollId: string, change: (poll: Poll) => Poll) {
  // Messages are kept by message id, so a poll has to be searched for among all of them.
  const found = [...house.messageById.values()].find(({ poll }) => poll?.id === pollId);
  if (!found?.poll) throw new Refusal(404, 'That poll was deleted.');
  const message = messageFor(house, account, found.id, 'SendMessages');
  if (isOver(found.poll)) throw new Refusal(400, 'That poll is over.');
  // If change throws, the message keeps its old poll and nobody is told.
  const poll = change(found.poll);
  message.poll = poll;
  tellPoll(house, message, poll);
}

function checkCreator({ creatorId }: Poll, user: Account) {
  // Goes by the account alone. Permissions on the server, such as ManageMessages, make no
  // difference.
  if (creatorId !== user.id) throw new Refusal(403, 'Only whoever made the poll can do this.');
}

export const votePoll = hubMethod([text(), text()], ({ house, user }, pollId, optionId) =>
  changePoll(house, user, pollId, poll => vote(poll, user.id, optionId)),
);

export const addPollOption = hubMethod([text(), text(150)], ({ house, user }, pollId, option) =>
  changePoll(house, user, pollId, poll => {
    // With allowAdd everyone who passes changePoll may add an option, otherwise just the creator.
    if (!poll.allowAdd) checkCreator(poll, user);
    return addOption(poll, option);
  }),
);

export const changePollText = hubMethod(
  [text(), text(300), flag, list(record({ id: orNull(text()), text: text(150) }))],
  ({ house, user }, pollId, question, allowAdd, options) =>
    changePoll(house, user, pollId, poll => {
      // Here allowAdd gives others no rights, as it does for adding options.
      checkCreator(poll, user);
      return editPoll(poll, question, allowAdd, options);
    }),
);

export const endPoll = hubMethod([text()], ({ house, user }, pollId) =>
  changePoll(house, user, pollId, poll => {
    checkCreator(poll, user);
    return { ...poll, closed: true };
  }),
);
