import {
  Ban,
  ChartColumn,
  Files,
  Flag,
  HeartPulse,
  LayoutDashboard,
  type LucideIcon,
  Radio,
  ScrollText,
  Server,
  Ticket,
  Users,
} from 'lucide-react';
import type { AdminFileFilter, AdminUserFilter, AuditFilter } from '#contract/installation/adminRecords.ts';

export type AdminTab =
  | 'overview'
  | 'live'
  | 'activity'
  | 'events'
  | 'reports'
  | 'users'
  | 'servers'
  | 'files'
  | 'invites'
  | 'addresses'
  | 'app';

type Section = {
  readonly name: string;
  readonly tabs: readonly { readonly id: AdminTab; readonly label: string; readonly Icon: LucideIcon }[];
};

export const ADMIN_SECTIONS: readonly Section[] = [
  {
    name: 'Monitor',
    tabs: [
      { id: 'overview', label: 'Overview', Icon: LayoutDashboard },
      { id: 'live', label: 'Live', Icon: Radio },
      { id: 'activity', label: 'Activity', Icon: ChartColumn },
      { id: 'events', label: 'Audit log', Icon: ScrollText },
    ],
  },
  {
    name: 'Moderate',
    tabs: [
      { id: 'reports', label: 'Reports', Icon: Flag },
      { id: 'users', label: 'Users', Icon: Users },
      { id: 'servers', label: 'Servers', Icon: Server },
      { id: 'files', label: 'Files', Icon: Files },
    ],
  },
  {
    name: 'Manage',
    tabs: [
      { id: 'invites', label: 'Invites', Icon: Ticket },
      { id: 'addresses', label: 'Blocked', Icon: Ban },
      { id: 'app', label: 'App & health', Icon: HeartPulse },
    ],
  },
];

const ADMIN_TAB_ORDER = ADMIN_SECTIONS.flatMap(({ tabs }) => tabs.map(({ id }) => id));

/** Returns the number key that opens a tab. There are more tabs than number keys, so the last ones have none. */
export function getTabKey(tab: AdminTab): string | undefined {
  const place = ADMIN_TAB_ORDER.indexOf(tab) + 1;
  return place <= 9 ? String(place) : undefined;
}

export const findTabForKey = (key: string): AdminTab | undefined =>
  ADMIN_TAB_ORDER.find(tab => getTabKey(tab) === key);

/** Filters of the audit log. */
export type AuditScope = {
  readonly filter: AuditFilter;
  readonly user?: { readonly id: string; readonly name: string };
  readonly ip?: string;
};

/** A tab and its initial state. */
export type AdminTarget = {
  readonly tab: AdminTab;
  readonly users?: AdminUserFilter;
  readonly files?: AdminFileFilter;
  /** ID of an account or server to open immediately. */
  readonly select?: string;
  readonly events?: AuditScope;
};

/** Numbers of items that need the owner's attention, shown in the navigation. */
export type AdminNavCounts = { readonly reports: number; readonly files: number };
