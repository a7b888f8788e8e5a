import { get, post } from '../endpoint.ts';
import type { CharacterAppearance } from '../people/character.ts';
import type { PublicUser } from '../people/session.ts';
import type { PermissionBits, ServerRole } from './roles.ts';

export type Server = {
  readonly id: string;
  readonly name: string;
  readonly iconColor: string | null;
  readonly iconUrl: string | null;
  readonly bannerUrl: string | null;
  readonly ownerId: string;
  /** The signed-in user's role name here, such as `Owner` or `Member`. */
  readonly role: string;
};

export type ChannelType = 'Text' | 'Voice';

/** Picks the builder of a voice channel's 3D room. `None` has no room; `Den` is a user's personal room. */
export type RoomTheme = 'None' | 'Lounge' | 'NightLounge' | 'Campfire' | 'GameRoom' | 'Cinema' | 'Den';

export type Channel = {
  readonly id: string;
  readonly name: string;
  readonly type: ChannelType;
  readonly topic: string | null;
  /** Null for a channel outside every category. */
  readonly categoryId: string | null;
  readonly position: number;
  readonly roomTheme: RoomTheme;
  readonly backgroundUrl: string | null;
  /** Absent counts as 0. */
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
  /** A role name, used where the role records are absent. */
  readonly role: string;
  readonly isOwner: boolean;
  readonly permissions: PermissionBits;
  readonly characterAppearance: CharacterAppearance | null;
};

export const serverEndpoints = {
  servers: get('/api/servers').answers<readonly Server[]>(),
  createServer: post('/api/servers', (name: string, iconColor: string) => ({
    body: { name, iconColor },
  })).answers<Server>(),
  joinServer: post('/api/servers/join', (code: string) => ({ body: { code } })).answers<Server>(),
  serverMembers: get('/api/servers/{serverId}/members', (serverId: string) => ({
    path: { serverId },
  })).answers<readonly ServerMember[]>(),
  serverChannels: get('/api/servers/{serverId}/channels', (serverId: string) => ({
    path: { serverId },
  })).answers<readonly Channel[]>(),
  serverCategories: get('/api/servers/{serverId}/categories', (serverId: string) => ({
    path: { serverId },
  })).answers<readonly ChannelCategory[]>(),
};

/** The server tells that something changed; the client loads it again. */
export type ServerHubEvents = {
  ServersChanged: [];
  ChannelsChanged: [];
  MembersChanged: [];
  RolesChanged: [];
  DirectoryChanged: [];
  AnnouncementChanged: [];
  CharacterChanged: [userId: string];
};
