import { randomBytes, randomUUID } from 'node:crypto';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import type { StoredInvite } from '../installation.ts';

const JOINING_MS = 7 * 86_400_000;

/** Creates a code that lets one person into a server, or into the installation if no server is given. */
export function makeInvite(
  { installation: { invites } }: Database,
  user: Account,
  serverId?: string,
): string {
  const code = randomBytes(5).toString('hex').toUpperCase();
  invites.set(code, {
    id: randomUUID(),
    serverId: serverId ?? null,
    createdById: user.id,
    createdAt: new Date().toISOString(),
    expiresAt: serverId ? null : new Date(Date.now() + JOINING_MS).toISOString(),
    usedById: null,
    isRevoked: false,
  });
  return code;
}

export function getInviteState({
  usedById,
  isRevoked,
  expiresAt,
}: StoredInvite): 'active' | 'used' | 'expired' {
  if (usedById) return 'used';
  return isRevoked || (expiresAt && Date.parse(expiresAt) <= Date.now()) ? 'expired' : 'active';
}

/** Returns the invite if it still works. People read codes out to each other, so lower case works too. */
export function findOpenInvite(database: Database, code: string): StoredInvite | undefined {
  const invite = database.installation.invites.get(code.trim().toUpperCase());
  return invite && getInviteState(invite) === 'active' ? invite : undefined;
}

/** Lets a new person into the installation. Returns false if the code no longer works, or if it is for a server. */
export function admitWithInvite(database: Database, account: Account, code: string): boolean {
  const invite = findOpenInvite(database, code);
  if (!invite || invite.serverId) return false;
  invite.usedById = account.id;
  account.invitedById = invite.createdById;
  account.admitted = true;
  return true;
}
