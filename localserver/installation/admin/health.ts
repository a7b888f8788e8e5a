/*
 * Reports the condition of the running server to the admin console and manages the announcement.
 * The health figures are gathered anew for each request from the process, the file system and the
 * data in memory, apart from fixed values for services that don't run here. Setting and clearing
 * an announcement both go through `announce` and are then logged.
 */
import { readFileSync, statfsSync } from 'node:fs';
import { join, parse } from 'node:path';
import type { adminEndpoints } from '#contract/installation/admin.ts';
import { oneOf, orNull, record, text } from '#rules/checks.ts';
import { hoursAhead } from '../../checks.ts';
import { findPeopleWith } from '../../people/presence.ts';
import type { Handlers } from '../../web/handlers.ts';
import { announce } from '../announcement.ts';
import { logEvent } from '../record/auditLog.ts';
import { getUtcDay } from '../record/days.ts';

/**
 * Three folders up from this one is the folder that contains `localserver`. Moving this file
 * breaks the lookup of `package.json` and may measure another disk.
 */
const ROOT = join(import.meta.dirname, '../../..');
/**
 * Read once when the module loads, so a missing or malformed `package.json` makes the import fail
 * rather than a later request.
 */
const { version } = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'));
const MAX_FAULTS = 20;

function disk() {
  // The file system counts in blocks, so both numbers are multiplied by the block size. `bavail`
  // leaves out blocks reserved for privileged users, so free and used space need not add up to the
  // total.
  const { bavail, blocks, bsize } = statfsSync(ROOT);
  return { freeBytes: bavail * bsize, totalBytes: blocks * bsize, drive: parse(ROOT).root };
}

export const healthHandlers = {
  adminHealth({ database }) {
    const { startedAt, faults } = database.installation;
    const today = getUtcDay(new Date().toISOString());
    const { letters, pushes } = database.outbox;
    return {
      app: {
        version,
        environment: 'Local',
        startedAt,
        memoryBytes: process.memoryUsage.rss(),
        onlineUsers: findPeopleWith(database, () => true).length,
        liveConnections: [...database.hub.connections].filter(({ isLive }) => isLive).length,
        uploadsWaitingForScan: 0,
      },
      // There is no separate database: the data is kept in this process.
      database: { ok: true, roundTripMs: 0, error: null, sizeBytes: null, pendingMigrations: 0 },
      disk: disk(),
      email: { configured: true, sent: letters.length, failed: 0, lastFailureAt: null },
      push: { enabled: true, sent: pushes.length, failed: 0 },
      calls: { turnServers: 0, turnSecretSet: false },
      music: { ytDlp: 'not installed', ffmpeg: 'not installed', pinned: false },
      crashes: { total: 0, lastAt: null },
      errors: {
        today: faults.filter(({ at }) => at.startsWith(today)).length,
        recent: faults.slice(0, MAX_FAULTS),
      },
    };
  },

  adminAnnouncement({ database: { announcement } }) {
    return { current: announcement };
  },

  adminSetAnnouncement({ database, user, client, body }) {
    // `hours` is split off because the announcement holds an end time instead of a duration. With
    // 2 hours, `until` lies 7,200,000 ms ahead; with null there is no end time.
    const { hours, ...given } = body(
      record({ text: text(200), level: oneOf('info', 'warning'), hours: orNull(hoursAhead) }),
    );
    announce(database, {
      ...given,
      until: hours === null ? null : new Date(Date.now() + hours * 3_600_000).toISOString(),
    });
    logEvent(database, 'admin.announcement_set', { actor: user, detail: given.text, client });
  },

  adminClearAnnouncement({ database, user, client }) {
    announce(database, null);
    logEvent(database, 'admin.announcement_cleared', { actor: user, client });
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
