/*
 * Gives the household a past for the admin console: join dates, invites, uploads, sign-ins,
 * guessed passwords and a reported message. `signIns`, `guessing` and `reportTheReferee` return
 * events, and the last two also store a block and a report. `fillConsole` merges these events and
 * logs them from oldest to newest. The messages and files have to be there first, since the
 * uploads and the report are made from them.
 */
import type { Database } from '../database.ts';
import { logEvent } from '../installation/record/auditLog.ts';
import type { AuditType } from '../installation/record/auditTypes.ts';
import { parseRange } from '../installation/record/range.ts';
import { recordUpload } from '../installation/record/uploads.ts';
import type { Account } from '../people/accounts.ts';
import { getAccountByName } from '../people/directory.ts';
import type { ClientInfo } from '../web/http.ts';
import { getServerByName } from './servers.ts';

const DAY_MS = 86_400_000;
const HOUR_MS = 3_600_000;

/**
 * A negative number gives a time in the future. The results are ISO strings in UTC, so sorting
 * them as text sorts them by time.
 */
const before = (ms: number) => new Date(Date.now() - ms).toISOString();

const BROWSERS = [
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/142.0.0.0 quorvel/2.8.0 Safari/537.36',
  'Mozilla/5.0 (iPhone; CPU iPhone OS 19_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/19.0 Safari/604.1',
  'Mozilla/5.0 (X11; Linux x86_64; rv:145.0) Gecko/20100101 Firefox/145.0',
];
const STRANGER: ClientInfo = { ip: '203.0.113.77', userAgent: 'python-requests/2.32' };

/**
 * The owner's earlier sign-ins come from the machine that runs the local server. So signing in there doesn't raise an
 * alert about a new address.
 */
const getHomeClient = ({ profile }: Account, place: number): ClientInfo => ({
  ip: profile.role === 'Owner' ? (place % 2 ? '127.0.0.1' : '::1') : `198.51.100.${20 + place}`,
  userAgent: BROWSERS[place % BROWSERS.length] ?? '',
});

/**
 * What `logEvent` takes as details, plus the type, which `fillConsole` separates again.
 */
type EventDetails = Parameters<typeof logEvent>[2] & { readonly type: AuditType; readonly at: string };

/** Two weeks of sign-ins by everyone. */
function signIns(people: readonly Account[]): EventDetails[] {
  // The filter spreads sign-ins without chance, so each start gives the same pattern: everyone
  // gets 6 of the 14 days, and the first person gets days 0, 3, 6, 7, 10 and 13. On every fourth
  // day `place + 12` gives people other than the owner a second address, but the same browser,
  // because 12 is a multiple of 3.
  return people.flatMap((actor, place) =>
    Array.from({ length: 14 }, (_, day) => day)
      .filter(day => (day * 5 + place * 3) % 7 < 3)
      .map(day => ({
        type: 'auth.login',
        actor,
        client: getHomeClient(actor, day % 4 ? place : place + 12),
        at: before(day * DAY_MS + (place + 2) * 0.4 * HOUR_MS),
      })),
  );
}

/** Someone tried to sign in as Otis until Maya blocked the address. */
function guessing(database: Database): EventDetails[] {
  const [maya, otis] = [getAccountByName(database, 'maya'), getAccountByName(database, 'otis')];
  // `before` counts back from now, so taking time off `start` moves forward. The ten guesses are
  // 20 seconds apart and end after 180 seconds, the alert follows at 200, and the block comes an
  // hour after the start.
  const start = 9 * DAY_MS;
  const guesses = Array.from({ length: 10 }, (_, guess) => ({
    type: 'auth.login_failed' as const,
    target: otis,
    client: STRANGER,
    at: before(start - guess * 20_000),
  }));
  const range = parseRange(STRANGER.ip);
  const reason = 'Guessing passwords for @otis';
  const blockedAt = before(start - HOUR_MS);
  // The key and the `id` are the same. The block ends 30 days after the guessing began, which is
  // 21 days from now.
  database.installation.blocks.set('stranger', {
    id: 'stranger',
    range,
    reason,
    createdById: maya.id,
    createdAt: blockedAt,
    expiresAt: before(start - 30 * DAY_MS),
    loggedAt: 0,
  });
  return [
    ...guesses,
    {
      type: 'alert.guessing',
      target: otis,
      client: STRANGER,
      detail: '10 wrong passwords',
      at: before(start - 200_000),
    },
    {
      type: 'admin.ip_blocked',
      actor: maya,
      client: getHomeClient(maya, 0),
      detail: `${range.text}: ${reason}`,
      at: blockedAt,
    },
    { type: 'ip.blocked_request', client: STRANGER, at: before(2 * DAY_MS) },
  ];
}

