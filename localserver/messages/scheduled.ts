/*
 * Stores messages to be posted later, and posts them once they are due. `openTarget` is the shared
 * gate: it runs when a message is scheduled and again when it is due, because rights may have
 * changed meanwhile. A message that is refused when due stays in the list, marked as failed, until
 * its author cancels it.
 */
import { randomUUID } from 'node:crypto';
import type { accountEndpoints, ScheduledTarget } from '#contract/people/account.ts';
import { either, moment, record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { getChannelFor } from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import { getWritableConversation } from './access.ts';
import { slowmodeSecondsLeft } from './messages.ts';
import { checkMessage, postDirect, postInChannel } from './post.ts';
import { MAX_TEXT_LENGTH } from './store.ts';
import type { StoredSchedule } from './stored.ts';

type OpenTarget = {
  /** Seconds until slowmode lets the author post. */
  readonly wait: number;
  /**
   * Doesn't check the wait itself, so callers have to look at `wait` first.
   */
  readonly post: (content: string) => void;
};

/**
 * Returns a function that posts to the target, and how long the author has to wait. Rejects if the author
 * isn't allowed to post there.
 */
function openTarget(database: Database, author: Account, target: ScheduledTarget): OpenTarget {
  const authorId = author.id;
  if ('conversationId' in target) {
    const conversation = getWritableConversation(database, author, target.conversationId);
    // Direct conversations have no slowmode.
    return { wait: 0, post: content => postDirect(database, conversation, { authorId, content }) };
  }
  const place = getChannelFor(database, author, target.channelId, 'SendMessages');
  return {
    wait: slowmodeSecondsLeft(database, place, author),
    post: content => postInChannel(database, place.server, { chatId: target.channelId, authorId, content }),
  };
}

export function postDueMessages(database: Database, now: number) {
  // Copied into an array, because the loop deletes and adds entries in the map. Failed messages
  // are left out, so they aren't tried again.
  const due = [...database.scheduled.values()]
    .filter(({ message }) => !message.failed && Date.parse(message.sendAt) <= now)
    .sort(byTime);
  for (const { authorId, message } of due) {
    const { id } = message;
    try {
      const author = getAccount(database, authorId);
      if (author.isDisabled) throw new Refusal(403, 'This account is disabled.');
      const { wait, post } = openTarget(database, author, message);
      // Stays scheduled for a later call. If one author has two messages due in a channel with 60
      // seconds of slowmode, the first is posted, and the second then finds a wait of about 60 and
      // is left for later.
      if (wait > 0) continue;
      // Removed before posting, so an unexpected error while posting can't send the same message
      // again on the next call.
      database.scheduled.delete(id);
      post(message.content);
      database.hub.sendToPeople([authorId], 'ScheduledSent');
    } catch (failure) {
      // An unexpected error ends the loop. The messages after it are still scheduled.
      if (!(failure instanceof Refusal)) throw failure;
      // The entry may already have been deleted above, so it is put back in full instead of being
      // changed.
      database.scheduled.set(id, { authorId, message: { ...message, failed: true } });
      database.hub.sendToPeople([authorId], 'ScheduledFailed');
    }
  }
}

/**
 * Compares the times as text, which relies on all of them having the same ISO format.
 */
const byTime = (one: StoredSchedule, other: StoredSchedule) =>
  one.message.sendAt.localeCompare(other.message.sendAt);

function getSchedule({ scheduled }: Database, { id }: Account, scheduledId: string): StoredSchedule {
  const found = scheduled.get(scheduledId);
  // Gives the same answer for an unknown id and for someone else's message, so it doesn't reveal
  // that the other one exists.
  if (found?.authorId !== id) throw new Refusal(404, 'That message has already been sent or cancelled.');
  return found;
}

const target = either(record({ channelId: text() }), record({ conversationId: text() }));
const contentAndTime = record({ content: text(MAX_TEXT_LENGTH), sendAt: moment });
/** `either` only reports the error of its last option, so the fields that both options share are checked separately. */
const planned = (value: unknown, name: string) => ({
  ...target(value, name),
  ...contentAndTime(value, name),
});

export const scheduledHandlers = {
  /** Without a channel or conversation, returns everything the user has scheduled. */
  scheduled: ({ database, user, query: { channelId, conversationId } }) =>
    [...database.scheduled.values()]
      .filter(({ authorId }) => authorId === user.id)
      .sort(byTime)
      .map(({ message }) => message)
      .filter(message => {
        if (!channelId && !conversationId) return true;
        // Compares only the field that the message has. When just a channel is asked for, direct
        // messages are compared with undefined and drop out.
        return 'channelId' in message
          ? message.channelId === channelId
          : message.conversationId === conversationId;
      }),

  schedule({ database, user, body }) {
    const { content, sendAt, ...target } = body(planned);
    checkMessage(content, null);
    // Called only for its access check. The wait is ignored, because slowmode matters when the
    // message is posted.
    openTarget(database, user, target);
    const id = randomUUID();
    database.scheduled.set(id, { authorId: user.id, message: { id, content, sendAt, ...target } });
  },

  unschedule({ database, user, path }) {
    // Rejects unless the message belongs to the user, so nothing is deleted in that case. Failed
    // messages can be removed this way too.
    getSchedule(database, user, path.scheduledId);
    database.scheduled.delete(path.scheduledId);
  },

  editScheduled({ database, user, path, body }) {
    const found = getSchedule(database, user, path.scheduledId);
    if (found.message.failed) throw new Refusal(409, 'That message could not be sent.');
    const { content } = body(record({ content: text(MAX_TEXT_LENGTH) }));
    checkMessage(content, null);
    // `found` is the object in the map, so this replaces the stored message without another `set`.
    // The time and the target stay the same.
    found.message = { ...found.message, content };
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
