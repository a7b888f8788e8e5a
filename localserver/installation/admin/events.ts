import type { adminEndpoints } from '#contract/installation/admin.ts';
import { oneOf } from '#rules/checks.ts';
import type { Handlers } from '../../web/handlers.ts';
import { auditEvent, newestEvents } from '../record/auditLog.ts';
import { typesOf } from '../record/auditTypes.ts';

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

export const eventHandlers = {
  adminEvents({ database, query: { type, before = 'Infinity', user, ip } }) {
    const types = typesOf(filterCheck(type, 'The filter'));
    const found = newestEvents(
      database,
      PAGE + 1,
      event =>
        event.id < Number(before) &&
        types.has(event.type) &&
        (!ip || event.ip === ip) &&
        (!user || event.actorId === user || event.targetId === user),
    );
    return {
      events: found.slice(0, PAGE).map(event => auditEvent(database, event)),
      more: found.length > PAGE,
    };
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
