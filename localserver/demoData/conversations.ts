/*
 * Fills the chats of the demo household from text scripts and then sets up who has read what.
 * `fillConversations` finds a chat for each script by its file name, merges the lines of all
 * scripts by time, and hands them one by one to `addLine`, which stores a message with its reply,
 * reactions, attachment or poll. Read marks come last, because they are worked out from the stored
 * messages. The accounts, channels and picture files that the scripts name must be in the database
 * before this runs.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { Database } from '../database.ts';
import { getOrCreateConversation } from '../messages/direct.ts';
import { createPoll, vote } from '../messages/polls.ts';
import { markRead } from '../messages/readMarks.ts';
import { addMessage, getMessages } from '../messages/store.ts';
import { getAccountByName } from '../people/directory.ts';
import { readScript, type ScriptLine } from './script.ts';

const SCRIPTS = join(import.meta.dirname, 'conversations');

/** Number of unread messages for Sam, the account that people try first. */
const UNREAD_BY_SAM = { 'kitchen-table': 3, 'match-day': 4, 'sam+maya': 2 };

/**
 * Returns the id of the channel with this name, or of the conversation between two people for a name such as `sam+maya`.
 */
function findChatId(database: Database, name: string): string {
  // `sam+maya` splits into two user names. `match-day` leaves `other` undefined, so the search
  // through the channels below is used.
  const [one = '', other] = name.split('+');
  if (other)
    return getOrCreateConversation(
      database,
      getAccountByName(database, one).id,
      getAccountByName(database, other).id,
    ).id;
  // The first channel with this name wins, so a name used in two servers leads to the server that
  // comes first.
  for (const { channels } of database.servers.values()) {
    for (const channel of channels.values()) if (channel.name === name) return channel.id;
  }
  throw new Error(`The household has no channel ${name}.`);
}

function createAttachment(
  { files }: Database,
  { file, name, alt, spoiler }: NonNullable<ScriptLine['file']>,
  pictureUrl: (file: string) => string,
): OutgoingAttachment {
  const url = pictureUrl(file);
  // A file that isn't in the database doesn't stop the fill: the attachment then gets an empty
  // type and size 0.
  const { type = '', bytes } = files.get(url) ?? {};
  return { url, name, type, size: bytes?.length ?? 0, alt, spoiler };
}

function addLine(database: Database, chatId: string, line: ScriptLine, pictureUrl: (file: string) => string) {
  const getId = (userName: string) => getAccountByName(database, userName).id;
  const { answers, poll: planned, card } = line;
  // `answers` is the beginning of the message being replied to, and the last match in the chat is
  // taken. Lines are added in the order of their time, so a reply only finds messages that came
  // before it. A poll can't be found by its question, because its message has no content.
  const original = getMessages(database, chatId).findLast(
    ({ content }) => answers && content.startsWith(answers),
  );
  const message = addMessage(database, {
    chatId,
    authorId: getId(line.who),
    createdAt: new Date(line.at).toISOString(),
    content: planned ? '' : line.text,
    replyToId: original?.id ?? null,
    isPinned: line.isPinned ?? false,
    embed: card ? { ...card, imageUrl: card.imageUrl && pictureUrl(card.imageUrl) } : null,
    systemType: line.call === undefined ? null : 'call',
    callDurationSeconds: line.call === undefined ? null : line.call * 60,
    attachment: line.file ? createAttachment(database, line.file, pictureUrl) : null,
  });
  for (const [emoji, names] of line.reactions) message.reactions.set(emoji, new Set(names.map(getId)));
  // For a poll, the line's text becomes the question, which is why the content above stays empty.
  if (planned) {
    const poll = createPoll({
      creatorId: message.authorId,
      question: line.text,
      options: planned.options.map(({ text }) => text),
      allowAdd: true,
      minutes: planned.minutes,
    });
    // Each vote starts from the result of the one before, so two options with 2 and 1 voters take
    // three calls in a row. Options are matched by index, so `createPoll` has to keep their order.
    message.poll = planned.options.reduce(
      (counted, { voters }, index) =>
        voters.reduce((sum, name) => vote(sum, getId(name), poll.options[index]?.id ?? ''), counted),
      poll,
    );
  }
}

export function fillConversations(database: Database, pictureUrl: (file: string) => string) {
  // Taken once, so that times in all scripts count from the same moment.
  const now = Date.now();
  const names = readdirSync(SCRIPTS).map(file => file.replace('.txt', ''));
  // Message ids increase across all channels, so all lines are added in the order of their time.
  const lines = names
    .flatMap(name => {
      const chatId = findChatId(database, name);
      const script = readFileSync(join(SCRIPTS, `${name}.txt`), 'utf8');
      return readScript(script, now).map(line => ({ chatId, line }));
    })
    .sort((one, other) => one.line.at - other.line.at);
  for (const { chatId, line } of lines) addLine(database, chatId, line, pictureUrl);

  const yesterday = new Date(now - 24 * 3_600_000).toISOString();
  getOrCreateConversation(
    database,
    getAccountByName(database, 'sam').id,
    getAccountByName(database, 'jonas').id,
    yesterday,
  );

  // Everything is marked as read for everyone first. Sam's marks are lowered afterwards; the other
  // way round, the unread messages would disappear.
  for (const chatId of [...database.messages.keys(), ...database.tables.keys()]) {
    for (const account of database.accounts.values()) markRead(database, account, chatId, 0);
  }
  const sam = getAccountByName(database, 'sam');
  sam.muted = new Set([findChatId(database, 'bot-corner')]);
  for (const [name, count] of Object.entries(UNREAD_BY_SAM)) {
    const chatId = findChatId(database, name);
    // With 10 messages and a count of 3, `at(-4)` is the seventh, so the last three stay unread. A
    // chat with no more messages than the count gets the mark 0.
    const lastRead = getMessages(database, chatId).at(-count - 1);
    sam.readUpTo.set(chatId, lastRead?.id ?? 0);
  }
  // Only conversations between people get `seenBy` here, not channels. This uses the final marks,
  // so Sam hasn't seen Maya's messages among the last two in `sam+maya`. Authors aren't listed as
  // readers of their own messages.
  for (const { id: chatId, people } of database.conversations.values()) {
    for (const reader of people) {
      const readUpTo = database.accounts.get(reader)?.readUpTo.get(chatId) ?? 0;
      for (const { id, authorId, seenBy } of getMessages(database, chatId))
        if (authorId !== reader && id <= readUpTo) seenBy.add(reader);
    }
  }
}
