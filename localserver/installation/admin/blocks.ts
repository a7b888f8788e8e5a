/*
 * Lists, adds and lifts blocks on address ranges for admins. The blocks sit in one map under their
 * ids, and both adding and lifting one is recorded in the audit log.
 */
import { randomUUID } from 'node:crypto';
import type { adminEndpoints } from '#contract/installation/admin.ts';
import { orNull, record, text } from '#rules/checks.ts';
import { daysAhead, Refusal } from '../../checks.ts';
import type { Handlers } from '../../web/handlers.ts';
import { logEvent } from '../record/auditLog.ts';
import { checkBlock, isInForce } from '../record/blocking.ts';
import { DAY_MS } from '../record/days.ts';
import { parseRange } from '../record/range.ts';
import { getUserName } from './people.ts';

export const blockHandlers = {
  // The map keeps the order in which blocks were added, so reversing the list puts the newest
  // first. `active` is worked out anew for each listing.
  adminBlockedAddresses: ({ database }) =>
    [...database.installation.blocks.values()]
      .map(block => ({
        id: block.id,
        range: block.range.text,
        reason: block.reason,
        createdBy: getUserName(database, block.createdById),
        createdAt: block.createdAt,
        expiresAt: block.expiresAt,
        active: isInForce(block),
      }))
      .reverse(),

  adminBlockAddress({ database, user, client, body }) {
    const given = body(record({ range: text(50), reason: text(300), days: orNull(daysAhead) }));
    const range = parseRange(given.range.trim());
    // Runs before anything changes, so if it throws, no block is stored and no connection closed.
    checkBlock(range, client);
    const id = randomUUID();
    // An empty reason is stored as null. Null days mean that the block doesn't expire; 7 days end
    // it exactly 7 times 24 hours from now.
    database.installation.blocks.set(id, {
      id,
      range,
      reason: given.reason || null,
      createdById: user.id,
      createdAt: new Date().toISOString(),
      expiresAt: given.days === null ? null : new Date(Date.now() + given.days * DAY_MS).toISOString(),
      loggedAt: 0,
    });
    // Storing a block doesn't end connections that are already open, so those within the range are
    // closed here. The Set visits a session once even if it is stored under several keys.
    for (const session of new Set(database.signIn.sessions.values()))
      for (const connection of session.connections) if (range.includes(connection.ip)) connection.close();
    // Without a reason the detail is just the range, with no colon after it.
    const detail = [range.text, given.reason].filter(Boolean).join(': ');
    logEvent(database, 'admin.ip_blocked', { actor: user, detail, client });
  },

  adminUnblockAddress({ database, user, client, path }) {
    const block = database.installation.blocks.get(path.blockId);
    // Lifting the same block a second time ends here, so it is logged only once.
    if (!block) throw new Refusal(409, 'That address is no longer blocked.');
    database.installation.blocks.delete(block.id);
    logEvent(database, 'admin.ip_unblocked', { actor: user, detail: block.range.text, client });
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
