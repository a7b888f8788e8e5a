import { createECDH } from 'node:crypto';
import type { accountEndpoints } from '#contract/people/account.ts';
import { oneOf, record, text } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Push } from '../outbox.ts';
import type { Handlers } from '../web/handlers.ts';
import type { Account } from './accounts.ts';

/** The key by which browsers know the server that may push to them. */
const publicKey = createECDH('prime256v1').generateKeys('base64url');

type Note = Pick<Push, 'title' | 'body' | 'data'> & { readonly urgent?: boolean };

function pushToDevices({ outbox }: Database, { profile, pushTokens }: Account, note: Note) {
  for (const [token, platform] of pushTokens) {
    outbox.pushes.push({ to: profile.userName, platform, token, urgent: false, ...note });
  }
}

/** Pushes to each of the person's devices, unless they sit before the open client. */
export function push(database: Database, account: Account, note: Note) {
  const isThere = [...database.hub.connections].some(
    ({ userId, isAway, isLive }) => userId === account.id && isLive && !isAway,
  );
  if (!isThere) pushToDevices(database, account, note);
}

export const pushHandlers = {
  webPushKey: () => ({ publicKey }),

  registerPushToken({ user, body }) {
    const { token, platform } = body(record({ token: text(2000), platform: oneOf('web', 'android') }));
    user.pushTokens.set(token, platform);
  },

  removePushToken({ user, body }) {
    user.pushTokens.delete(body(record({ token: text(2000) })).token);
  },

  sendPushTest({ database, user }) {
    pushToDevices(database, user, { title: 'Quorvel', body: 'Pushes reach this device.', data: {} });
    const { size } = user.pushTokens;
    return { sent: size, subscriptions: size, error: null };
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
