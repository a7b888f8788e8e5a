import type { AuditEvent } from '#contract/installation/adminRecords.ts';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import type { ClientInfo } from '../../web/http.ts';
import type { StoredAuditEvent } from '../installation.ts';
import { type AuditType, getEventTypes, SEVERITIES } from './auditTypes.ts';

type EventDetails = {
  readonly actor?: Account;
  /** The person who was affected by the event. */
  readonly target?: Account;
  readonly detail?: string;
  readonly client?: ClientInfo;
  /** Only set for events from before the server started. They don't send an e-mail. */
  readonly at?: string;
};

const ALERTS = getEventTypes('alerts');
/** An alert only sends an e-mail if there was no other alert in this time before it. */
const MAILED_EVERY_MS = 15 * 60_000;

function sendAlertEmail(database: Database) {
  for (const { type } of getEventsSince(database, Date.now() - MAILED_EVERY_MS)) if (ALERTS.has(type)) return;
  for (const { profile } of database.accounts.values()) {
    if (profile.role !== 'Owner' || !profile.emailVerified) continue;
    const text = 'An alert needs your attention. Open the admin console and choose Alerts in the audit log.';
    database.outbox.mail(profile.email, 'Alert from your Quorvel installation', text);
  }
}

/** Logs an event for the installation's owner. Alerts can also send an e-mail. */
export function logEvent(
  database: Database,
  type: AuditType,
  { actor, target, detail, client, at }: EventDetails,
) {
  if (ALERTS.has(type) && !at) sendAlertEmail(database);
  const { installation } = database;
  installation.newestEventId += 1;
  installation.auditLog.push({
    id: installation.newestEventId,
    type,
    at: at ?? new Date().toISOString(),
    actorId: actor?.id ?? null,
    targetId: target?.id ?? null,
    detail: detail || null,
    ip: client?.ip || null,
    userAgent: client?.userAgent || null,
  });
}

/** All events since this time, newest first. */
export function* getEventsSince({ installation: { auditLog } }: Database, since: number) {
  const oldest = new Date(since).toISOString();
  for (let at = auditLog.length - 1; at >= 0; at -= 1) {
    const event = auditLog[at];
    if (!event || event.at < oldest) return;
    yield event;
  }
}

/** Returns the newest events that match. Stops as soon as it has enough, because the log is long. */
export function getNewestEvents(
  { installation: { auditLog } }: Database,
  count: number,
  matches: (event: StoredAuditEvent) => boolean,
): StoredAuditEvent[] {
  const found: StoredAuditEvent[] = [];
  for (let at = auditLog.length - 1; at >= 0 && found.length < count; at -= 1) {
    const event = auditLog[at];
    if (event && matches(event)) found.push(event);
  }
  return found;
}

export function toAuditEvent({ accounts }: Database, event: StoredAuditEvent): AuditEvent {
  const { actorId, targetId, ...details } = event;
  return {
    ...details,
    severity: SEVERITIES[event.type],
    actorName: accounts.get(actorId ?? '')?.profile.userName ?? null,
    targetName: accounts.get(targetId ?? '')?.profile.userName ?? null,
  };
}
