/*
 * Fills a house with scripted chat. `talk` reads one text script per place and merges their lines
 * by time, then `say` stores each line as a message with its reply, reactions, attachment and
 * poll. After that come the read marks, with a few messages left unread for Sam, and from those
 * marks it works out who has seen each direct message. Accounts, channels and files have to be in
 * the house beforehand, since names and file sizes are looked up there.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import type { House } from '../house.ts';
import { accountNamed } from '../people/directory.ts';
import { conversationOf } from '../talk/direct.ts';
import { newPoll, vote } from '../talk/polls.ts';
import { markRead } from '../talk/readMarks.ts';
import { addMessage, messagesIn } from '../talk/store.ts';
import { readScript, type ScriptLine } from './script.ts';

const SCRIPTS = join(import.meta.dirname, 'talk');

/** What Sam, as whom one looks around first, has not read yet. */
const NEW_FOR_SAM = { 'kitchen-table': 3, 'match-day': 4, 'sam+maya': 2 };

/** The channel of that name, or the conversation of the two people in `sam+maya`. */
function placeNamed(house: House, name: string): string {
  // `sam+maya` splits into two names, while `match-day` has no plus and goes on to the channel
  // search. If two servers share a channel name, the first one found wins.
  const [one = '', other] = name.split('+');
  if (other) return conversationOf(house, accountNamed(house, one).id, accountNamed(house, other).id).id;
  for (const { channels } of house.servers.values()) {
    for (const channel of channels.values()) if (channel.name === name) return channel.id;
  }
  throw new Error(`The household has no channel ${name}.`);
}

function attachmentOf(
  { files }: House,
  { file, name, alt, spoiler }: NonNullable<ScriptLine['file']>,
  pictureUrl: (file: string) => string,
): OutgoingAttachment {
  const url = pictureUrl(file);
  // A picture that the house doesn't hold gives an empty type and size 0, not an error.
  const { type = '', bytes } = files.get(url) ?? {};
  return { url, name, type, size: bytes?.length ?? 0, alt, spoiler };
}

function say(house: House, placeId: string, line: ScriptLine, pictureUrl: (file: string) => string) {
  const idOf = (userName: string) => accountNamed(house, userName).id;
  const { answers, poll: planned, card } = line;
  // A reply names the opening words of its original, and the latest match in the same place wins.
  // The search runs before the new message is added, so a line can't match itself.
  const original = messagesIn(house, placeId).findLast(
    ({ content }) => answers && content.startsWith(answers),
  );
  // The text of a poll becomes its question, so the content stays empty. Call lengths are scripted
  // in minutes: 12 is stored as 720 seconds, and 0 still makes a call because only undefined means
  // none.
  const message = addMessage(house, {
    placeId,
    authorId: idOf(line.who),
    createdAt: new Date(line.at).toISOString(),
    content: planned ? '' : line.text,
    replyToId: original?.id ?? null,
    isPinned: line.isPinned ?? false,
    embed: card ? { ...card, imageUrl: card.imageUrl && pictureUrl(card.imageUrl) } : null,
    systemType: line.call === undefined ? null : 'call',
    callDurationSeconds: line.call === undefined ? null : line.call * 60,
    attachment: line.file ? attachmentOf(house, line.file, pictureUrl) : null,
  });
  for (const [emoji, names] of line.reactions) message.reactions.set(emoji, new Set(names.map(idOf)));
  if (planned) {
    const poll = newPoll({
      creatorId: message.authorId,
      question: line.text,
      options: planned.options.map(({ text }) => text),
      allowAdd: true,
      minutes: planned.minutes,
    });
    // Each `vote` gets the poll that the previous one returned. Option ids are matched by index,
    // so `newPoll` must keep the order of the options.
    message.poll = planned.options.reduce(
      (counted, { voters }, index) =>
        voters.reduce((sum, name) => vote(sum, idOf(name), poll.options[index]?.id ?? ''), counted),
      poll,
    );
  }
}

/** Fills channels and conversations with what was said so far. */
export function talk(house: House, pictureUrl: (file: string) => string) {
  const now = Date.now();
  const names = readdirSync(SCRIPTS).map(file => file.replace('.txt', ''));
  // Message ids ascend over all channels, so everything is said in the order of its time.
  const lines = names
    .flatMap(name => {
      const placeId = placeNamed(house, name);
      const script = readFileSync(join(SCRIPTS, `${name}.txt`), 'utf8');
      return readScript(script, now).map(line => ({ placeId, line }));
    })
    .sort((one, other) => one.line.at - other.line.at);
  for (const { placeId, line } of lines) say(house, placeId, line, pictureUrl);

  const yesterday = new Date(now - 24 * 3_600_000).toISOString();
  conversationOf(house, accountNamed(house, 'sam').id, accountNamed(house, 'jonas').id, yesterday);

  // This includes Sam, so his own marks have to be set after it.
  for (const placeId of house.messages.keys()) {
    for (const account of house.accounts.values()) markRead(house, account, placeId, 0);
  }
  const sam = accountNamed(house, 'sam');
  sam.muted = new Set([placeNamed(house, 'bot-corner')]);
  for (const [name, count] of Object.entries(NEW_FOR_SAM)) {
    const placeId = placeNamed(house, name);
    // For a count of 3 this is `at(-4)`: of 10 messages the seventh, which leaves the last three
    // unread. With 3 messages or fewer there is none, and the mark becomes 0.
    const lastRead = messagesIn(house, placeId).at(-count - 1);
    sam.readUpTo.set(placeId, lastRead?.id ?? 0);
  }
  for (const { id: placeId, people } of house.conversations.values()) {
    // Compares with the final read marks, so it has to stay last. Authors are not listed as having
    // seen their own messages.
    for (const reader of people) {
      const readUpTo = house.accounts.get(reader)?.readUpTo.get(placeId) ?? 0;
      for (const { id, authorId, seenBy } of messagesIn(house, placeId))
        if (authorId !== reader && id <= readUpTo) seenBy.add(reader);
    }
  }
}