/** Kofi reports a message by Sam. */
function reportTheReferee(database: Database): EventDetails[] {
  const [kofi, sam] = [getAccountByName(database, 'kofi'), getAccountByName(database, 'sam')];
  // The message is found by its exact text, so changing that line in the script means changing it
  // here. Without a match, there is neither a report nor an event.
  const message = [...database.messageById.values()].find(
    ({ content }) => content === 'The dog was offside.',
  );
  if (!message) return [];
  const createdAt = before(26 * HOUR_MS);
  database.reports.push({
    id: 1,
    report: { kind: 'message', messageId: message.id, reason: 'other', note: 'The dog was not offside.' },
    reporterId: kofi.id,
    targetId: sam.id,
    createdAt,
    where: '#match-day in Sunday League',
    copy: { content: message.content, attachment: null },
    closed: null,
  });
  return [
    { type: 'report.created', actor: kofi, target: sam, client: getHomeClient(kofi, 4), at: createdAt },
  ];
}

/** Records every sent file as an upload, at the time of its message. */
function recordUploads(database: Database) {
  const sent = [...database.messageById.values()].sort((one, other) =>
    one.createdAt.localeCompare(other.createdAt),
  );
  for (const { authorId, attachment, createdAt: at } of sent) {
    const [author, file] = [database.accounts.get(authorId), database.files.get(attachment?.url ?? '')];
    // Skips messages without an attachment, and those whose author or file isn't in the database.
    if (!author || !attachment || !file) continue;
    const { url: path, name, type } = attachment;
    recordUpload(database, author, getHomeClient(author, 0), { path, name, type, bytes: file.bytes, at });
  }
}

/** Adds data for the admin console: when people joined, their invites, and things that went wrong. */
export function fillConsole(database: Database) {
  // Bots are left out, so they get no join date, inviter or sign-ins. The order of the remaining
  // accounts decides all three.
  const people = [...database.accounts.values()].filter(({ profile }) => !profile.isBot);
  for (const [place, person] of people.entries()) {
    // The first person joined 340 days ago and each one after that 25 days later. That stays in
    // the past for up to 14 people.
    person.createdAt = before((340 - place * 25) * DAY_MS);
    // The first person has no inviter, the next three were invited by the first, the three after
    // them by the second. An inviter thus always joined earlier.
    person.invitedById = people[Math.ceil(place / 3) - 1]?.id ?? null;
  }
  for (const [name, days] of [
    ['The Back Porch', 339] as const,
    ['Sunday League', 210] as const,
    ['Night Owls', 64] as const,
  ])
    getServerByName(database, name).createdAt = before(days * DAY_MS);

  recordUploads(database);
  const events = [...signIns(people), ...guessing(database), ...reportTheReferee(database)];
  for (const { type, ...details } of events.sort((one, other) => one.at.localeCompare(other.at))) {
    logEvent(database, type, details);
    // Events arrive in the order of their time, so the last one written is the latest sign-in.
    // Failed attempts have another type and don't count.
    if (type === 'auth.login' && details.actor) details.actor.lastSignInAt = details.at;
  }
}
