/*
 * Describes the REST requests of the admin console and the types of their answers; nothing is sent
 * from here. Control starts at `adminStatus` and `adminUnlock`, the two endpoints that take no
 * session. The token from the unlock is then the first argument of the other builders, down to
 * `adminLock`. Where `answers` is called, it sets the answer's type and attaches a model of the
 * fields that the client relies on; without it, the answer is typed as void. An omitted `before`
 * stays undefined and isn't sent, whereas null in a body is a value with its own meaning, such as
 * a block without an end.
 */
import { get, post } from '../endpoint.ts';
import { optional } from '../model.ts';
import type { Opaque } from '../opaque.ts';
import {
  ACTIVITY,
  ANNOUNCEMENT,
  AUDIT,
  BLOCKED,
  FILES,
  HEALTH,
  INVITES,
  LIVE,
  OVERVIEW,
  REPORTS,
  SERVER_DETAIL,
  SERVERS,
  STORAGE,
  USER_DETAIL,
  USERS,
} from './adminModels.ts';
import type {
  AdminActivityReport,
  AdminAnnouncement,
  AdminFileAction,
  AdminFileFilter,
  AdminFileList,
  AdminInviteState,
  AdminInvitesPage,
  AdminLiveSnapshot,
  AdminOverview,
  AdminReportFilter,
  AdminReportList,
  AdminServerDetail,
  AdminServerList,
  AdminStatus,
  AdminStorage,
  AdminUserAction,
  AdminUserDetail,
  AdminUserFilter,
  AdminUserList,
  AppHealth,
  AuditFilter,
  AuditPage,
  AuditScope,
  BlockedAddress,
  StorageCleanup,
} from './adminRecords.ts';

/**
 * Serves directly as the request builder of endpoints that need nothing but the token, such as
 * `adminLock` and `adminHealth`. `withSession('t')` returns `{ adminSession: 't' }`, with no path,
 * query or body, and the endpoint's argument list is inferred from this signature as a single
 * string. The key has to be `adminSession`, because that is the field of `RequestParts` that is
 * sent as the `X-Admin-Session` header. It suits only addresses without placeholders: for an
 * address such as `/api/admin/users/{userId}`, `PartsFor` demands a `path`, so passing this
 * function there doesn't compile.
 */
const withSession = (session: string) => ({ adminSession: session });
/**
 * Shared by approving and cancelling a sign-up, whose addresses differ only in the last segment.
 * `signupPath('t', '42')` returns `{ adminSession: 't', path: { signupId: '42' } }`; there is no
 * body, since the address already says what to do. The key `signupId` must match the placeholder
 * `{signupId}` in both addresses. `PartsFor` derives the required names from the address, so
 * renaming just one side is a type error. Both parameters are plain strings, so the compiler
 * accepts them in either order: callers must pass the session first, as with the other builders
 * that take one.
 */
const signupPath = (session: string, signupId: string) => ({ adminSession: session, path: { signupId } });

