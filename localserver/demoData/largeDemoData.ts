/*
 * Fills a database that already has Maya and The Back Porch with invented people, chats, servers
 * and library entries for load checks. The generated accounts are collected into one array first,
 * and the later steps take slices of it, so a person's position decides which friendships, chats,
 * servers and connections they get. Nearly all variety comes from remainders of a running counter,
 * so names, roles and texts repeat from run to run while ids and times do not. Marking the chats
 * as read has to stay last, because it covers just the chats and messages that exist by then.
 */
import { randomUUID } from 'node:crypto';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import { ROLE_TEMPLATES } from '#rules/roleTemplates.ts';
import type { Database } from '../database.ts';
import { createCollection, createEntry, getLibrary } from '../library/watch/library.ts';
import { addMessage } from '../messages/store.ts';
import type { Account } from '../people/accounts.ts';
import { addAccount, getAccountByName } from '../people/directory.ts';
import { befriend } from '../people/friends.ts';
import { addCategory, addChannel } from '../places/channels.ts';
import { addEvent } from '../places/events.ts';
import { addRole } from '../places/roles.ts';
import { addMember, addServer } from '../places/servers.ts';
import type { StoredServer } from '../places/stored.ts';
import { addFakeConnection } from './addDemoData.ts';
import { getServerByName } from './servers.ts';

/**
 * There are 17 first and 15 last names. As these lengths share no factor, the pairs repeat only
 * after 255 people, and the number at the end of the name keeps even those apart.
 */
const FIRST_NAMES = 'Ava Ben Cleo Dan Eva Finn Gus Hana Ivo Jana Kai Lea Milo Nina Omar Pia Quin'.split(' ');
const LAST_NAMES = 'Abel Brook Cole Dale Ellis Frost Gray Hale Jones Kerr Lane Moss North Oaks Page'.split(
  ' ',
);

/**
 * A negative argument gives a time in the future, which the events of `enlargeServer` use.
 */
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();

function* newcomers(database: Database): Iterable<Account> {
  // Collected before the first new account is added, so only avatars of earlier accounts are
  // reused. Accounts without an avatar add nothing to the list.
  const faces = [...database.accounts.values()].flatMap(({ profile }) => profile.avatarUrl ?? []);
  for (let at = 1; at <= 1_990; at++) {
    const name = `${FIRST_NAMES[at % FIRST_NAMES.length]} ${LAST_NAMES[at % LAST_NAMES.length]} ${at}`;
    const account = addAccount(database, {
      userName: `guest${at}`,
      displayName: name,
      email: `guest${at}@quorvel.example`,
      passwordHash: '',
      avatarUrl: faces[at % (2 * faces.length)] ?? null,
      customStatus: at % 4 ? null : 'Somewhere nice',
    });
    // Every second person gets this same shared value, so it must not be changed in place for one
    // of them.
    if (at % 2) account.character = DEFAULT_APPEARANCE;
    yield account;
  }
}

/** Makes the household's own server as large as a server can be expected to get. */
function enlargeServer(database: Database, porch: StoredServer, people: readonly Account[]) {
  const roles = Array.from({ length: 147 }, (_, at) =>
    addRole(porch, {
      name: `Role ${at + 1}`,
      color: ROLE_TEMPLATES[at % ROLE_TEMPLATES.length]?.color ?? null,
      hoist: at % 10 === 0,
    }),
  );
  // The remainder starts at 1, so `topic-1` goes into Corner 2 and `topic-12` into Corner 1. Every
  // eighth channel is a voice channel, which makes 36 of the 292.
  const categories = Array.from({ length: 12 }, (_, at) => addCategory(porch, `Corner ${at + 1}`));
  for (let at = 1; at <= 292; at++) {
    const categoryId = categories[at % categories.length]?.id ?? null;
    addChannel(porch, { name: `topic-${at}`, type: at % 8 ? 'Text' : 'Voice', categoryId });
  }
  for (const [at, person] of people.entries()) {
    // Must come before the roles: for someone who is not in `porch.members`, the optional chaining
    // below would skip them without an error.
    addMember(database, porch, person);
    for (const step of [0, 31, 62]) {
      // Gives each person three different roles. Person 0 gets the roles at 0, 31 and 62, and
      // person 20 those at 140, 24 and 55. Since 147 is a multiple of 7, the pattern starts again
      // at person 21, so 63 of the roles are shared out here and the other 84 stay without these
      // people.
      const role = roles[(at * 7 + step) % roles.length];
      if (role) porch.members.get(person.id)?.roleIds.add(role.id);
    }
  }
  // Each of the first 200 people hosts one event. The first starts 24 hours from now and the last
  // 223 hours from now, one hour apart.
  for (const [at, { id }] of people.slice(0, 200).entries()) {
    addEvent(database, porch, id, {
      name: `Evening ${at + 1}`,
      description: 'Come along.',
      locationType: 'External',
      channelId: null,
      externalLocation: 'The porch',
      startTime: minutesAgo(-60 * (at + 24)),
      frequency: 'DoesNotRepeat',
      coverImageUrl: null,
    });
  }
}

