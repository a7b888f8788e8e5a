import type { adminEndpoints } from '#contract/installation/admin.ts';
import { oneOf } from '#rules/checks.ts';
import type { Handlers } from '../../web/handlers.ts';
import { getNewestEvents, toAuditEvent } from '../record/auditLog.ts';
import { getEventTypes } from '../record/auditTypes.ts';
import { parseRange } from '../record/range.ts';

const PAGE = 50;

const filterCheck = oneOf(
  'all',
  'breach',
  'alerts',
  'signins',
  'uploads',
  'reports',
  'unlock',
  'actions',
  'views',
  'denied',
);

/**
 * Returns a function that checks whether an address is the wanted one, or in the wanted range. Caches the results for a
 * range, because the log is long and contains few different addresses.
 */
function matchAddress(wanted: string): (ip: string | null) => boolean {
  if (!wanted.includes('/')) return ip => ip === wanted;
  const range = parseRange(wanted);
  const results = new Map<string | null, boolean>();
  return ip => {
    const isMeant = results.get(ip) ?? (ip !== null && range.includes(ip));
    results.set(ip, isMeant);
    return isMeant;
  };
}

export const eventHandlers = {
  adminEvents({ database, query: { type, before = 'Infinity', user, ip } }) {
    const types = getEventTypes(filterCheck(type, 'The filter'));
    const isFrom = ip ? matchAddress(ip) : () => true;
    const found = getNewestEvents(
      database,
      PAGE + 1,
      event =>
        event.id < Number(before) &&
        types.has(event.type) &&
        isFrom(event.ip) &&
        (!user || event.actorId === user || event.targetId === user),
    );
    return {
      events: found.slice(0, PAGE).map(event => toAuditEvent(database, event)),
      more: found.length > PAGE,
    };
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
