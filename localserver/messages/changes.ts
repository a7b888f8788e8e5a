/*
 * Edits, deletes, pins and reacts to messages, and changes the polls attached to them. Each method
 * gets the message through `getMessageFor`, which throws if the person lacks access, then changes
 * the stored message and finally sends the change out. Extra rules, such as being the author, are
 * checked before anything is changed. The poll methods share `changePoll` and only hand it a
 * function that turns the current poll into the next one.
 */
import type { Poll } from '#contract/chat/messages.ts';
import type { Opaque } from '#contract/opaque.ts';
import { flag, list, number, orNull, record, text } from '#rules/checks.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { opaqueId, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { hubMethod } from '../hub/methods.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { logModeration } from '../places/auditLog.ts';
import { findChannel, isAllowed } from '../places/membership.ts';
import { getMessageFor, getWritableConversation } from './access.ts';
import { addOption, editPoll, isOver, vote } from './polls.ts';
import { emojiCheck, setReaction } from './reactions.ts';
import {
  notifyOfReaction,
  sendDeleted,
  sendEdited,
  sendPinned,
  sendPoll,
  sendReactions,
} from './sendChanges.ts';
import { MAX_TEXT_LENGTH, removeMessage } from './store.ts';

/** Changes to existing messages. They work the same way in channels and direct conversations. */

export const edit = hubMethod([number, text(MAX_TEXT_LENGTH)], ({ database, user }, messageId, content) => {
  // Asking for `SendMessages` means that someone who may no longer post can't rewrite old messages
  // either. In a conversation, a block has the same effect.
  const message = getMessageFor(database, user, messageId, 'SendMessages');
  if (message.authorId !== user.id) throw new Refusal(403, 'Only the author can edit a message.');
  if (isBlank(content)) throw new Refusal(400, 'Write something first.');
  message.content = content;
  message.editedAt = new Date().toISOString();
  sendEdited(database, message);
});

/**
 * The place that the client sends is ignored. The message's own `chatId` decides which rules
 * apply.
 */
export const remove = hubMethod([text(), number], ({ database, user }, _placeId, messageId) => {
  // Being able to read is enough here, so authors can still delete their messages in a
  // conversation after a block.
  const message = getMessageFor(database, user, messageId);
  const server = findChannel(database, message.chatId)?.server;
  // In a direct conversation there is no `server`, so this leaves deletion to the author alone.
  if (message.authorId !== user.id && !(server && isAllowed(server, user.id, 'ManageMessages'))) {
    throw new Refusal(403, "You don't have permission to delete this message.");
  }
  // Only deleting someone else's message is logged as moderation, under the name of its author.
  if (server && message.authorId !== user.id) {
    logModeration(server, user, 'message_delete', getAccount(database, message.authorId).profile.displayName);
  }
  removeMessage(database, message);
  sendDeleted(database, message);
});

export const addReaction = hubMethod([number, emojiCheck], ({ database, user }, messageId, emoji) => {
  const message = getMessageFor(database, user, messageId, 'AddReactions');
  // Stops when the reaction changed nothing, so that sending the same one twice doesn't notify the
  // author again.
  if (!setReaction(message.reactions, user.id, emoji, true)) return;
  sendReactions(database, message);
  notifyOfReaction(database, user, message, emoji);
});

export const removeReaction = hubMethod([number, emojiCheck], ({ database, user }, messageId, emoji) => {
  // Unlike adding, taking back a reaction doesn't need `AddReactions`, so people can still do it
  // after losing that permission.
  const message = getMessageFor(database, user, messageId);
  if (setReaction(message.reactions, user.id, emoji, false)) sendReactions(database, message);
});

export const pin = hubMethod([number, flag], ({ database, user }, messageId, pinned) => {
  const message = getMessageFor(database, user, messageId);
  const server = findChannel(database, message.chatId)?.server;
  if (!server) {
    // Called only because it throws after a block. Otherwise either person in the conversation may
    // pin.
    getWritableConversation(database, user, message.chatId);
  } else if (!isAllowed(server, user.id, 'PinMessages') && !isAllowed(server, user.id, 'ManageMessages')) {
    throw new Refusal(403, "You don't have permission to pin messages here.");
  }
  message.isPinned = pinned;
  sendPinned(database, message);
});

/** Applies a change to an open poll. */
function changePoll(database: Database, account: Account, pollId: Opaque, change: (poll: Poll) => Poll) {
  // Polls are stored on their messages without an index of their own, so this searches all
  // messages for the id.
  const found = [...database.messageById.values()].find(({ poll }) => poll?.id === pollId);
  if (!found?.poll) throw new Refusal(404, 'That poll was deleted.');
  // Comes before the check for an ended poll, so that people without access learn nothing about
  // its state.
  const message = getMessageFor(database, account, found.id, 'SendMessages');
  if (isOver(found.poll)) throw new Refusal(400, 'That poll has ended.');
  // If `change` throws, the assignment below is never reached and the stored poll stays as it was.
  const poll = change(found.poll);
  message.poll = poll;
  sendPoll(database, message, poll);
}

function checkCreator({ creatorId }: Poll, user: Account) {
  if (creatorId !== user.id) throw new Refusal(403, 'Only the person who created the poll can do this.');
}

export const votePoll = hubMethod([opaqueId, opaqueId], ({ database, user }, pollId, optionId) =>
  changePoll(database, user, pollId, poll => vote(poll, user.id, optionId)),
);

export const addPollOption = hubMethod([opaqueId, text(150)], ({ database, user }, pollId, option) =>
  changePoll(database, user, pollId, poll => {
    // With `allowAdd` everyone who may post can add an option. Without it only the creator can.
    if (!poll.allowAdd) checkCreator(poll, user);
    return addOption(poll, option);
  }),
);

export const changePollText = hubMethod(
  [opaqueId, text(300), flag, list(record({ id: orNull(opaqueId), text: text(150) }))],
  ({ database, user }, pollId, question, allowAdd, options) =>
    changePoll(database, user, pollId, poll => {
      // Throwing inside the callback is enough to stop the change, because `changePoll` stores and
      // sends the poll only after the callback returns.
      checkCreator(poll, user);
      return editPoll(poll, question, allowAdd, options);
    }),
);

export const endPoll = hubMethod([opaqueId], ({ database, user }, pollId) =>
  changePoll(database, user, pollId, poll => {
    checkCreator(poll, user);
    // Returns a copy instead of setting `closed` on the stored poll, so replacing it stays the job
    // of `changePoll`.
    return { ...poll, closed: true };
  }),
);
