/*
 * Lists accounts for the console, shows one in detail, and carries out the owner's actions on it.
 * The list and the detail page build on the same summary, while sessions, uploads, reports and
 * events are gathered from the database for each request. An action first has its target, name and
 * body checked, then changes the account and writes its audit event last, so a refused action
 * leaves neither a change nor an entry.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import type { AdminUserFilter, AdminUserSummary } from '#contract/installation/adminRecords.ts';
import { oneOf, optional, record, text } from '#rules/checks.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { isTrue, Refusal } from '../../checks.ts';
import type { Account } from '../../people/accounts.ts';
import { getAccount } from '../../people/directory.ts';
import { findPeopleWith, sendPresenceLists } from '../../people/presence.ts';
import { signOutEverywhere } from '../../people/tokens.ts';
import { getLockedUntil } from '../../people/wrongAttempts.ts';
import type { Handlers } from '../../web/handlers.ts';
import { getNewestEvents, logEvent, toAuditEvent } from '../record/auditLog.ts';
import { isOpenProblem } from '../record/uploads.ts';
import { accountActivity } from './accountActivity.ts';
import { getAdmittedAccounts, getUserName, hasMfa, sessionCounts, toAdminPerson } from './people.ts';

const MAX_LISTED = 200;
const MAX_EVENTS = 12;

const filterCheck = oneOf('all', 'online', 'no-mfa', 'disabled', 'staff');
const actionCheck = oneOf('sign-out', 'reset-mfa', 'enable', 'disable');

function summary(account: Account, isOnline: boolean, sessions: number): AdminUserSummary {
  const { profile, isDisabled, lastSignInAt, createdAt } = account;
  return {
    ...toAdminPerson(account),
    role: profile.role,
    email: profile.email || null,
    emailVerified: profile.emailVerified,
    disabled: isDisabled,
    online: isOnline,
    mfa: hasMfa(account),
    sessions,
    lastSignInAt,
    createdAt,
  };
}

export const userHandlers = {
  adminUsers({ database, query: { search = '', filter = 'all' } }) {
    // Has to come before the lookup in fits, which has a test for just these five names.
    const chosen = filterCheck(filter, 'The filter');
    const finds = createTextFilter(search);
    // Collected once per request, because the filter, the totals and the summaries all ask about
    // the same people.
    const online = new Set(findPeopleWith(database, () => true));
    const fits: Record<AdminUserFilter, (account: Account) => boolean> = {
      all: () => true,
      online: ({ id }) => online.has(id),
      'no-mfa': one => !one.profile.isBot && !hasMfa(one),
      disabled: ({ isDisabled }) => isDisabled,
      staff: ({ profile }) => profile.role !== 'Member',
    };
    const everyone = getAdmittedAccounts(database);
    const found = everyone.filter(one => {
      const { userName, displayName, email } = one.profile;
      return fits[chosen](one) && finds(userName, displayName, email);
    });
    // Sorts in place, which only touches the new array from filter. Sorting before cutting keeps
    // the newest accounts: of 230 matches, the 200 created last are listed and truncated is true.
    const newest = found
      .sort((one, other) => other.createdAt.localeCompare(one.createdAt))
      .slice(0, MAX_LISTED);
    const sessions = sessionCounts(database);
    // Counts among all admitted accounts and not among those found, so the totals stay the same
    // while the owner searches.
    const count = (filter: AdminUserFilter) => everyone.filter(fits[filter]).length;
    return {
      users: newest.map(one => summary(one, online.has(one.id), sessions.get(one.id) ?? 0)),
      totals: {
        all: everyone.length,
        online: count('online'),
        noMfa: count('no-mfa'),
        disabled: count('disabled'),
      },
      truncated: found.length > MAX_LISTED,
    };
  },

  adminUser({ database, user, client, path }) {
    const account = getAccount(database, path.userId);
    // Logged before the events are read below, so this view is itself the first event in the list.
    // An unknown id has already been refused by then and leaves no entry.
    logEvent(database, 'admin.view_user', { actor: user, target: account, client });
    const { id, profile, secondFactor } = account;
    const isOnline = findPeopleWith(database, () => true).includes(id);
    const uploads = [...database.installation.uploads.values()].filter(({ userId }) => userId === id);
    const events = getNewestEvents(
      database,
      MAX_EVENTS,
      ({ actorId, targetId }) => actorId === id || targetId === id,
    );
    // For lastActiveAt, someone who is online counts as active right now. For others it is the
    // time they were last seen or, without one, their last sign-in.
    return {
      ...summary(account, isOnline, sessionCounts(database).get(id) ?? 0),
      isBot: profile.isBot,
      lastActiveAt: isOnline ? new Date().toISOString() : (account.lastSeenAt ?? account.lastSignInAt),
      trustedDevices: [...database.signIn.trustedDevices.values()].filter(
        ({ userId, expiresAt }) => userId === id && expiresAt > Date.now(),
      ).length,
      recoveryCodesLeft: secondFactor?.recoveryCodes.size ?? 0,
      mfaLockedUntil: secondFactor && getLockedUntil(secondFactor.wrongAttempts),
      invitedBy: getUserName(database, account.invitedById),
      invited: getAdmittedAccounts(database).filter(({ invitedById }) => invitedById === id).length,
      reportsAgainst: database.reports.filter(({ targetId }) => targetId === id).length,
      uploads: {
        files: uploads.length,
        bytes: uploads.reduce((all, { size }) => all + size, 0),
        flagged: uploads.filter(isOpenProblem).length,
      },
      servers: [...database.servers.values()]
        .filter(({ members }) => members.has(id))
        .map(({ info }) => ({ name: info.name, owner: info.ownerId === id })),
      activity: accountActivity(database, account),
      events: events.map(event => toAuditEvent(database, event)),
    };
  },

  adminUserAction({ database, user, client, path, body }) {
    const target = getAccount(database, path.userId);
    const action = actionCheck(path.action, 'The action');
    const { reason, identityVerified } = body(
      record({ reason: optional(text(300)), identityVerified: optional(isTrue) }),
    );
    // Stands before the switch so that it covers all four actions. The owner therefore can't
    // disable their own account and lose the console with it.
    if (target.profile.role === 'Owner')
      throw new Refusal(409, 'Owner accounts can only be changed in the database.');
    if (target.profile.isBot) throw new Refusal(409, 'Built-in bots are managed from the Bots page.');
    // Without a reason, detail is undefined here and logEvent stores null.
    const note = { actor: user, target, detail: reason, client };
    switch (action) {
      case 'sign-out':
        signOutEverywhere(database, target.id);
        logEvent(database, 'admin.user_signed_out', note);
        return;
      case 'reset-mfa':
        // Thrown before anything changes, so the second factor and the sessions stay as they were.
        if (!identityVerified) throw new Refusal(400, 'Confirm their identity first.');
        target.secondFactor = null;
        signOutEverywhere(database, target.id);
        logEvent(database, 'admin.user_mfa_reset', note);
        return;
      case 'enable':
        // Only lifts the block. The sessions that disabling ended don't come back, so the person
        // signs in again.
        target.isDisabled = false;
        logEvent(database, 'admin.user_enabled', note);
        return;
      case 'disable':
        target.isDisabled = true;
        signOutEverywhere(database, target.id);
        // People of the demo household appear online without a client, so they have no connection
        // to close. Remove them here.
        for (const one of database.hub.connections)
          if (one.userId === target.id && !one.isLive) database.hub.connections.delete(one);
        // Sent after the loop, so the lists no longer contain the people it removed.
        sendPresenceLists(database);
        logEvent(database, 'admin.user_disabled', note);
    }
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
