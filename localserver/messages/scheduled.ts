import { randomUUID } from 'node:crypto';
import type { accountEndpoints, ScheduledTarget } from '#contract/people/account.ts';
import { either, moment, record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { accountById } from '../people/directory.ts';
import { channelFor } from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import { conversationToWriteIn } from './access.ts';
import { checkMessage, postDirect, postInChannel } from './post.ts';
import { LONGEST_TEXT } from './store.ts';
import type { StoredSchedule } from './stored.ts';

/** Where the author may write, or a refusal. Gives what posts there. */
function openTarget(database: Database, author: Account, target: ScheduledTarget): (content: string) => void {
  const authorId = author.id;
  if ('conversationId' in target) {
    const conversation = conversationToWriteIn(database, author, target.conversationId);
    return content => postDirect(database, conversation, { authorId, content });
  }
  const { server } = channelFor(database, author, target.channelId, 'SendMessages');
  return content => postInChannel(database, server, { chatId: target.channelId, authorId, content });
}

export function postDueMessages(database: Database, now: number) {
  for (const [id, { authorId, message }] of database.scheduled) {
    if (message.failed || Date.parse(message.sendAt) > now) continue;
    database.scheduled.delete(id);
    try {
      const author = accountById(database, authorId);
      if (author.isDisabled) throw new Refusal(403, 'This account is disabled.');
      openTarget(database, author, message)(message.content);
      database.hub.tellPeople([authorId], 'ScheduledSent');
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      database.scheduled.set(id, { authorId, message: { ...message, failed: true } });
      database.hub.tellPeople([authorId], 'ScheduledFailed');
    }
  }
}

function ownSchedule({ scheduled }: Database, { id }: Account, scheduledId: string): StoredSchedule {
  const found = scheduled.get(scheduledId);
  if (found?.authorId !== id) throw new Refusal(404, 'That message was sent or cancelled.');
  return found;
}

const whatAndWhen = { content: text(LONGEST_TEXT), sendAt: moment };

export const scheduledHandlers = {
  scheduled: ({ database, user, query }) =>
    [...database.scheduled.values()]
      .filter(({ authorId }) => authorId === user.id)
      .map(({ message }) => message)
      .filter(message =>
        'channelId' in message
          ? message.channelId === query.channelId
          : message.conversationId === query.conversationId,
      )
      .sort((one, other) => one.sendAt.localeCompare(other.sendAt)),

  schedule({ database, user, body }) {
    const { content, sendAt, ...target } = body(
      either(
        record({ channelId: text(), ...whatAndWhen }),
        record({ conversationId: text(), ...whatAndWhen }),
      ),
    );
    checkMessage(content, null);
    openTarget(database, user, target);
    const id = randomUUID();
    database.scheduled.set(id, { authorId: user.id, message: { id, content, sendAt, ...target } });
  },

  unschedule({ database, user, path }) {
    ownSchedule(database, user, path.scheduledId);
    database.scheduled.delete(path.scheduledId);
  },

  editScheduled({ database, user, path, body }) {
    const found = ownSchedule(database, user, path.scheduledId);
    if (found.message.failed) throw new Refusal(409, 'That message could not be sent.');
    const { content } = body(record({ content: text(LONGEST_TEXT) }));
    checkMessage(content, null);
    found.message = { ...found.message, content };
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
