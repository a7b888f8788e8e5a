/*
 * Manages the channels and categories of a server. A changing handler first gets the server
 * through a permission check, then validates the body, replaces the stored entries, and finally
 * tells all members that something changed. Channels and categories are kept in maps by id, and
 * their order comes only from `position`, so lists are sorted when they are read. Stored entries
 * are replaced by changed copies rather than edited in place.
 */
import { randomUUID } from 'node:crypto';
import type { Channel, ChannelCategory, channelEndpoints } from '#contract/places/servers.ts';
import { filled, list, oneOf, optional, orNull, record, text } from '#rules/checks.ts';
import { getKeys } from '#rules/keys.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import { existingId, ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { getMessages } from '../messages/store.ts';
import type { Account } from '../people/accounts.ts';
import { rearrangeRoom } from '../rooms/rearrange.ts';
import type { Handlers } from '../web/handlers.ts';
import { removeEveryoneFromChannel } from './lostAccess.ts';
import { getServerFor, getServerToChange, isAllowed } from './membership.ts';
import type { StoredServer } from './stored.ts';

/**
 * Channels and categories both have a position, so they share the sorting and reordering below.
 */
type Positioned = { readonly position: number };

const byPosition = (one: Positioned, other: Positioned) => one.position - other.position;

/** Sorts the entries in the given order. Entries that are missing from it go to the end. */
function reorder<Entry extends Positioned>(entries: Map<string, Entry>, order: readonly string[]) {
  // The current order is taken first, so that entries missing from the new order keep their order
  // among themselves.
  const others = [...entries].sort(([, one], [, other]) => byPosition(one, other)).map(([id]) => id);
  // The set keeps the first occurrence of each id. With a, b, c and the order c, b, the merged
  // list is c, b, a, which become positions 0, 1 and 2.
  for (const [position, id] of [...new Set([...order, ...others])].entries()) {
    const entry = entries.get(id);
    // An id that doesn't exist is skipped but uses up its number. The gap does no harm, because
    // positions are only compared.
    if (entry) entries.set(id, { ...entry, position });
  }
}

const nameCheck = filled(64, 'Enter a name.');

/** Adds a channel below the others. */
export function addChannel(
  { channels }: StoredServer,
  given: Pick<Channel, 'name' | 'type'> & Partial<Channel>,
): Channel {
  // The given values come last and replace the defaults. A property that is present but undefined
  // would replace its default too.
  const channel: Channel = {
    id: randomUUID(),
    topic: null,
    categoryId: null,
    position: channels.size,
    roomTheme: given.type === 'Voice' ? 'Lounge' : 'None',
    backgroundUrl: null,
    ...given,
  };
  channels.set(channel.id, channel);
  return channel;
}

export function addCategory({ categories }: StoredServer, name: string): ChannelCategory {
  // `isBots` is false, so `getCategoryToChange` accepts the new category for renaming and
  // deleting.
  const category = { id: randomUUID(), name, position: categories.size, isBots: false };
  categories.set(category.id, category);
  return category;
}

/** Returns the server if the person can manage its channels. */
const getServerToArrange = (database: Database, user: Account, { serverId }: { readonly serverId: string }) =>
  getServerToChange(database, user, serverId, 'ManageChannels');

/**
 * The check is created per request, because only the categories of this server are valid. An id
 * from another server is refused.
 */
const createCategoryCheck = ({ categories }: StoredServer) =>
  existingId(categories, 'That category does not exist.');

/** Returns a category that can be renamed or deleted. Rejects if it is managed by the bots. */
function getCategoryToChange({ categories }: StoredServer, categoryId: string): ChannelCategory {
  const category = categories.get(categoryId);
  if (!category) throw new Refusal(404, 'That category does not exist.');
  if (category.isBots) throw new Refusal(400, 'This category is managed by the bots.');
  return category;
}

function getChannel({ channels }: StoredServer, channelId: string): Channel {
  const channel = channels.get(channelId);
  if (!channel) throw new Refusal(404, 'That channel does not exist.');
  return channel;
}

/**
 * Puts a changed copy in the map and returns it. An object that was read earlier keeps its old
 * values, so callers continue with the result. Rejects with 404 if the server doesn't have the
 * channel.
 */
export function changeChannel(server: StoredServer, channelId: string, changes: Partial<Channel>): Channel {
  const changed = { ...getChannel(server, channelId), ...changes };
  server.channels.set(channelId, changed);
  return changed;
}

/** Deletes a channel and everything in it. Events that were planned there no longer have a location. */
export function removeChannel(database: Database, { channels }: StoredServer, channelId: string) {
  // People leave first, while the channel and its data still exist.
  removeEveryoneFromChannel(database, channelId);
  channels.delete(channelId);
  // Messages are also indexed by their own id. That index has to be cleared while the channel's
  // messages can still be listed, because deleting by channel id doesn't touch it.
  for (const { id } of getMessages(database, channelId)) database.messageById.delete(id);
  // All of these are keyed by channel id, so one loop covers them. Data of a new kind that is kept
  // per channel belongs in this list.
  for (const kept of [database.messages, database.tables, database.memories, database.lounge.rooms])
    kept.delete(channelId);
  // Setting an existing key during the iteration is fine: a Map keeps the entry's place and
  // doesn't visit it again.
  for (const event of database.events.values())
    if (event.channelId === channelId) database.events.set(event.id, { ...event, channelId: null });
}