/** Adds a channel with days of messages, which use everything that a message can contain. */
function addLongConversation(database: Database, porch: StoredServer, people: readonly Account[]) {
  // A map keeps its insertion order, so this is the category that was added first, or undefined if
  // there is none.
  const [categoryId] = porch.categories.keys();
  const { id: chatId } = addChannel(porch, {
    name: 'long-talk',
    type: 'Text',
    categoryId: categoryId ?? null,
  });
  const pictures = [...database.files].filter(([, { type }]) => type === 'image/webp');
  const lines = 5_000;
  for (let at = 1; at <= lines; at++) {
    // Without any WebP file the remainder is NaN, the lookup finds nothing, and all messages go
    // without an attachment.
    const [url, file] = pictures[at % pictures.length] ?? [];
    const picture = url && file && { url, name: 'picture.webp', type: file.type, size: file.bytes.length };
    const message = addMessage(database, {
      chatId,
      authorId: people[(at >> 1) % 300]?.id ?? '',
      createdAt: minutesAgo(lines - at),
      content: `Line ${at}. ${'The kettle is on and the **good** blanket is by the door. '.repeat(at % 4)}`,
      attachment: (at % 6 === 0 && picture) || null,
      replyToId: at % 9 === 0 ? database.newestMessageId - 3 : null,
    });
    if (at % 4 === 0) message.reactions.set('🧡', new Set(people.slice(at % 100, 120).map(({ id }) => id)));
  }
}

/** Adds many friends for someone, and even more people they have talked to. */
function addFriends(database: Database, owner: Account, people: readonly Account[]) {
  for (const friend of people.slice(0, 490)) befriend(owner, friend);
  // The first 490 people are friends as well, and the other 500 have only a conversation. Each
  // conversation opens at the very time of its single message.
  for (const [at, { id: authorId }] of people.slice(0, 990).entries()) {
    const id = randomUUID();
    const openedAt = minutesAgo(60 * (at + 24));
    database.conversations.set(id, { id, people: [owner.id, authorId], openedAt, backgroundUrl: null });
    addMessage(database, {
      chatId: id,
      authorId,
      content: 'Hello again, how was the trip?',
      createdAt: openedAt,
    });
  }
}

function fillLibrary(database: Database, owner: Account) {
  const titles = [...(database.watchCatalog?.values() ?? [])];
  const collection = createCollection('Everything');
  for (let at = 0; at < 3_000; at++) {
    // The catalog is repeated until there are enough entries, and the number in the title tells
    // the copies apart. If the catalog is missing or empty, the fallback makes `Film 1`, `Film 2`
    // and so on, without poster, year or genres.
    const { kind, title, poster, year, genres } = titles[at % titles.length] ?? {
      kind: 'movie',
      title: 'Film',
    };
    collection.entries.push(createEntry({ kind, title: `${title} ${at + 1}`, poster, year, genres }));
  }
  getLibrary(database, owner.id).collections.push(collection);
}

/**
 * Adds a large circle of people around Maya, to check that everything stays fast: 2,000 people, 600 of them online, and 300
 * channels and 150 roles on the household's server. She has 100 servers, 500 friends and 1,000 conversations.
 */
export function addLargeDemoData(database: Database) {
  const maya = getAccountByName(database, 'maya');
  // Throws if the server does not exist, before anything has been added.
  const porch = getServerByName(database, 'The Back Porch');
  const people = [...newcomers(database)];
  addLongConversation(database, porch, people);
  enlargeServer(database, porch, people);
  addFriends(database, maya, people);
  fillLibrary(database, maya);
  for (let at = 0; at < 97; at++) {
    const owner = people[at] ?? maya;
    const server = addServer(database, { name: `Place ${at + 1}`, iconColor: '#6a5bb0', ownerId: owner.id });
    for (let room = 1; room <= 12; room++)
      addChannel(server, { name: `room-${room}`, type: room % 4 ? 'Text' : 'Voice' });
    // Each window of 30 people starts 15 after the previous one, so neighbouring servers share
    // half of their people. The windows begin at person 100 and the owners are persons 0 to 96, so
    // no owner is also in a window.
    for (const person of [maya, ...people.slice(at * 15 + 100, at * 15 + 130)])
      addMember(database, server, person);
  }
  for (const { id } of people.slice(0, 590)) addFakeConnection(database, id, {});
  // Uses the newest id of the whole database for every chat instead of looking up each chat's own
  // last message.
  for (const chatId of database.messages.keys()) maya.readUpTo.set(chatId, database.newestMessageId);
}