/** The admin console. `session` is the token that `adminUnlock` returns. 403 and 404 mean that the session has ended. */
export const adminEndpoints = {
  /** 404 for everyone except the installation's owner. */
  adminStatus: get('/api/admin/status').answers<AdminStatus>({ lockedUntil: optional('time') }),
  adminUnlock: post('/api/admin/unlock', (password: string, code: string) => ({
    body: { password, code },
  })).answers<{ readonly token: string }>({ token: 'text' }),
  adminLock: post('/api/admin/lock', withSession),

  adminOverview: get('/api/admin/overview', withSession).answers<AdminOverview>(OVERVIEW),
  adminLive: get('/api/admin/live', withSession).answers<AdminLiveSnapshot>(LIVE),
  adminActivity: get('/api/admin/activity', (session: string, days: number) => ({
    adminSession: session,
    query: { days },
  })).answers<AdminActivityReport>(ACTIVITY),
  adminEvents: get(
    '/api/admin/events',
    (session: string, type: AuditFilter, before?: Opaque, { user, ip }: AuditScope = {}) => ({
      adminSession: session,
      query: { type, before, user, ip },
    }),
  ).answers<AuditPage>(AUDIT),

  adminReports: get('/api/admin/reports', (session: string, status: AdminReportFilter, before?: Opaque) => ({
    adminSession: session,
    query: { status, before },
  })).answers<AdminReportList>(REPORTS),
  adminCloseReport: post(
    '/api/admin/reports/{reportId}/close',
    (
      session: string,
      reportId: Opaque,
      outcome: 'dismissed' | 'resolved',
      note: string,
      removeContent: boolean,
    ) => ({ adminSession: session, path: { reportId }, body: { outcome, note, removeContent } }),
  ),

  adminUsers: get('/api/admin/users', (session: string, search: string, filter: AdminUserFilter) => ({
    adminSession: session,
    query: { search, filter },
  })).answers<AdminUserList>(USERS),
  adminUser: get('/api/admin/users/{userId}', (session: string, userId: string) => ({
    adminSession: session,
    path: { userId },
  })).answers<AdminUserDetail>(USER_DETAIL),
  adminUserAction: post(
    '/api/admin/users/{userId}/{action}',
    (
      session: string,
      userId: string,
      action: AdminUserAction,
      body: { readonly reason?: string; readonly identityVerified?: true } = {},
    ) => ({ adminSession: session, path: { userId, action }, body }),
  ),

  adminServers: get('/api/admin/servers', (session: string, search: string) => ({
    adminSession: session,
    query: { search },
  })).answers<AdminServerList>(SERVERS),
  adminServer: get('/api/admin/servers/{serverId}', (session: string, serverId: string) => ({
    adminSession: session,
    path: { serverId },
  })).answers<AdminServerDetail>(SERVER_DETAIL),
  adminTransferServer: post(
    '/api/admin/servers/{serverId}/transfer',
    (session: string, serverId: string, newOwnerId: string) => ({
      adminSession: session,
      path: { serverId },
      body: { newOwnerId },
    }),
  ),
  /** `confirmName` must be the server's exact name. */
  adminDeleteServer: post(
    '/api/admin/servers/{serverId}/delete',
    (session: string, serverId: string, confirmName: string) => ({
      adminSession: session,
      path: { serverId },
      body: { confirmName },
    }),
  ),

  adminFiles: get(
    '/api/admin/files',
    (session: string, filter: AdminFileFilter, search: string, before?: Opaque) => ({
      adminSession: session,
      query: { filter, search, before },
    }),
  ).answers<AdminFileList>(FILES),
  /** Releasing a file flagged as malware needs `acceptRisk`. */
  adminFileAction: post(
    '/api/admin/files/{fileId}/{action}',
    (
      session: string,
      fileId: Opaque,
      action: AdminFileAction,
      body: { readonly acceptRisk?: true } = {},
    ) => ({ adminSession: session, path: { fileId, action }, body }),
  ),

  adminInvites: get('/api/admin/invites', (session: string, state: AdminInviteState) => ({
    adminSession: session,
    query: { state },
  })).answers<AdminInvitesPage>(INVITES),
  adminRevokeInvite: post('/api/admin/invites/{inviteId}/revoke', (session: string, inviteId: string) => ({
    adminSession: session,
    path: { inviteId },
  })),
  adminApproveRequest: post('/api/admin/signups/{signupId}/approve', signupPath),
  /** Declines a request for access, or cancels a sign-up whose code hasn't been entered yet. */
  adminCancelSignup: post('/api/admin/signups/{signupId}/cancel', signupPath),
  adminPauseSignups: post('/api/admin/signups/pause', (session: string, paused: boolean) => ({
    adminSession: session,
    body: { paused },
  })),

  adminBlockedAddresses: get('/api/admin/blocked-addresses', withSession).answers<readonly BlockedAddress[]>([
    BLOCKED,
  ]),
  /** If `days` is null, the block doesn't expire. */
  adminBlockAddress: post(
    '/api/admin/blocked-addresses',
    (session: string, range: string, reason: string, days: number | null) => ({
      adminSession: session,
      body: { range, reason, days },
    }),
  ),
  adminUnblockAddress: post(
    '/api/admin/blocked-addresses/{blockId}/remove',
    (session: string, blockId: Opaque) => ({ adminSession: session, path: { blockId } }),
  ),

  adminHealth: get('/api/admin/health', withSession).answers<AppHealth>(HEALTH),
  adminAnnouncement: get('/api/admin/announcement', withSession).answers<AdminAnnouncement>(ANNOUNCEMENT),
  /** If `hours` is null, the announcement stays until it is cleared. */
  adminSetAnnouncement: post(
    '/api/admin/announcement',
    (session: string, text: string, level: 'info' | 'warning', hours: number | null) => ({
      adminSession: session,
      body: { text, level, hours },
    }),
  ),
  adminClearAnnouncement: post('/api/admin/announcement/clear', withSession),
  adminStorage: get('/api/admin/storage', withSession).answers<AdminStorage>(STORAGE),
  /** Deletes files that are no longer used. */
  adminStorageCleanup: post(
    '/api/admin/storage/cleanup',
    (session: string, retentionDays: number | null) => ({ adminSession: session, body: { retentionDays } }),
  ).answers<StorageCleanup>({
    deletedFiles: 'number or 0',
    freedBytes: 'number or 0',
  }),
};
