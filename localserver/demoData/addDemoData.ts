/*
 * Builds a demo household in the given database from plain data: pictures, accounts, servers,
 * dens, people in rooms, and then the remaining content. The data refers to people, channels and
 * pictures by name, and later steps look up what earlier ones stored, so the order of the steps
 * matters. The picture look-up made first is handed on to the steps that need addresses. People
 * without a client appear present through connections whose send function does nothing.
 */
import { randomUUID } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { getFileType } from '#rules/fileTypes.ts';
import type { Database } from '../database.ts';
import { type Connection, createConnection } from '../hub/connections.ts';
import { addAccount, getAccountByName } from '../people/directory.ts';
import { befriend, unfriend } from '../people/friends.ts';
import { hashPassword } from '../people/passwords.ts';
import { addCategory, addChannel } from '../places/channels.ts';
import { addRole } from '../places/roles.ts';
import { addMember, addServer } from '../places/servers.ts';
import { getFloorPlan } from '../rooms/floorPlan.ts';
import { enterRoom } from '../rooms/people.ts';
import type { Visitor } from '../rooms/room.ts';
import type { StoredFile } from '../web/stored.ts';
import { storeFile, storePoster } from '../web/uploads.ts';
import { fillConversations } from './conversations.ts';
import { furnishDens } from './dens/furnishDens.ts';
import { fillStore } from './games/fillStore.ts';
import { fillConsole } from './history.ts';
import { demoPeople } from './people.ts';
import { fillPlans } from './plans.ts';
import { type Blueprint, blueprints, seats } from './servers.ts';
import { fillShelf } from './shelf.ts';
import { fillSoundboard } from './soundboard.ts';
import { fillWatchLibrary } from './watch/fillWatchLibrary.ts';

export const DEMO_PASSWORD = 'porchlight';

const PICTURES = join(import.meta.dirname, 'pictures');
const CLIPS = join(import.meta.dirname, 'clips');

/** Stores the household's pictures and clips. Returns a function that finds the address for a file name. */
function storePictures(database: Database): (file: string) => string {
  const addresses = new Map<string, string>();
  const posters = new Map<string, StoredFile>();
  for (const folder of [PICTURES, CLIPS]) {
    for (const name of readdirSync(folder)) {
      const file = { bytes: readFileSync(join(folder, name)), type: getFileType(name) };
      // Posters are set aside and get no address from this map. They are matched in a second loop,
      // because a clip may be read before its poster.
      if (name.endsWith('.poster.jpg')) posters.set(name, file);
      else addresses.set(name, storeFile(database, name, file));
    }
  }
  for (const [name, address] of addresses) {
    // For example, `porch.mp4` looks for `porch.poster.jpg`. A file without a poster is left as it
    // is.
    const poster = posters.get(name.replace(/\.\w+$/, '.poster.jpg'));
    if (poster) storePoster(database, address, poster);
  }
  return file => {
    const address = addresses.get(file);
    if (!address) throw new Error(`The household has no picture ${file}.`);
    return address;
  };
}

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();

/** Makes a person appear online although they have no client. */
export function addFakeConnection({ hub }: Database, userId: string, state: Partial<Connection>) {
  // Clients in a voice channel don't wait for audio from connections whose id starts with `bot:`.
  const connection = createConnection(`bot:${randomUUID()}`, userId, () => undefined);
  // `state` is spread last, so it wins over the values before it, `isLive: false` included.
  hub.connections.add({ ...connection, isLive: false, ...state });
}

/** Makes a person without a client appear in a 3D room. */
function sitInRoom(database: Database, userId: string, roomId: string, seat: number) {
  const visitor: Visitor = { id: `bot:${randomUUID()}`, userId, send: () => undefined, visit: null };
  database.lounge.connections.add(visitor);
  enterRoom(database, visitor, roomId);
  const { seats, heading } = getFloorPlan(database, roomId).layout;
  // A seat number that the floor plan doesn't have puts the person at 0, 0.
  const [x = 0, z = 0] = seats[seat] ?? [];
  // `visit` was null when the visitor was created, so the seat is applied only if `enterRoom` has
  // filled it in.
  if (visitor.visit) visitor.visit.avatar = { ...visitor.visit.avatar, x, z, seat, heading: heading(seat) };
}

