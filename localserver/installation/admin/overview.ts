/*
 * Builds the front page of the admin console from a single request. It reads the audit events of
 * the last 14 days once and derives the breach list, today's counts and the daily chart from them.
 * The remaining numbers are counted from accounts, reports, uploads, invites, blocks and servers
 * as they are at that moment. It only reads and logs nothing.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import { findPeopleWith } from '../../people/presence.ts';
import type { Handlers } from '../../web/handlers.ts';
import { getEventsSince, getNewestEvents, toAuditEvent } from '../record/auditLog.ts';
import { BREACH_TYPES, getEventTypes } from '../record/auditTypes.ts';
import { isInForce } from '../record/blocking.ts';
import { countPerDay, DAY_MS, getFirstDayStart, getUtcDay } from '../record/days.ts';
import { getInviteState } from '../record/invites.ts';
import { isOpenProblem } from '../record/uploads.ts';
import { getAdmittedAccounts, hasMfa } from './people.ts';

const MAX_EVENTS_SHOWN = 8;

export const overviewHandlers = {
  adminOverview({ database, user }) {
    // `accounts` includes bots and `people` doesn't. The number of disabled accounts therefore
    // covers bots, while the totals, new people and missing second factors don't. Access requests
    // are all accounts minus the admitted ones.
    const accounts = getAdmittedAccounts(database);
    const people = accounts.filter(({ profile }) => !profile.isBot);
    const [alerts, actions, uploads] = [
      getEventTypes('alerts'),
      getEventTypes('actions'),
      getEventTypes('uploads'),
    ];
    // Spread into an array because it is filtered several times below. The 14 must match the calls
    // of `countPerDay`, or the chart would have days without their events.
    const events = [...getEventsSince(database, getFirstDayStart(14))];
    const getTimes = (type: string) => events.filter(event => event.type === type).map(({ at }) => at);
    // The day is the start of that day's ISO times, and a longer text sorts after its own
    // beginning, so an event exactly at midnight UTC counts as today.
    const today = events.filter(({ at }) => at >= getUtcDay(new Date().toISOString()));
    const countToday = (types: ReadonlySet<string>) => today.filter(({ type }) => types.has(type)).length;
    // This is exactly 168 hours ago, not the start of a calendar day, so the weekly numbers move
    // on continuously while today's numbers restart at midnight UTC.
    const weekAgo = new Date(Date.now() - 7 * DAY_MS).toISOString();
    const signIns = countPerDay(14, getTimes('auth.login'));
    const failed = countPerDay(14, getTimes('auth.login_failed'));
    const joined = countPerDay(
      14,
      people.map(({ createdAt }) => createdAt),
    );
    const { invites, blocks, signupsPaused } = database.installation;
    // Asks the log itself instead of using `events`, so these lists aren't tied to the 14 days
    // read above.
    const newest = (types: ReadonlySet<string>) =>
      getNewestEvents(database, MAX_EVENTS_SHOWN, ({ type }) => types.has(type)).map(event =>
        toAuditEvent(database, event),
      );
    return {
      breach: BREACH_TYPES.map(type => {
        // `last` is taken from the first match, which relies on `getEventsSince` giving the newest
        // events first. A type without events this week gets 0 and null.
        const found = events.filter(event => event.type === type && event.at >= weekAgo);
        return { type, count: found.length, last: found[0]?.at ?? null };
      }),
      users: {
        all: people.length,
        newThisWeek: people.filter(({ createdAt }) => createdAt >= weekAgo).length,
        online: findPeopleWith(database, () => true).length,
        disabled: accounts.filter(({ isDisabled }) => isDisabled).length,
        noMfa: people.filter(one => !hasMfa(one)).length,
      },
      lastDay: {
        signIns: countToday(new Set(['auth.login'])),
        failedSignIns: countToday(new Set(['auth.login_failed'])),
        alerts: countToday(alerts),
        uploadProblems: countToday(uploads),
      },
      openReports: database.reports.filter(({ closed }) => !closed).length,
      attention: {
        flaggedFiles: [...database.installation.uploads.values()].filter(isOpenProblem).length,
        accessRequests: database.accounts.size - accounts.length,
        pendingSignups: database.signIn.registrations.size,
        signupsPaused,
        servers: database.servers.size,
        activeInvites: [...invites.values()].filter(one => getInviteState(one) === 'active').length,
        blockedAddresses: [...blocks.values()].filter(isInForce).length,
      },
      alertEmail: user.profile.emailVerified,
      days: [...signIns].map(([date, count]) => ({
        date,
        signIns: count,
        failed: failed.get(date) ?? 0,
        joined: joined.get(date) ?? 0,
      })),
      alerts: newest(alerts),
      recentActions: newest(actions),
    };
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
