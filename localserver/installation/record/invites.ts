import { randomBytes, randomUUID } from 'node:crypto';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import type { StoredInvite } from '../installation.ts';

const JOINING_MS = 7 * 86_400_000;

/** A code that lets one person into a server, or, without one, into the installation. */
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

export function stateOf({ usedById, isRevoked, expiresAt }: StoredInvite): 'active' | 'used' | 'expired' {
  if (usedById) return 'used';
  return isRevoked || (expiresAt && Date.parse(expiresAt) <= Date.now()) ? 'expired' : 'active';
}

/** The invite, if it still works. Friends read codes out to each other: small letters do as well. */
export function openInvite(database: Database, code: string): StoredInvite | undefined {
  const invite = database.installation.invites.get(code.trim().toUpperCase());
  return invite && stateOf(invite) === 'active' ? invite : undefined;
}

/** Lets a new person into the installation. False when the code does not do that any more. */
export function admitWith(database: Database, account: Account, code: string): boolean {
  const invite = openInvite(database, code);
  if (!invite || invite.serverId) return false;
  invite.usedById = account.id;
  account.invitedById = invite.createdById;
  account.admitted = true;
  return true;
}
