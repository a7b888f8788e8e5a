/*
 * Defines the pages of a server's settings and decides which ones a user gets. One table holds the
 * text, icon, group and required permission of each page; both the check for a single page and the
 * navigation list are derived from it. A change to the table therefore affects access and
 * navigation together.
 */
import { Crown, Hash, House, Image, Link, type LucideIcon, Trash2, Users } from 'lucide-react';
import type { usePermissions } from '#core/servers/currentServer.ts';
import { getEntries } from '#rules/keys.ts';
import type { SettingsNavItem } from '../navigation/searchPages.ts';

/**
 * The table below needs an entry for each of these names, so a page added here doesn't compile
 * until it is described there.
 */
export type ServerPage =
  'overview' | 'organize' | 'channels' | 'roles' | 'members' | 'moderation' | 'invites' | 'delete';

/**
 * Without the empty result of the hook, so callers must have the permissions before they ask about
 * a page.
 */
export type ServerPermissions = NonNullable<ReturnType<typeof usePermissions>>;

type PageInfo = {
  readonly label: string;
  readonly hint: string;
  readonly Icon: LucideIcon;
  /** Heading in the list of pages. Defaults to the server's name. */
  readonly group?: string;
  /** The permission that the page needs. The server checks it again. */
  readonly needs?: keyof ServerPermissions;
};

/** In the order in which they are listed. */
export const SERVER_PAGES: Readonly<Record<ServerPage, PageInfo>> = {
  overview: { label: 'Overview', hint: 'Name, icon, colour and banner', Icon: House },
  organize: {
    label: 'Channels & Categories',
    hint: 'Order channels and group them into categories',
    Icon: Hash,
    group: 'Structure',
    needs: 'canManageChannels',
  },
  channels: {
    label: 'Channel Backgrounds',
    hint: 'Backdrops behind each channel',
    Icon: Image,
    group: 'Structure',
    needs: 'canManageChannels',
  },
  roles: {
    label: 'Roles',
    hint: 'Permissions and colours for groups of people',
    Icon: Crown,
    group: 'People',
    needs: 'canManageRoles',
  },
  members: {
    label: 'Members',
    hint: 'Who is here and what they can do',
    Icon: Users,
    group: 'People',
    needs: 'canManageMembers',
  },
  moderation: {
    label: 'Moderation',
    hint: 'Slowmode, timeouts, bans and the audit log',
    Icon: Crown,
    group: 'People',
    needs: 'canManageMembers',
  },
  invites: {
    label: 'Invites',
    hint: 'Links that let friends join',
    Icon: Link,
    group: 'People',
    needs: 'canManage',
  },
  delete: {
    label: 'Delete Server',
    hint: 'Permanently remove this server',
    Icon: Trash2,
    group: 'Danger zone',
    needs: 'isOwner',
  },
};

/**
 * A page without `needs` is open to everyone. That holds for the overview, so there is a page to
 * show even when all permissions are missing.
 */
export function isPageAllowed(page: ServerPage, permissions: ServerPermissions): boolean {
  const { needs } = SERVER_PAGES[page];
  return !needs || permissions[needs];
}

/**
 * The server's name replaces only a missing group. On a server called House, a user with nothing
 * but `canManageRoles` gets Overview under "House" and Roles under "People".
 */
export const getOfferedPages = (
  serverName: string,
  permissions: ServerPermissions,
): readonly SettingsNavItem<ServerPage>[] =>
  getEntries(SERVER_PAGES)
    .filter(([id]) => isPageAllowed(id, permissions))
    .map(([id, { label, Icon, group = serverName }]) => ({
      id,
      label,
      Icon,
      group,
      danger: id === 'delete',
    }));
