/*
 * Turns raw audit data into words for the admin console: event types into labels, actor and target
 * into a short phrase, and user agents into a browser and a system. The functions keep no state,
 * and each has a fallback, so an event or device that the tables don't know still gets a text. The
 * order of the two pattern tables matters, because findName returns the first match.
 */
import type { AuditEvent } from '#contract/installation/adminRecords.ts';

/**
 * The keys have to equal the event types letter for letter. They are plain strings to the
 * compiler, so it does not notice a missing or misspelt one; such an event shows its raw type in
 * the console.
 */
const EVENT_LABELS: Readonly<Record<string, string>> = {
  'admin.unlock': 'Console unlocked',
  'admin.unlock_failed': 'Unlock failed',
  'admin.unlock_locked': 'Unlock blocked: too many tries',
  'admin.unlock_no_mfa': 'Unlock tried without MFA',
  'admin.lock': 'Console locked',
  'admin.denied': 'Blocked from the console',
  'admin.view_user': 'Viewed an account',
  'admin.user_disabled': 'Disabled an account',
  'admin.user_enabled': 'Re-enabled an account',
  'admin.user_signed_out': 'Signed out everywhere',
  'admin.user_mfa_reset': 'Reset MFA',
  'alert.guessing': 'Password guessing',
  'alert.owner_new_ip': 'Owner signed in from a new address',
  'auth.login': 'Signed in',
  'auth.login_failed': 'Sign-in failed',
  'auth.login_throttled': 'Too many sign-in attempts',
  'auth.rate_limited': 'Rate limit hit',
  'auth.mfa_locked': 'MFA locked: too many wrong codes',
  'auth.refresh_reused': 'Ended session used again',
  'auth.signup': 'Signed up',
  'auth.password_reset': 'Password reset by email code',
  'auth.password_changed': 'Password changed',
  'auth.mfa_enabled': 'MFA turned on',
  'auth.mfa_disabled': 'MFA turned off',
  'upload.blocked_type': 'Upload refused: file type',
  'upload.quota': 'Upload limit reached',
  'admin.invite_revoked': 'Revoked an invite',
  'admin.signup_cancelled': 'Cancelled a pending sign-up',
  'admin.request_approved': 'Approved an access request',
  'admin.request_declined': 'Declined an access request',
  'auth.access_requested': 'Asked for access',
  'admin.signups_paused': 'Paused sign-ups',
  'admin.signups_opened': 'Opened sign-ups',
  'admin.view_server': 'Viewed a server',
  'admin.server_transferred': 'Gave a server a new owner',
  'admin.server_deleted': 'Deleted a server',
  'admin.storage_cleanup': 'Cleaned up storage',
  'upload.type_mismatch': 'Upload content does not match its type',
  'upload.archive_executable': 'Programs inside an uploaded archive',
  'upload.malware': 'Defender found a threat in an upload',
  'admin.file_quarantined': 'Quarantined a file',
  'admin.file_released': 'Released a file from quarantine',
  'admin.file_deleted': 'Deleted a file',
  'report.created': 'New report',
  'admin.report_resolved': 'Resolved a report',
  'admin.report_dismissed': 'Dismissed a report',
  'admin.content_removed': 'Removed a reported message',
  'admin.ip_blocked': 'Blocked an address',
  'admin.ip_unblocked': 'Unblocked an address',
  'ip.blocked_request': 'Request from a blocked address',
  'admin.announcement_set': 'Published an announcement',
  'admin.announcement_cleared': 'Cleared the announcement',
  'alert.message_flood': 'Message flood: 30+ messages in a minute',
};

export const getEventLabel = (type: string): string => EVENT_LABELS[type] ?? type;

/**
 * Only these three fields are needed, so a caller can pass a small object instead of a whole
 * event.
 */
type EventPeople = Pick<AuditEvent, 'type' | 'actorName' | 'targetName'>;

/** Returns a text that says who did something, and to whom. */
export function auditWho({ type, actorName, targetName }: EventPeople): string {
  if (actorName && targetName && actorName !== targetName) return `@${actorName} → @${targetName}`;
  const name = actorName ?? targetName;
  if (name) return `@${name}`;
  // Without any name, sign-in and alert events still concern some account, so they say so:
  // `auth.login_failed` gives `Unknown account`, but `upload.quota` just `Unknown`.
  return /^(auth|alert)\./.test(type) ? 'Unknown account' : 'Unknown';
}

/** The first match wins, because user agents often contain the names of other browsers, too. */
const BROWSERS: readonly (readonly [RegExp, string])[] = [
  [/quorvel\//i, 'Quorvel desktop'],
  [/Edg\//, 'Edge'],
  [/OPR\//, 'Opera'],
  [/Firefox\//, 'Firefox'],
  [/Chrome\//, 'Chrome'],
  [/Safari\//, 'Safari'],
  [/okhttp|Dalvik/i, 'Android app'],
];

/**
 * Here, too, the order decides: Android user agents also contain `Linux`, and those of iPhones
 * contain `like Mac OS X`, so the narrower names have to come first.
 */
const SYSTEMS: readonly (readonly [RegExp, string])[] = [
  [/Windows/, 'Windows'],
  [/Android/, 'Android'],
  [/iPhone|iPad/, 'iOS'],
  [/Mac OS X/, 'macOS'],
  [/Linux/, 'Linux'],
];

/**
 * Works for both tables, since they have the same shape. The patterns must not get the g flag,
 * because test would then remember its position between calls and miss matches.
 */
const findName = (names: typeof BROWSERS, userAgent: string) =>
  names.find(([sign]) => sign.test(userAgent))?.[1];

/** Returns a readable name for a user agent, like `Edge on Windows`. */
export function deviceLabel(userAgent: string): string {
  // An unlisted browser is named by the text before its first space or slash, so `curl/8.9`
  // becomes `curl`. If the user agent is empty or begins with one of those characters, nothing
  // matches and the name is `Unknown`.
  const browser = findName(BROWSERS, userAgent) ?? (/^[^ /]+/.exec(userAgent)?.[0] || 'Unknown');
  const system = findName(SYSTEMS, userAgent);
  return system ? `${browser} on ${system}` : browser;
}