async function addPeople(database: Database, pictureUrl: (file: string) => string) {
  // Hashed once, because all demo accounts share the password and can share the hash.
  const passwordHash = await hashPassword(DEMO_PASSWORD);
  // Looked up first so that a person without a face picture gets null, where `pictureUrl` would
  // throw.
  const faces = new Set(readdirSync(PICTURES));
  for (const {
    online,
    denSeat,
    character,
    extras,
    played = {},
    banner,
    nameplate,
    notes,
    ...given
  } of demoPeople) {
    const face = `face-${given.userName}.webp`;
    // `given` comes after the email and the picture addresses, so a person's data can replace
    // them. It can't replace the password hash, which follows it.
    const account = addAccount(database, {
      email: `${given.userName}@quorvel.example`,
      avatarUrl: faces.has(face) ? pictureUrl(face) : null,
      bannerUrl: banner ? pictureUrl(banner) : null,
      nameplateUrl: nameplate ? pictureUrl(nameplate) : null,
      ...given,
      passwordHash,
    });
    account.character = normalizeAppearance(character);
    account.extras = { ...account.extras, ...extras };
    for (const [game, minutes] of Object.entries(played)) {
      // The time is derived from the minutes played: 90 minutes become 1.5 hours ago, so the game
      // played longest counts as the one played least recently.
      account.played.set(game, { minutes, lastPlayedAt: hoursAgo(minutes / 60) });
    }
    if (!online) continue;
    const track = online.track && { ...online.track, artwork: pictureUrl(online.track.artwork ?? '') };
    addFakeConnection(database, account.id, { ...online, ...(track && { track }) });
  }
  // Needs a loop of its own, because the author of a note may come later in the list than the
  // person it is for.
  for (const { userName, notes = [] } of demoPeople) {
    for (const { by, ...note } of notes) {
      const { id: authorId, profile } = getAccountByName(database, by);
      const { displayName: authorName } = profile;
      getAccountByName(database, userName).notes.push({ id: randomUUID(), ...note, authorId, authorName });
    }
  }

  const people = [...database.accounts.values()].filter(({ profile }) => !profile.isBot);
  // Goes through ordered pairs, so `befriend` runs twice for each couple: 3 people make 6 calls.
  // Bots were left out above.
  for (const one of people) for (const other of people) if (one !== other) befriend(one, other);
  getAccountByName(database, 'maya').redecoratedAt = hoursAgo(1);
  getAccountByName(database, 'ines').redecoratedAt = hoursAgo(25);
  // Sam hasn't answered Luca's friend request yet.
  const [sam, luca] = [getAccountByName(database, 'sam'), getAccountByName(database, 'luca')];
  // Has to follow the loop that made everyone friends. The open request is then kept on the
  // account of the person who was asked.
  unfriend(sam, luca);
  sam.requestedBy.add(luca.id);
}

function build(database: Database, plan: Blueprint, pictureUrl: (file: string) => string) {
  const { name, iconColor, icon, banner } = plan;
  const server = addServer(database, { name, iconColor, ownerId: getAccountByName(database, plan.owner).id });
  server.info = {
    ...server.info,
    iconUrl: icon ? pictureUrl(icon) : null,
    bannerUrl: banner ? pictureUrl(banner) : null,
  };
  for (const userName of plan.members) addMember(database, server, getAccountByName(database, userName));
  for (const { people, ...role } of plan.roles) {
    const { id } = addRole(server, { ...role, hoist: true });
    // Members must have been added before this, because a role is put on the member's entry.
    // Someone in the role who isn't a member is skipped silently.
    for (const userName of people)
      server.members.get(getAccountByName(database, userName).id)?.roleIds.add(id);
  }
  for (const { category, type, rooms } of plan.categories) {
    const { id: categoryId } = addCategory(server, category);
    for (const room of rooms) addChannel(server, { ...room, type, categoryId });
  }
}

function seatPeople(database: Database) {
  const channels = [...database.servers.values()].flatMap(server => [...server.channels.values()]);
  for (const { who, channel: name, roomSeat, ...seat } of seats) {
    const { id: userId } = getAccountByName(database, who);
    // Searches the channels of all servers, and the first one with this name wins. An unknown name
    // gives null: the person is online but in no voice channel.
    const voiceChannelId = channels.find(channel => channel.name === name)?.id ?? null;
    addFakeConnection(database, userId, { ...seat, voiceChannelId });
    // Compared with undefined, because 0 is a valid seat number.
    if (voiceChannelId && roomSeat !== undefined) sitInRoom(database, userId, voiceChannelId, roomSeat);
  }
  for (const { userName, denSeat } of demoPeople) {
    const { id } = getAccountByName(database, userName);
    // A den's room goes by the id of its owner, so the same id is passed as the person and as the
    // room.
    if (denSeat !== undefined) sitInRoom(database, id, id, denSeat);
  }
}

/** Fills an empty database with people, servers, conversations and pictures. */
export async function addDemoData(database: Database) {
  const pictureUrl = storePictures(database);
  // Awaited, because the servers built next look up their owners and members by user name.
  await addPeople(database, pictureUrl);
  for (const plan of blueprints) build(database, plan, pictureUrl);
  // Dens must be furnished before anyone sits down in them.
  furnishDens(database, pictureUrl);
  seatPeople(database);
  fillSoundboard(database);
  fillShelf(database);
  fillStore(database);
  fillConversations(database, pictureUrl);
  fillPlans(database, pictureUrl);
  fillWatchLibrary(database);
  fillConsole(database);
}
