/*
 * Adds moderation entries to a server's log, newest first. The actor's display name is stored as
 * text, so a later rename doesn't change old entries.
 */
import { randomUUID } from 'node:crypto';
import type { Account } from '../people/accounts.ts';
import type { StoredServer } from './stored.ts';

export function logModeration(
  { auditLog }: StoredServer,
  { profile }: Account,
  action: string,
  target: string,
  detail: string | null = null,
) {
  const createdAt = new Date().toISOString();
  auditLog.unshift({ id: randomUUID(), actor: profile.displayName, action, target, detail, createdAt });
}
