import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import type { ClientInfo } from '../web/http.ts';
import { logEvent } from './record/auditLog.ts';

const IDLE_MS = 10 * 60_000;
const MAX_UNLOCKED_MS = 30 * 60_000;

const AVAILABLE_WHEN_LOCKED = ['adminStatus', 'adminUnlock'];
/** The console sends these requests regularly, even if no one is using it. So they don't keep it unlocked. */
const AUTOMATIC_REQUESTS = ['adminLive'];

type ConsoleRequest = {
  /** Name of the endpoint. */
  readonly name: string;
  readonly user: Account;
  readonly client: ClientInfo;
  readonly adminSession: string | undefined;
};

/**
 * Only lets the installation's owner through, and only while their console is unlocked. For everyone else,
 * the console does not exist.
 */
export function guardConsole(database: Database, { name, user, client, adminSession = '' }: ConsoleRequest) {
  if (user.profile.role !== 'Owner') {
    logEvent(database, 'admin.denied', { actor: user, client });
    throw new Refusal(404, 'There is nothing at this address.');
  }
  if (AVAILABLE_WHEN_LOCKED.includes(name)) return;
  const { consoles } = database.installation;
  const unlocked = consoles.get(adminSession);
  const now = Date.now();
  const isOpen =
    unlocked?.userId === user.id &&
    now < Math.min(unlocked.lastUsed + IDLE_MS, unlocked.unlockedAt + MAX_UNLOCKED_MS);
  if (!isOpen) {
    consoles.delete(adminSession);
    throw new Refusal(403, 'The console locked itself. Unlock it again to continue.');
  }
  if (!AUTOMATIC_REQUESTS.includes(name)) unlocked.lastUsed = now;
}

/** The console takes 403 and 404 to mean that it was locked, so all other refusals get a different status. */
export const toConsoleRefusal = (failure: unknown) =>
  failure instanceof Refusal && [403, 404].includes(failure.status)
    ? new Refusal(409, failure.message)
    : failure;
