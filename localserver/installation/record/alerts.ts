import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import type { ClientInfo } from '../../web/http.ts';
import { getEventsSince, getNewestEvents, logEvent } from './auditLog.ts';

const GUESSES = 10;
const GUESSING_MS = 15 * 60_000;
/** Number of messages in one minute that raises an alert. */
const FLOOD = 30;

/** Logs a failed sign-in, and raises an alert if someone seems to be guessing passwords. */
export function logRefusedSignIn(database: Database, client: ClientInfo, target?: Account, detail?: string) {
  logEvent(database, 'auth.login_failed', { target, client, detail });
  let guesses = 0;
  for (const { type, targetId, ip } of getEventsSince(database, Date.now() - GUESSING_MS)) {
    if (ip !== client.ip && !(target && targetId === target.id)) continue;
    if (type === 'alert.guessing') return;
    if (type === 'auth.login_failed') guesses += 1;
  }
  if (guesses < GUESSES) return;
  logEvent(database, 'alert.guessing', { target, client, detail: `${guesses} wrong passwords` });
}

export function logSignIn(database: Database, actor: Account, client: ClientInfo) {
  const isOwn = ({ type, actorId }: { type: string; actorId: string | null }) =>
    type === 'auth.login' && actorId === actor.id;
  const [before] = getNewestEvents(database, 1, isOwn);
  const isNew =
    before && getNewestEvents(database, 1, event => isOwn(event) && event.ip === client.ip).length === 0;
  logEvent(database, 'auth.login', { actor, client });
  actor.lastSignInAt = new Date().toISOString();
  if (isNew && actor.profile.role === 'Owner') logEvent(database, 'alert.owner_new_ip', { actor, client });
}

/** Counts a person's messages, and raises an alert if there are more than anyone can type. */
export function checkForFlood(database: Database, author: Account) {
  const { minutes } = database.installation;
  const now = Date.now();
  const minute = minutes.get(author.id);
  const current = minute && now - minute.start < 60_000 ? minute : { start: now, count: 0 };
  minutes.set(author.id, current);
  current.count += 1;
  if (current.count === FLOOD && !author.profile.isBot) {
    logEvent(database, 'alert.message_flood', { actor: author, detail: `${FLOOD} messages` });
  }
}
