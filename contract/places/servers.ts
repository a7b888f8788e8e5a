import { del, get, patch, post } from '../endpoint.ts';
import { NAMED, optional } from '../model.ts';
import { serverPath } from '../pathArgs.ts';
import type { CharacterAppearance } from '../people/character.ts';
import { PERSON, type PublicUser } from '../people/session.ts';
import { type PermissionBits, ROLE, type ServerRole } from './roles.ts';

export type Server = {
  readonly id: string;
  readonly name: string;
  readonly iconColor: string | null;
  readonly iconUrl: string | null;
  readonly bannerUrl: string | null;
  readonly ownerId: string;
  /** Name of the signed-in user's role here, such as `Owner` or `Member`. */
  readonly role: string;
};

export type ChannelType = 'Text' | 'Voice';

/** The theme of a voice channel's 3D room. `None` means that the channel has no room. `Den` is a user's personal room. */
export type RoomTheme = 'None' | 'Lounge' | 'NightLounge' | 'Campfire' | 'GameRoom' | 'Cinema' | 'Den';

export type Channel = {
  readonly id: string;
  readonly name: string;
  readonly type: ChannelType;
  readonly topic: string | null;
  /** Null if the channel isn't in a category. */
  readonly categoryId: string | null;
  readonly position: number;
  readonly roomTheme: RoomTheme;
  readonly backgroundUrl: string | null;
  /** Missing counts as 0. */
  readonly slowmodeSeconds?: number;
};

export type ChannelCategory = {
  readonly id: string;
  readonly name: string;
  readonly position: number;
  readonly isBots: boolean;
};

export type ServerMember = PublicUser & {
  readonly roles: readonly ServerRole[];
  /** Name of a role. Used if the role records are missing. */
  readonly role: string;
  readonly isOwner: boolean;
  readonly permissions: PermissionBits;
  readonly characterAppearance: CharacterAppearance | null;
};

/** The name and the colour together, or one image. An empty address removes the image. */
export type ServerUpdate = Partial<Record<'name' | 'iconColor' | 'iconUrl' | 'bannerUrl', string>>;

/** The name and the topic together, or the theme of the 3D room. */
type ChannelUpdate = {
  readonly name?: string;
  readonly topic?: string;
  readonly roomTheme?: RoomTheme;
};

type InviteCode = { readonly code: string };

const serverChannelPath = (serverId: string, channelId: string) => ({ path: { serverId, channelId } });
const categoryPath = (serverId: string, categoryId: string) => ({ path: { serverId, categoryId } });

/** `order` contains all ids in their new order. */
const withOrder = (serverId: string, order: readonly string[]) => ({ path: { serverId }, body: { order } });

export const SERVER = { ...NAMED, iconColor: 'color', bannerUrl: 'text or null' } as const;

export const serverEndpoints = {
  servers: get('/api/servers').answers<readonly Server[]>([SERVER]),
  createServer: post('/api/servers', (name: string, iconColor: string) => ({
    body: { name, iconColor },
  })).answers<Server>(SERVER),
  updateServer: patch('/api/servers/{serverId}', (serverId: string, changes: ServerUpdate) => ({
    path: { serverId },
    body: changes,
  })).answers<Server>(SERVER),
  deleteServer: del('/api/servers/{serverId}', serverPath),
  joinServer: post('/api/servers/join', (code: string) => ({ body: { code } })).answers<Server>(SERVER),
  createServerInvite: post('/api/servers/{serverId}/invites', serverPath).answers<InviteCode>(),
  /** Returns a code that lets one person sign up to the installation. */
  createInvite: post('/api/invites').answers<InviteCode>(),
  serverMembers: get('/api/servers/{serverId}/members', serverPath).answers<readonly ServerMember[]>([
    { ...PERSON, roles: optional([ROLE]) },
  ]),
};

const CHANNEL = { ...NAMED, categoryId: 'text or null', backgroundUrl: 'text or null' } as const;

export const channelEndpoints = {
  serverChannels: get('/api/servers/{serverId}/channels', serverPath).answers<readonly Channel[]>([CHANNEL]),
  createChannel: post(
    '/api/servers/{serverId}/channels',
    (serverId: string, name: string, type: ChannelType, topic?: string, categoryId?: string | null) => ({
      path: { serverId },
      body: { name, type, topic, categoryId: categoryId ?? null },
    }),
  ).answers<Channel>(CHANNEL),
  updateChannel: patch(
    '/api/servers/{serverId}/channels/{channelId}',
    (serverId: string, channelId: string, changes: ChannelUpdate) => ({
      path: { serverId, channelId },
      body: changes,
    }),
  ).answers<Channel>(),
  deleteChannel: del('/api/servers/{serverId}/channels/{channelId}', serverChannelPath),
  reorderChannels: patch('/api/servers/{serverId}/channels/order', withOrder),
  /** `order` contains all channels of the server, with the moved one at its new position. */
  moveChannel: patch(
    '/api/servers/{serverId}/channels/{channelId}/move',
    (serverId: string, channelId: string, categoryId: string | null, order: readonly string[]) => ({
      path: { serverId, channelId },
      body: { categoryId, order },
    }),
  ),
  setChannelBackground: patch(
    '/api/servers/{serverId}/channels/{channelId}/background',
    (serverId: string, channelId: string, url: string | null) => ({
      path: { serverId, channelId },
      body: { url },
    }),
  ).answers<Channel>(),
  serverCategories: get('/api/servers/{serverId}/categories', serverPath).answers<readonly ChannelCategory[]>(
    [NAMED],
  ),
  createCategory: post('/api/servers/{serverId}/categories', (serverId: string, name: string) => ({
    path: { serverId },
    body: { name },
  })),
  renameCategory: patch(
    '/api/servers/{serverId}/categories/{categoryId}',
    (serverId: string, categoryId: string, name: string) => ({
      path: { serverId, categoryId },
      body: { name },
    }),
  ),
  deleteCategory: del('/api/servers/{serverId}/categories/{categoryId}', categoryPath),
  reorderCategories: patch('/api/servers/{serverId}/categories/order', withOrder),
};

/** These events only announce a change. The client then loads the data again. */
export type ServerHubEvents = {
  ServersChanged: [];
  ChannelsChanged: [];
  MembersChanged: [];
  RolesChanged: [];
  /** Someone's name or pictures changed. */
  DirectoryChanged: [];
};
