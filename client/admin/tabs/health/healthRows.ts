/*
 * Turns one health report into titled sections of label, value and tone, ready to be listed.
 * Limits, fallback texts and the choice of tone are settled here, so a reader of the result needs
 * no knowledge of the raw report. The small helpers give rows of the same sort the same tone
 * rules, and the main function puts the sections together in a fixed order.
 */
import type { AppHealth } from '#contract/installation/adminRecords.ts';
import type { Tone } from '../../parts/tone.ts';
import { formatBytes, formatDateTime, formatRelative, formatRelativeInside } from '../../words/formats.ts';

/**
 * A missing tone means the row is neither good nor bad, as with the version or the memory use.
 */
export type HealthRow = { readonly label: string; readonly value: string; readonly tone?: Tone };
type HealthSection = {
  readonly title: string;
  readonly rows: readonly HealthRow[];
  /**
   * Only the section on crashes and errors sets this. It carries the error records unchanged next
   * to the rows.
   */
  readonly recent?: AppHealth['errors']['recent'];
};

/** Maximum number of uploads that can wait for a scan without a warning. */
const MAX_WAITING_UPLOADS = 20;
/**
 * The comparison with this share is strict: of 100 bytes, 10 free gives no tone and 9 free gives
 * 'bad'.
 */
const MIN_FREE_SHARE = 0.1;

/**
 * Gives no tone when all is well, unlike the email and push rows, which turn 'ok'.
 */
const warnIf = (isBad: boolean): Tone => (isBad ? 'warn' : undefined);

type Channel = { readonly sent: number; readonly failed: number };

/** Returns the row for a service that sends email or push messages. `missing` names what has to be set up. */
const getSendingRow = (
  label: string,
  isSetUp: boolean,
  { sent, failed }: Channel,
  missing: string,
): HealthRow =>
  isSetUp
    ? { label, value: `${sent} sent, ${failed} failed`, tone: failed > 0 ? 'warn' : 'ok' }
    : { label, value: `Not set up (${missing})`, tone: 'warn' };

/**
 * Optional rows are spread in from an empty or one-item array, so the last email failure and the
 * tool paths appear only when there is something to tell. Values that can be null get a text of
 * their own: a dash for the database size, 'unknown' for the disk, which then has no tone. The
 * relay counts as set up only with at least one server and a secret, so one server without a
 * secret still gives 'warn'.
 */
export function getHealthSections(health: AppHealth): readonly HealthSection[] {
  const { app, database, disk, email, push, calls, music, crashes, errors } = health;
  // The ending is cut because the text follows the start time as a duration: '3 days ago' becomes
  // '3 days'. Text without that ending stays as it is.
  const runningFor = formatRelative(app.startedAt).replace(/ ago$/, '');
  return [
    {
      title: 'App',
      rows: [
        { label: 'Version', value: `${app.version} (${app.environment})` },
        { label: 'Running since', value: `${formatDateTime(app.startedAt)} (${runningFor})` },
        { label: 'Memory', value: formatBytes(app.memoryBytes) },
        { label: 'Online now', value: `${app.onlineUsers} people, ${app.liveConnections} connections` },
        {
          label: 'Uploads waiting for a scan',
          value: String(app.uploadsWaitingForScan),
          tone: warnIf(app.uploadsWaitingForScan > MAX_WAITING_UPLOADS),
        },
      ],
    },
    {
      title: 'Database and disk',
      rows: [
        database.ok
          ? { label: 'Database', value: `OK, ${database.roundTripMs} ms`, tone: 'ok' }
          : { label: 'Database', value: `Unreachable (${database.error})`, tone: 'bad' },
        {
          label: 'Database size',
          value: database.sizeBytes === null ? '—' : formatBytes(database.sizeBytes),
        },
        {
          label: 'Pending migrations',
          value: String(database.pendingMigrations),
          tone: warnIf(database.pendingMigrations !== 0),
        },
        {
          label: 'Disk free',
          value: disk
            ? `${formatBytes(disk.freeBytes)} of ${formatBytes(disk.totalBytes)} (${disk.drive})`
            : 'unknown',
          tone: disk && disk.freeBytes < disk.totalBytes * MIN_FREE_SHARE ? 'bad' : undefined,
        },
      ],
    },
    {
      title: 'Email and push (since start)',
      rows: [
        getSendingRow('Email', email.configured, email, 'SMTP'),
        ...(email.lastFailureAt
          ? [
              {
                label: 'Last email failure',
                value: formatRelative(email.lastFailureAt),
                tone: 'warn',
              } as const,
            ]
          : []),
        getSendingRow('Phone push', push.enabled, push, 'Firebase'),
      ],
    },
    {
      title: 'Calls and music',
      rows: [
        calls.turnServers > 0 && calls.turnSecretSet
          ? { label: 'Voice relay (TURN)', value: `${calls.turnServers} server(s)`, tone: 'ok' }
          : {
              label: 'Voice relay (TURN)',
              value: 'Not set up: calls can fail behind strict networks',
              tone: 'warn',
            },
        { label: 'yt-dlp', value: music.ytDlp },
        { label: 'ffmpeg', value: music.ffmpeg },
        ...(music.pinned
          ? []
          : [
              {
                label: 'Tool paths',
                value: 'Not pinned: set Music:YtDlpPath and FfmpegPath in production',
                tone: 'warn',
              } as const,
            ]),
      ],
    },
    {
      title: 'Crashes and errors',
      recent: errors.recent,
      rows: [
        {
          label: 'Crashes recorded',
          value:
            crashes.total > 0 ? `${crashes.total}, last ${formatRelativeInside(crashes.lastAt)}` : 'None',
          tone: crashes.total > 0 ? 'warn' : 'ok',
        },
        { label: 'Errors today', value: String(errors.today), tone: errors.today > 0 ? 'warn' : 'ok' },
      ],
    },
  ];
}
