/*
 * Describes the shape of the admin console's responses as plain data. Each field is paired with a
 * word such as 'number or 0', which names the kind of value and what may stand in for it. The
 * unexported pieces are spread or nested into the exported models, so changing one changes each
 * model that contains it. They must stay above their users, because a const can't be read before
 * its line has run. The ModelOf annotation ties each exported model to its record type, and some
 * record fields, such as `more` in AuditPage, aren't described.
 */
import { type ModelOf, optional } from '../model.ts';
import { PERSON } from '../people/session.ts';
import type {
  AdminActivityReport,
  AdminAnnouncement,
  AdminFileList,
  AdminInvitesPage,
  AdminLiveSnapshot,
  AdminOverview,
  AdminReportList,
  AdminServerDetail,
  AdminServerList,
  AdminStorage,
  AdminUserDetail,
  AdminUserList,
  AppHealth,
  AuditPage,
  BlockedAddress,
} from './adminRecords.ts';

/**
 * The parts of the responses that the console relies on. An older server may not send all of them. Missing ones
 * count as empty, 0 or never.
 */

const AT = optional('time');

/**
 * Leaves out `id`, `detail` and `ip` of AuditEvent. `as const` keeps each string as a literal
 * type; without it they would widen to `string`, and the exact words would be lost to type
 * checking.
 */
const EVENT = {
  type: 'text or empty',
  severity: 'number or 0',
  actorName: 'name or null',
  targetName: 'name or null',
  userAgent: 'text or null',
  at: AT,
} as const;
/**
 * One object shared by the audit log, both event lists of the overview and the user detail, so it
 * must not be modified in place.
 */
const EVENTS = optional([EVENT]);
export const AUDIT: ModelOf<AuditPage> = { events: EVENTS };

export const OVERVIEW: ModelOf<AdminOverview> = {
  breach: optional([{ type: 'text', count: 'number or 0', last: AT }]),
  users: {
    all: 'number or 0',
    newThisWeek: 'number or 0',
    online: 'number or 0',
    disabled: 'number or 0',
    noMfa: 'number or 0',
  },
  lastDay: {
    signIns: 'number or 0',
    failedSignIns: 'number or 0',
    alerts: 'number or 0',
    uploadProblems: 'number or 0',
  },
  openReports: 'number or 0',
  attention: {
    flaggedFiles: 'number or 0',
    accessRequests: 'number or 0',
    pendingSignups: 'number or 0',
    signupsPaused: 'flag',
    servers: 'number or 0',
    activeInvites: 'number or 0',
    blockedAddresses: 'number or 0',
  },
  days: optional([{ date: 'time', signIns: 'number or 0', failed: 'number or 0', joined: 'number or 0' }]),
  alerts: EVENTS,
  recentActions: EVENTS,
};

/**
 * `percent` is a field of its own and isn't calculated here from the two sizes. If an older server
 * sends `usedBytes` 500 but no `percent`, the result is 500 bytes used at 0 per cent.
 */
export const STORAGE: ModelOf<AdminStorage> = {
  usedBytes: 'number or 0',
  maxBytes: 'number or 0',
  fileCount: 'number or 0',
  percent: 'number or 0',
};

const LIVE_CHANNEL = { channelId: 'text', channel: 'name', people: optional([PERSON]) } as const;
/**
 * The position in `minutes` carries the meaning, but the model sets no length. The list can be
 * empty, so readers can't count on 60 entries.
 */
export const LIVE: ModelOf<AdminLiveSnapshot> = {
  at: AT,
  online: { count: 'number or 0', people: optional([PERSON]) },
  voice: optional([{ ...LIVE_CHANNEL, sharing: 'number or 0' }]),
  privateVoice: { rooms: 'number or 0', people: 'number or 0' },
  calls: { active: 'number or 0', video: 'number or 0', ringing: 'number or 0' },
  rooms: optional([LIVE_CHANNEL]),
  inMyRooms: 'number or 0',
  messagesLastHour: 'number or 0',
  directMessagesLastHour: 'number or 0',
  minutes: optional(['number']),
};

const SENT = { messages: 'number or 0', directMessages: 'number or 0' } as const;
/**
 * Fits both the totals and a single day. `uploadBytes` is added only to the totals, because the
 * records have no such number per day.
 */
const HAPPENED = {
  ...SENT,
  activeUsers: 'number or 0',
  uploads: 'number or 0',
  joined: 'number or 0',
  newServers: 'number or 0',
} as const;
export const ACTIVITY: ModelOf<AdminActivityReport> = {
  totals: { ...HAPPENED, uploadBytes: 'number or 0' },
  days: optional([{ ...HAPPENED, date: 'time' }]),
  hours: optional(['number']),
  topServers: optional([{ id: 'text', name: 'name', members: 'number or 0', messages: 'number or 0' }]),
  topChannels: optional([{ id: 'text', name: 'name', server: 'name', messages: 'number or 0' }]),
  burstPerMinute: 'number or 0',
  bursts: optional([{ user: PERSON, minutes: 'number or 0', last: AT, peak: 'number or 0' }]),
  topSenders: optional([{ ...SENT, user: PERSON }]),
};

/**
 * PERSON is spread here because a user row has the person's fields at its top level. Bursts and
 * top senders nest it under `user` instead.
 */
