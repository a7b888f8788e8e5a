import { createECDH } from 'node:crypto';
import type { accountEndpoints } from '#contract/people/account.ts';
import { oneOf, record, text } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Push } from '../outbox.ts';
import type { Handlers } from '../web/handlers.ts';
import type { Account } from './accounts.ts';

/**
 * The VAPID public key, which browsers need to subscribe. The private key isn't kept, because no push
 * notification is really sent.
 */
const publicKey = createECDH('prime256v1').generateKeys('base64url');

type Note = Pick<Push, 'title' | 'body' | 'data'> & { readonly urgent?: boolean };

const getSessions = ({ signIn }: Database) => [...new Set(signIn.sessions.values())];

/** Sends a push notification to all of the person's devices. Returns the number of devices. */
function pushToDevices(database: Database, { id, profile }: Account, note: Note): number {
  const devices = getSessions(database)
    .filter(({ userId }) => userId === id)
    .flatMap(({ pushTokens }) => [...pushTokens]);
  for (const [token, platform] of devices) {
    database.outbox.pushes.push({ to: profile.userName, platform, token, urgent: false, ...note });
  }
  return devices.length;
}

/** Call this before registering a device, because only the last user who registered it gets notifications there. */
function removeDevice(database: Database, token: string) {
  for (const { pushTokens } of getSessions(database)) pushTokens.delete(token);
}

/** Sends a push notification to all of the person's devices, unless the person is using an open client. */
export function push(database: Database, account: Account, note: Note) {
  const isThere = [...database.hub.connections].some(
    ({ userId, isAway, isLive }) => userId === account.id && isLive && !isAway,
  );
  if (!isThere) pushToDevices(database, account, note);
}

export const pushHandlers = {
  webPushKey: () => ({ publicKey }),

  registerPushToken({ database, session, body }) {
    const { token, platform } = body(record({ token: text(2000), platform: oneOf('web', 'android') }));
    removeDevice(database, token);
    session.pushTokens.set(token, platform);
  },

  removePushToken({ session, body }) {
    session.pushTokens.delete(body(record({ token: text(2000) })).token);
  },

  sendPushTest({ database, user }) {
    const note = { title: 'Quorvel', body: 'Notifications are working on this device.', data: {} };
    const count = pushToDevices(database, user, note);
    return { sent: count, subscriptions: count, error: null };
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
