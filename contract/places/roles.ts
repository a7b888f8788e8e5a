import { del, get, patch, post, put } from '../endpoint.ts';
import { NAMED } from '../model.ts';
import { serverPath } from '../pathArgs.ts';

/** Bit index of each permission. */
export const Permission = {
  ViewChannels: 0,
  ManageChannels: 1,
  ManageRoles: 2,
  CreateExpressions: 3,
  ManageExpressions: 4,
  ViewAuditLog: 5,
  ManageWebhooks: 6,
  ManageServer: 7,
  CreateInvite: 8,
  ChangeNickname: 9,
  ManageNicknames: 10,
  KickMembers: 11,
  BanMembers: 12,
  TimeoutMembers: 13,
  SendMessages: 14,
  SendMessagesInThreads: 15,
  CreatePublicThreads: 16,
  CreatePrivateThreads: 17,
  EmbedLinks: 18,
  AttachFiles: 19,
  AddReactions: 20,
  UseExternalEmojis: 21,
  UseExternalStickers: 22,
  MentionEveryone: 23,
  ManageMessages: 24,
  ManageThreads: 25,
  ReadMessageHistory: 26,
  SendTtsMessages: 27,
  SendVoiceMessages: 28,
  CreatePolls: 29,
  PinMessages: 30,
  BypassSlowmode: 31,
  Connect: 32,
  Speak: 33,
  Video: 34,
  UseSoundboard: 35,
  UseExternalSounds: 36,
  UseVoiceActivity: 37,
  PrioritySpeaker: 38,
  MuteMembers: 39,
  DeafenMembers: 40,
  MoveMembers: 41,
  SetVoiceStatus: 42,
  UseApplicationCommands: 43,
  UseActivities: 44,
  UseExternalApps: 45,
  CreateEvents: 46,
  ManageEvents: 47,
  /** Grants everything. */
  Administrator: 48,
} as const;

export type PermissionName = keyof typeof Permission;

/**
 * Bit mask of permissions. Use `hasPermission` to test it, because JavaScript's bitwise operators
 * only see 32 of the 49 bits.
 */
export type PermissionBits = number;

export type ServerRole = {
  readonly id: string;
  readonly name: string;
  /** Null or empty if there is no colour. */
  readonly color: string | null;
  /** Higher roles have higher numbers. */
  readonly position: number;
  /** True for the role that every member has. */
  readonly isDefault: boolean;
  /** True if members with this role are listed separately. */
  readonly hoist: boolean;
  readonly mentionable: boolean;
  readonly permissions: PermissionBits;
  readonly memberCount: number;
};

type NewRole = Pick<ServerRole, 'name' | 'color' | 'permissions'>;

/** All fields together, or only the permissions for the default role. */
type RoleUpdate = Partial<NewRole & Pick<ServerRole, 'hoist' | 'mentionable'>>;

export const ROLE = { ...NAMED, color: 'color' } as const;

export type ServerBan = { readonly userId: string; readonly name: string; readonly reason: string | null };

/** One line of a server's audit log. */
export type ModerationEntry = {
  readonly id: string;
  /** Name of the person who performed the action. */
  readonly actor: string;
  /** A verb key, such as `timeout`, `timeout_clear`, `ban`, `unban`, `slowmode` or `message_delete`. */
  readonly action: string;
  /** Name of the person or channel that the action was about. */
  readonly target: string | null;
  readonly detail: string | null;
  readonly createdAt: string;
};

const memberRolePath = (serverId: string, userId: string, roleId: string) => ({
  path: { serverId, userId, roleId },
});

export const roleEndpoints = {
  myServerPermissions: get('/api/servers/{serverId}/me/permissions', serverPath).answers<{
    readonly permissions: PermissionBits;
  }>(),
  serverRoles: get('/api/servers/{serverId}/roles', serverPath).answers<readonly ServerRole[]>([ROLE]),
  createRole: post('/api/servers/{serverId}/roles', (serverId: string, role: NewRole) => ({
    path: { serverId },
    body: role,
  })).answers<ServerRole>(),
  updateRole: patch(
    '/api/servers/{serverId}/roles/{roleId}',
    (serverId: string, roleId: string, changes: RoleUpdate) => ({
      path: { serverId, roleId },
      body: changes,
    }),
  ),
  deleteRole: del('/api/servers/{serverId}/roles/{roleId}', (serverId: string, roleId: string) => ({
    path: { serverId, roleId },
  })),
  reorderRoles: patch(
    '/api/servers/{serverId}/roles/order',
    (serverId: string, order: readonly string[]) => ({
      path: { serverId },
      body: { order },
    }),
  ),
  assignRole: post('/api/servers/{serverId}/members/{userId}/roles/{roleId}', memberRolePath),
  unassignRole: del('/api/servers/{serverId}/members/{userId}/roles/{roleId}', memberRolePath),
};

export const moderationEndpoints = {
  /** Older servers ignore the query. They remove the person from every server where the user can kick them. */
  kick: post('/api/users/{userId}/kick', (userId: string, serverId: string) => ({
    path: { userId },
    query: { serverId },
  })),
  /** 0 minutes end the timeout. */
  timeoutMember: put(
    '/api/servers/{serverId}/moderation/members/{userId}/timeout',
    (serverId: string, userId: string, minutes: number) => ({
      path: { serverId, userId },
      body: { minutes },
    }),
  ),
  banMember: post(
    '/api/servers/{serverId}/moderation/members/{userId}/ban',
    (serverId: string, userId: string, reason?: string) => ({ path: { serverId, userId }, body: { reason } }),
  ),
  unbanMember: del(
    '/api/servers/{serverId}/moderation/bans/{userId}',
    (serverId: string, userId: string) => ({ path: { serverId, userId } }),
  ),
  bans: get('/api/servers/{serverId}/moderation/bans', serverPath).answers<readonly ServerBan[]>([
    { userId: 'text', name: 'name' },
  ]),
  /** 0 seconds turn slowmode off. */
  setSlowmode: put(
    '/api/servers/{serverId}/moderation/channels/{channelId}/slowmode',
    (serverId: string, channelId: string, seconds: number) => ({
      path: { serverId, channelId },
      body: { seconds },
    }),
  ),
  auditLog: get('/api/servers/{serverId}/moderation/audit-log', serverPath).answers<
    readonly ModerationEntry[]
  >([{ id: 'id', actor: 'name', target: 'name or null', action: 'text', createdAt: 'time' }]),
};
