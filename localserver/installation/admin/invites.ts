/*
 * Shows who may join or is waiting to, and lets an admin decide about it. Waiting people come in
 * two forms: accounts that aren't admitted yet, and registrations kept under `signIn`. Invites are
 * keyed by their code, which leaves here only in masked form, so requests refer to an invite by
 * its separate id. The actions refuse with 409 when their subject is gone or already settled, and
 * log what they did.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import type { AdminInvite } from '#contract/installation/adminRecords.ts';
import { flag, oneOf, record } from '#rules/checks.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { Handlers } from '../../web/handlers.ts';
import { logEvent } from '../record/auditLog.ts';
import { getInviteState } from '../record/invites.ts';
import { getUserName } from './people.ts';

const MAX_LISTED = 200;

const stateCheck = oneOf('active', 'used', 'expired', 'all');

/** Hides most of a code, so that the codes shown here can't be used. */
const maskCode = (code: string) => `${code.slice(0, 4)}••••••`;

/**
 * Returns every invite in the wanted state, the last added first. The caller cuts the list,
 * because it needs the full length to tell whether something was left out. The state is worked out
 * from the invite on each call rather than read from a stored field.
 */
function getInvites(database: Database, state: ReturnType<typeof stateCheck>): AdminInvite[] {
  return [...database.installation.invites]
    .filter(([, invite]) => state === 'all' || getInviteState(invite) === state)
    .map(([code, invite]) => ({
      id: invite.id,
      code: maskCode(code),
      server: invite.serverId && (database.servers.get(invite.serverId)?.info.name ?? 'A deleted server'),
      createdBy: getUserName(database, invite.createdById),
      createdAt: invite.createdAt,
      expiresAt: invite.expiresAt,
      status: getInviteState(invite),
      usedBy: getUserName(database, invite.usedById),
    }))
    .reverse();
}

/** People who have an account but weren't let in yet. */
function accessRequests({ accounts }: Database) {
  // `sameAddress` below compares only people who are still waiting and subtracts the person
  // themselves: 3 requests from one address show 2 each. Admitting one of them lowers the number
  // for the others.
  const waiting = [...accounts.values()].filter(({ admitted }) => !admitted);
  return waiting.map(({ id, profile, createdAt, request }) => ({
    id,
    userName: profile.userName,
    displayName: profile.displayName,
    email: profile.email,
    createdAt,
    sameAddress: waiting.filter(one => one.request?.ip === request?.ip).length - 1,
    ipAddress: request?.ip ?? '',
    note: request?.note ?? '',
  }));
}

export const inviteHandlers = {
  adminInvites({ database, query }) {
    const invites = getInvites(database, stateCheck(query.state, 'The state'));
    return {
      signupsPaused: database.installation.signupsPaused,
      requests: accessRequests(database),
      pending: [...database.signIn.registrations.values()].map(one => ({
        id: one.id,
        userName: one.userName,
        email: one.email,
        invite: one.inviteCode ? maskCode(one.inviteCode) : 'none',
        createdAt: one.createdAt,
      })),
      invites: invites.slice(0, MAX_LISTED),
      truncated: invites.length > MAX_LISTED,
    };
  },

  adminRevokeInvite({ database, user, client, path }) {
    // The empty array makes both names undefined when nothing matches, so the check below covers
    // unknown ids as well as invites that are no longer active.
    const [code, invite] =
      [...database.installation.invites].find(([, { id }]) => id === path.inviteId) ?? [];
    if (!code || !invite || getInviteState(invite) !== 'active')
      throw new Refusal(409, 'That invite no longer works.');
    // The invite is marked and not removed, so it stays in the list and its id can still be found.
    invite.isRevoked = true;
    logEvent(database, 'admin.invite_revoked', { actor: user, detail: maskCode(code), client });
  },

  adminApproveRequest({ database, user, client, path }) {
    const account = database.accounts.get(path.signupId);
    // Refusing an admitted account keeps a repeated click from sending the welcome mail and
    // logging the approval twice.
    if (!account || account.admitted) throw new Refusal(409, 'That request no longer exists.');
    account.admitted = true;
    const { email, userName } = account.profile;
    database.outbox.mail(email, 'Welcome to Quorvel', `You can now sign in as ${userName}.`);
    logEvent(database, 'admin.request_approved', { actor: user, target: account, client });
  },

  adminCancelSignup({ database, user, client, path }) {
    const { registrations, accessRequests } = database.signIn;
    const account = database.accounts.get(path.signupId);
    // The id may belong to either form of waiting person, so accounts are tried first and
    // registrations after. An admitted account falls through to the second search, so this request
    // can't delete it.
    if (account && !account.admitted) {
      database.accounts.delete(account.id);
      // Tokens that point to the account go with it, or they would refer to an account that no
      // longer exists. A Map allows removing entries while it is being looped over.
      for (const [token, userId] of accessRequests) if (userId === account.id) accessRequests.delete(token);
      // The name is logged as text, since the account has just been deleted from `accounts`.
      const detail = `@${account.profile.userName}`;
      logEvent(database, 'admin.request_declined', { actor: user, detail, client });
      return;
    }
    // Registrations are keyed by token but requested by id, so the token has to be found before
    // the entry can be deleted.
    const [token, pending] = [...registrations].find(([, { id }]) => id === path.signupId) ?? [];
    if (!token || !pending) throw new Refusal(409, 'That sign-up no longer exists.');
    registrations.delete(token);
    logEvent(database, 'admin.signup_cancelled', { actor: user, detail: `@${pending.userName}`, client });
  },

  adminPauseSignups({ database, user, client, body }) {
    const { paused } = body(record({ paused: flag }));
    database.installation.signupsPaused = paused;
    logEvent(database, paused ? 'admin.signups_paused' : 'admin.signups_opened', { actor: user, client });
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
