import type { AuditFilter } from '#contract/installation/adminRecords.ts';

/** All events in the log, with their severity: 0 neutral, 1 warning, 2 serious. */
export const SEVERITIES = {
  'admin.unlock': 0,
  'admin.unlock_failed': 1,
  'admin.unlock_locked': 2,
  'admin.unlock_no_mfa': 1,
  'admin.lock': 0,
  'admin.denied': 2,
  'admin.view_user': 0,
  'admin.view_server': 0,
  'admin.user_disabled': 1,
  'admin.user_enabled': 0,
  'admin.user_signed_out': 0,
  'admin.user_mfa_reset': 1,
  'admin.invite_revoked': 0,
  'admin.signup_cancelled': 0,
  'admin.request_approved': 0,
  'admin.request_declined': 0,
  'admin.signups_paused': 1,
  'admin.signups_opened': 0,
  'admin.server_transferred': 1,
  'admin.server_deleted': 1,
  'admin.storage_cleanup': 0,
  'admin.file_quarantined': 0,
  'admin.file_released': 1,
  'admin.file_deleted': 0,
  'admin.report_resolved': 0,
  'admin.report_dismissed': 0,
  'admin.content_removed': 0,
  'admin.ip_blocked': 0,
  'admin.ip_unblocked': 0,
  'admin.announcement_set': 0,
  'admin.announcement_cleared': 0,
  'alert.guessing': 2,
  'alert.owner_new_ip': 1,
  'alert.message_flood': 1,
  'auth.login': 0,
  'auth.login_failed': 1,
  'auth.mfa_locked': 2,
  'auth.signup': 0,
  'auth.access_requested': 0,
  'auth.password_reset': 0,
  'auth.password_changed': 0,
  'auth.mfa_enabled': 0,
  'auth.mfa_disabled': 1,
  'upload.type_mismatch': 1,
  'upload.archive_executable': 1,
  'report.created': 1,
  'ip.blocked_request': 1,
} as const;

export type AuditType = keyof typeof SEVERITIES;

/** Events that may point to a break-in. */
export const BREACH_TYPES: readonly AuditType[] = [
  'admin.denied',
  'admin.unlock_failed',
  'admin.unlock_locked',
  'alert.guessing',
  'alert.owner_new_ip',
  'auth.mfa_locked',
  'ip.blocked_request',
];

const isUnlock = (type: AuditType) => type.startsWith('admin.unlock') || type === 'admin.lock';
const isView = (type: AuditType) => type.startsWith('admin.view_');

const FILTERS: Readonly<Record<AuditFilter, (type: AuditType) => boolean>> = {
  all: () => true,
  breach: type => BREACH_TYPES.includes(type),
  alerts: type => type.startsWith('alert.') || type === 'auth.mfa_locked' || type === 'admin.denied',
  signins: type => type.startsWith('auth.'),
  uploads: type => type.startsWith('upload.'),
  reports: type =>
    type === 'report.created' || type.startsWith('admin.report_') || type === 'admin.content_removed',
  unlock: isUnlock,
  actions: type => type.startsWith('admin.') && !isUnlock(type) && !isView(type) && type !== 'admin.denied',
  views: isView,
  denied: type => type === 'admin.denied',
};

const types = Object.keys(SEVERITIES) as AuditType[];

export const getEventTypes = (filter: AuditFilter): ReadonlySet<AuditType> =>
  new Set(types.filter(FILTERS[filter]));
