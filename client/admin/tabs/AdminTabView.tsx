/*
 * Turns a target into the tab component that shows it, and into a key that tells whether two
 * targets start alike. Tabs load with `run`, which keeps the console unlocked, except that the
 * live tab gets only `peek`, which doesn't, and the overview gets both. Tabs move to other places
 * by calling `go` with a new target.
 */
import type { AdminNavCounts, AdminTarget } from '../console/sections.ts';
import type { AdminCall } from '../session/adminSession.ts';
import { ActivityTab } from './activity/ActivityTab.tsx';
import { AuditLogTab } from './audit/AuditLogTab.tsx';
import { BlockedAddressesTab } from './blocked/BlockedAddressesTab.tsx';
import { FilesTab } from './files/FilesTab.tsx';
import { AppHealthTab } from './health/AppHealthTab.tsx';
import { InvitesTab } from './invites/InvitesTab.tsx';
import { LiveTab } from './live/LiveTab.tsx';
import { OverviewTab } from './overview/OverviewTab.tsx';
import { ReportsTab } from './reports/ReportsTab.tsx';
import { ServersTab } from './servers/ServersTab.tsx';
import { UsersTab } from './users/UsersTab.tsx';

type AdminTabViewProps = {
  readonly target: AdminTarget;
  readonly run: AdminCall;
  readonly peek: AdminCall;
  go(target: AdminTarget): void;
  onCounts(changed: Partial<AdminNavCounts>): void;
};

/** Returns a tab and its initial state as one string. Two targets with the same string start the same way. */
export function getStartKey({ tab, users = 'all', files = 'flagged', select, events }: AdminTarget): string {
  const { filter = 'all', user, ip } = events ?? {};
  // Holds only the state that each tab starts from, so a field that belongs to another tab doesn't
  // change the key.
  const values = {
    users: [users, select],
    servers: [select],
    files: [files],
    events: [filter, user?.id, ip],
  };
  // A tab without an entry gives `false` as its second part, like `["invites",false]`. Missing
  // values become null, so a users target with no filter and one with `all` both give
  // `["users",["all",null]]`.
  return JSON.stringify([tab, tab in values && values[tab as keyof typeof values]]);
}

export function AdminTabView({ target, run, peek, go, onCounts }: AdminTabViewProps) {
  // Opens the users tab with this account selected, whichever tab the click came from.
  const onUser = (id: string) => go({ tab: 'users', select: id });
  switch (target.tab) {
    case 'overview':
      return <OverviewTab run={run} peek={peek} go={go} onCounts={onCounts} />;
    case 'live':
      return <LiveTab peek={peek} onUser={onUser} />;
    case 'activity':
      return <ActivityTab run={run} onUser={onUser} />;
    case 'events':
      // The fallbacks here and in the cases below have to match the defaults in `getStartKey`.
      // Otherwise two targets could share a key but start differently.
      return <AuditLogTab run={run} initial={target.events ?? { filter: 'all' }} />;
    case 'reports':
      return <ReportsTab run={run} onCounts={onCounts} />;
    case 'users':
      return <UsersTab run={run} initial={target.users ?? 'all'} initialSelected={target.select} go={go} />;
    case 'servers':
      return <ServersTab run={run} initialSelected={target.select} />;
    case 'files':
      return <FilesTab run={run} initial={target.files ?? 'flagged'} />;
    case 'invites':
      return <InvitesTab run={run} />;
    case 'addresses':
      return <BlockedAddressesTab run={run} />;
    case 'app':
      return <AppHealthTab run={run} />;
  }
}
