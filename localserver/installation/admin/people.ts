import type { AdminPerson } from '#contract/installation/adminRecords.ts';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';

export const toAdminPerson = ({ profile }: Account): AdminPerson => ({
  id: profile.id,
  userName: profile.userName,
  displayName: profile.displayName,
  avatarUrl: profile.avatarUrl,
});

/** All accounts, except for people who are still waiting for access. */
export const getAdmittedAccounts = ({ accounts }: Database): Account[] =>
  [...accounts.values()].filter(one => one.admitted);

export const getUserName = ({ accounts }: Database, id: string | null | undefined): string | null =>
  accounts.get(id ?? '')?.profile.userName ?? null;

/** Number of devices that each person is signed in on, by user id. */
export function sessionCounts({ signIn }: Database): Map<string, number> {
  const counts = new Map<string, number>();
  // A session is also stored under its previous refresh token, so it can occur twice.
  for (const { userId } of new Set(signIn.sessions.values()))
    counts.set(userId, (counts.get(userId) ?? 0) + 1);
  return counts;
}

export const hasMfa = ({ secondFactor }: Account): boolean => secondFactor?.isOn ?? false;