const USER = {
  ...PERSON,
  role: 'text or empty',
  sessions: 'number or 0',
  lastSignInAt: AT,
  createdAt: AT,
} as const;
export const USERS: ModelOf<AdminUserList> = {
  users: optional([USER]),
  totals: { all: 'number or 0', online: 'number or 0', noMfa: 'number or 0', disabled: 'number or 0' },
};
/**
 * `activity.days` lists only messages per day, so it can't reuse HAPPENED.
 */
export const USER_DETAIL: ModelOf<AdminUserDetail> = {
  ...USER,
  lastActiveAt: AT,
  trustedDevices: 'number or 0',
  recoveryCodesLeft: 'number or 0',
  mfaLockedUntil: AT,
  invited: 'number or 0',
  reportsAgainst: 'number or 0',
  uploads: { files: 'number or 0', bytes: 'number or 0', flagged: 'number or 0' },
  servers: optional([{ name: 'name' }]),
  activity: {
    ...SENT,
    days: optional([{ date: 'time', messages: 'number or 0' }]),
    conversations: 'number or 0',
    lastMessageAt: AT,
    peakPerMinute: 'number or 0',
    addresses: optional([{ ip: 'text', count: 'number or 0', last: AT }]),
    devices: optional([{ userAgent: 'text or empty', count: 'number or 0', last: AT }]),
  },
  events: EVENTS,
};

/**
 * `status` is described as text, not as one of the three known values, so code that branches on it
 * must also cope with an empty one. `open` counts all open reports and can differ from the length
 * of `reports`.
 */
export const REPORTS: ModelOf<AdminReportList> = {
  reports: optional([
    {
      status: 'text or empty',
      reason: 'text or empty',
      kind: 'text or empty',
      targetUserId: 'text or empty',
      targetName: 'name',
      reporterName: 'name or null',
      attachmentName: 'name or null',
      reportsAgainst: 'number or 0',
      where: 'text or empty',
      createdAt: AT,
      closedAt: AT,
    },
  ]),
  open: 'number or 0',
};

export const SERVERS: ModelOf<AdminServerList> = {
  servers: optional([
    {
      id: 'text',
      name: 'name',
      owner: 'name or null',
      members: 'number or 0',
      channels: 'number or 0',
      messagesThisWeek: 'number or 0',
      lastMessageAt: AT,
      createdAt: AT,
    },
  ]),
};
/**
 * `members` is a list of people here, but a plain number in SERVERS.
 */
export const SERVER_DETAIL: ModelOf<AdminServerDetail> = {
  id: 'text',
  name: 'name',
  createdAt: AT,
  channels: 'number or 0',
  activeInvites: 'number or 0',
  bans: 'number or 0',
  members: optional([PERSON]),
};

export const FILES: ModelOf<AdminFileList> = {
  files: optional([
    {
      originalName: 'name',
      userName: 'name or null',
      size: 'number or 0',
      createdAt: AT,
      deletedAt: AT,
      sha256: 'text or empty',
      sameHash: 'number or 0',
    },
  ]),
  totals: { files: 'number or 0', bytes: 'number or 0', flagged: 'number or 0', quarantined: 'number or 0' },
  topUsers: optional([{ userId: 'text', files: 'number or 0', bytes: 'number or 0' }]),
};

const WAITING = { id: 'id', userName: 'name', email: 'text or empty', createdAt: AT } as const;
/**
 * Each list is optional by itself. A server that sends only `invites` yields empty `requests` and
 * `pending`.
 */
export const INVITES: ModelOf<AdminInvitesPage> = {
  requests: optional([
    {
      ...WAITING,
      displayName: 'name',
      sameAddress: 'number or 0',
      ipAddress: 'text or empty',
      note: 'text or empty',
    },
  ]),
  pending: optional([{ ...WAITING, invite: 'text or empty' }]),
  invites: optional([
    { id: 'id', code: 'text or empty', createdAt: AT, expiresAt: AT, status: 'text or empty' },
  ]),
};

/**
 * Describes a single block, not a list. A missing `expiresAt` reads the same as null, which means
 * that the block doesn't expire.
 */
export const BLOCKED: ModelOf<BlockedAddress> = { range: 'text', createdAt: AT, expiresAt: AT };

export const HEALTH: ModelOf<AppHealth> = {
  app: {
    version: 'text or empty',
    environment: 'text or empty',
    startedAt: AT,
    memoryBytes: 'number or 0',
    onlineUsers: 'number or 0',
    liveConnections: 'number or 0',
    uploadsWaitingForScan: 'number or 0',
  },
  database: { roundTripMs: 'number or 0', sizeBytes: optional('number'), pendingMigrations: 'number or 0' },
  disk: optional({ freeBytes: 'number', totalBytes: 'number', drive: 'text or empty' }),
  email: { sent: 'number or 0', failed: 'number or 0', lastFailureAt: AT },
  push: { sent: 'number or 0', failed: 'number or 0' },
  calls: { turnServers: 'number or 0' },
  music: { ytDlp: 'text or empty', ffmpeg: 'text or empty' },
  crashes: { total: 'number or 0', lastAt: AT },
  errors: { today: 'number or 0', recent: optional([{ at: AT, text: 'text or empty' }]) },
};

/**
 * `current` is null when there is no announcement. Within one, a null `until` means that it stays
 * until it is cleared.
 */
export const ANNOUNCEMENT: ModelOf<AdminAnnouncement> = {
  current: optional({ text: 'text', level: 'text or empty', until: AT }),
};
