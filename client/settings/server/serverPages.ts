import { Crown, Hash, House, Image, Link, type LucideIcon, Trash2, Users } from 'lucide-react';
import type { usePermissions } from '#core/servers/currentServer.ts';
import type { SettingsNavItem } from '../navigation/searchPages.ts';

export type ServerPage =
  'overview' | 'organize' | 'channels' | 'roles' | 'members' | 'moderation' | 'invites' | 'delete';

export const SERVER_PAGE_TITLES: Readonly<Record<ServerPage, string>> = {
  overview: 'Overview',
  organize: 'Channels & Categories',
  channels: 'Channel Backgrounds',
  roles: 'Roles',
  members: 'Members',
  moderation: 'Moderation',
  invites: 'Invites',
  delete: 'Delete Server',
};

export const SERVER_PAGE_HINTS: Readonly<Record<ServerPage, string>> = {
  overview: 'Name, icon, colour and banner',
  organize: 'Order channels and group them into categories',
  channels: 'Backdrops behind each channel',
  roles: 'Permissions and colours for groups of people',
  members: 'Who is here and what they can do',
  moderation: 'Slowmode, timeouts, bans and the audit log',
  invites: 'Links that let friends join',
  delete: 'Permanently remove this server',
};

export const SERVER_PAGE_ICONS: Readonly<Record<ServerPage, LucideIcon>> = {
  overview: House,
  organize: Hash,
  channels: Image,
  roles: Crown,
  members: Users,
  moderation: Crown,
  invites: Link,
  delete: Trash2,
};

export type ServerPermissions = NonNullable<ReturnType<typeof usePermissions>>;

/** True if the user has permission for what the page does. The server checks again. */
export function isPageAllowed(page: ServerPage, permissions: ServerPermissions): boolean {
  switch (page) {
    case 'overview':
      return true;
    case 'organize':
    case 'channels':
      return permissions.canManageChannels;
    case 'roles':
      return permissions.canManageRoles;
    case 'members':
    case 'moderation':
      return permissions.canManageMembers;
    case 'invites':
      return permissions.canManage;
    case 'delete':
      return permissions.isOwner;
  }
}

const GROUPS: readonly (readonly [name: string | null, pages: readonly ServerPage[]])[] = [
  [null, ['overview']],
  ['Structure', ['organize', 'channels']],
  ['People', ['roles', 'members', 'moderation', 'invites']],
  ['Danger zone', ['delete']],
];

/** Returns the pages that these permissions allow. The first group has the server's name. */
export const getOfferedPages = (
  serverName: string,
  permissions: ServerPermissions,
): readonly SettingsNavItem<ServerPage>[] =>
  GROUPS.flatMap(([group, pages]) =>
    pages
      .filter(page => isPageAllowed(page, permissions))
      .map(id => ({
        id,
        label: SERVER_PAGE_TITLES[id],
        Icon: SERVER_PAGE_ICONS[id],
        group: group ?? serverName,
        danger: id === 'delete',
      })),
  );
