/*
 * Describes audit events that deserve an admin's attention: a title, an explanation, the log
 * filter that leads to them, and how serious they are. The map is constant and keyed by event
 * type, so looking up another type gives undefined. A Map keeps its insertion order, so going
 * through it yields the serious signs first and the milder ones after them.
 */
import type { AuditFilter } from '#contract/installation/adminRecords.ts';

type BreachSign = {
  /**
   * Separate from the labels of the audit log, and the two can differ: `admin.denied` is called
   * `Blocked from the console` there.
   */
  readonly label: string;
  /**
   * Limits such as five tries or 15 minutes are plain text here, so they have to be edited by hand
   * when the real limits change.
   */
  readonly hint: string;
  /** Filter of the audit log that shows these events. */
  readonly filter: AuditFilter;
  /**
   * False for signs that often have a harmless cause, such as an owner who is travelling, or where
   * a block already did its job.
   */
  readonly serious: boolean;
};

/** Events that can be signs of a break-in, by type. */
export const BREACH_SIGNS: ReadonlyMap<string, BreachSign> = new Map<string, BreachSign>([
  [
    'admin.denied',
    {
      label: 'Someone else tried the console',
      hint: 'A signed-in account that is not an owner called an admin route.',
      filter: 'denied',
      serious: true,
    },
  ],
  [
    'admin.unlock_failed',
    {
      label: 'Wrong console unlocks',
      hint: 'Wrong password or authenticator code on the unlock screen. Fine if it was you mistyping.',
      filter: 'unlock',
      serious: true,
    },
  ],
  [
    'admin.unlock_locked',
    {
      label: 'Console unlock locked out',
      hint: 'Five wrong unlocks in a row locked the console for 15 minutes.',
      filter: 'unlock',
      serious: true,
    },
  ],
  [
    'auth.refresh_reused',
    {
      label: 'Ended session used again',
      hint: 'A sign-in token that was already replaced came back. This is how a stolen session looks; the account was signed out everywhere.',
      filter: 'signins',
      serious: true,
    },
  ],
  [
    'alert.guessing',
    {
      label: 'Password guessing',
      hint: 'Many wrong passwords for one account or from one address.',
      filter: 'alerts',
      serious: true,
    },
  ],
  [
    'alert.owner_new_ip',
    {
      label: 'Owner signed in from a new address',
      hint: 'Confirm it was you (new network, phone data, travel).',
      filter: 'alerts',
      serious: false,
    },
  ],
  [
    'auth.mfa_locked',
    {
      label: 'MFA lockouts',
      hint: 'Too many wrong authenticator codes on an account.',
      filter: 'signins',
      serious: false,
    },
  ],
  [
    'ip.blocked_request',
    {
      label: 'Requests from blocked addresses',
      hint: 'The block worked: these were refused.',
      filter: 'breach',
      serious: false,
    },
  ],
  [
    'auth.rate_limited',
    {
      label: 'Rate limit hits',
      hint: 'Too many sign-in requests from one address in a short time.',
      filter: 'signins',
      serious: false,
    },
  ],
]);