/**
 * The event carries no channel data, so it can go to all members, including those who may not view
 * channels.
 */
export function sendChannelsChanged({ hub }: Database, { members }: StoredServer) {
  hub.sendToPeople(members.keys(), 'ChannelsChanged');
}

/**
 * Only the shape is checked here. Repeated, unknown and missing ids are dealt with by `reorder`.
 */
const orderCheck = record({ order: list(text()) });

export const channelHandlers = {
  serverChannels({ database, user, path }) {
    const server = getServerFor(database, user, path.serverId);
    // A member without ViewChannels gets an empty list instead of an error.
    return isAllowed(server, user.id, 'ViewChannels') ? [...server.channels.values()].sort(byPosition) : [];
  },

  createChannel({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    const given = body(
      record({
        name: nameCheck,
        type: oneOf('Text', 'Voice'),
        topic: optional(text(1000)),
        categoryId: createCategoryCheck(server),
      }),
    );
    // An empty or undefined topic is stored as null. If it stayed undefined, it would replace the
    // default in `addChannel`.
    const channel = addChannel(server, { ...given, topic: given.topic || null });
    sendChannelsChanged(database, server);
    return channel;
  },

  updateChannel({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    const changes = body(
      record({
        name: optional(nameCheck),
        topic: optional(text(1000)),
        roomTheme: optional(oneOf(...getKeys(ROOM_LAYOUTS))),
      }),
    );
    // The theme has to be read before the change, because `changeChannel` replaces the entry. If
    // the channel doesn't exist, this is undefined and the next line rejects.
    const themeBefore = server.channels.get(path.channelId)?.roomTheme;
    const channel = changeChannel(server, path.channelId, changes);
    sendChannelsChanged(database, server);
    // Choosing the theme that the channel already has leaves the room as it is.
    if (channel.roomTheme !== themeBefore) rearrangeRoom(database, channel.id, true);
    return channel;
  },

  deleteChannel({ database, user, path }) {
    const server = getServerToArrange(database, user, path);
    // `removeChannel` deletes messages and other data by channel id alone. Looking the channel up
    // in this server first makes sure that someone who manages one server can't delete the content
    // of another.
    removeChannel(database, server, getChannel(server, path.channelId).id);
    sendChannelsChanged(database, server);
    // Events that were planned in the channel have just lost their location, so members are told
    // about that as well.
    database.hub.sendToPeople(server.members.keys(), 'EventsChanged', { serverId: path.serverId });
  },

  reorderChannels({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    reorder(server.channels, body(orderCheck).order);
    sendChannelsChanged(database, server);
  },

  moveChannel({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    // The whole body is validated before anything changes, so an invalid category or order doesn't
    // leave the channel half moved.
    const { categoryId, order } = body(
      record({ categoryId: createCategoryCheck(server), order: list(text()) }),
    );
    changeChannel(server, path.channelId, { categoryId });
    // Positions run through the whole server and not through each category, so the order covers
    // channels of all categories.
    reorder(server.channels, order);
    sendChannelsChanged(database, server);
  },

  setChannelBackground({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    // Null removes the background. Any other value has to be a picture uploaded to this server,
    // not a link to another site.
    const { url } = body(record({ url: orNull(ownUpload) }));
    const channel = changeChannel(server, path.channelId, { backgroundUrl: url || null });
    sendChannelsChanged(database, server);
    return channel;
  },

  serverCategories: ({ database, user, path }) =>
    [...getServerFor(database, user, path.serverId).categories.values()].sort(byPosition),

  createCategory({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    addCategory(server, body(record({ name: nameCheck })).name);
    sendChannelsChanged(database, server);
  },

  renameCategory({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    // The lookup also refuses categories that the bots manage, before the new name is read.
    const category = getCategoryToChange(server, path.categoryId);
    server.categories.set(category.id, {
      ...category,
      name: body(record({ name: nameCheck })).name,
    });
    sendChannelsChanged(database, server);
  },

  /** The category's channels stay, without a category. */
  deleteCategory({ database, user, path }) {
    const server = getServerToArrange(database, user, path);
    server.categories.delete(getCategoryToChange(server, path.categoryId).id);
    // `changeChannel` replaces entries under their existing keys, so the loop still visits each
    // channel once. Without this step, channels would point to a category that no longer exists.
    for (const { id, categoryId } of server.channels.values()) {
      if (categoryId === path.categoryId) changeChannel(server, id, { categoryId: null });
    }
    sendChannelsChanged(database, server);
  },

  reorderCategories({ database, user, path, body }) {
    const server = getServerToArrange(database, user, path);
    // Works like `reorderChannels`, so categories that are missing from the order also move to the
    // end.
    reorder(server.categories, body(orderCheck).order);
    sendChannelsChanged(database, server);
  },
} satisfies Handlers<typeof channelEndpoints>;
