import { randomUUID } from 'node:crypto';
import type { Account } from '../people/accounts.ts';
import type { StoredServer } from './stored.ts';

/** Notes in the server's log what a moderator did. */
export function noteModeration(
  { auditLog }: StoredServer,
  { profile }: Account,
  action: string,
  target: string | null = null,
  detail: string | null = null,
) {
  const createdAt = new Date().toISOString();
  auditLog.unshift({ id: randomUUID(), actor: profile.displayName, action, target, detail, createdAt });
}
