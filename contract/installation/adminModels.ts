import type { Like } from '../like.ts';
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

/** What the console relies on. An older server may not know all of it: that is empty, 0 or never then. */

const AT = { '?': 'time' } as const;

const EVENT = {
  type: 'text',
  severity: 'number',
  actorName: '?name',
  targetName: '?name',
  userAgent: '?',
  at: AT,
} as const;
const EVENTS = { '?': [EVENT] } as const;
export const AUDIT: Like<AuditPage> = { events: EVENTS };

export const OVERVIEW: Like<AdminOverview> = {
  breach: { '?': [{ type: '', count: 'number', last: AT }] },
  users: { all: 'number', newThisWeek: 'number', online: 'number', disabled: 'number', noMfa: 'number' },
  lastDay: { signIns: 'number', failedSignIns: 'number', alerts: 'number', uploadProblems: 'number' },
  openReports: 'number',
  attention: {
    flaggedFiles: 'number',
    accessRequests: 'number',
    pendingSignups: 'number',
    signupsPaused: false,
    servers: 'number',
    activeInvites: 'number',
    blockedAddresses: 'number',
  },
  days: { '?': [{ date: 'time', signIns: 'number', failed: 'number', joined: 'number' }] },
  alerts: EVENTS,
  recentActions: EVENTS,
};

export const STORAGE: Like<AdminStorage> = {
  usedBytes: 'number',
  maxBytes: 'number',
  fileCount: 'number',
  percent: 'number',
};

const LIVE_CHANNEL = { channelId: '', channel: 'name', people: { '?': [PERSON] } } as const;
export const LIVE: Like<AdminLiveSnapshot> = {
  at: AT,
  online: { count: 'number', people: { '?': [PERSON] } },
  voice: { '?': [{ ...LIVE_CHANNEL, sharing: 'number' }] },
  privateVoice: { rooms: 'number', people: 'number' },
  calls: { active: 'number', video: 'number', ringing: 'number' },
  rooms: { '?': [LIVE_CHANNEL] },
  inMyRooms: 'number',
  messagesLastHour: 'number',
  directMessagesLastHour: 'number',
  minutes: { '?': [0] },
};

const SENT = { messages: 'number', directMessages: 'number' } as const;
const HAPPENED = {
  ...SENT,
  activeUsers: 'number',
  uploads: 'number',
  joined: 'number',
  newServers: 'number',
} as const;
export const ACTIVITY: Like<AdminActivityReport> = {
  totals: { ...HAPPENED, uploadBytes: 'number' },
  days: { '?': [{ ...HAPPENED, date: 'time' }] },
  hours: { '?': [0] },
  topServers: { '?': [{ id: '', name: 'name', members: 'number', messages: 'number' }] },
  topChannels: { '?': [{ id: '', name: 'name', server: 'name', messages: 'number' }] },
  burstPerMinute: 'number',
  bursts: { '?': [{ user: PERSON, minutes: 'number', last: AT, peak: 'number' }] },
  topSenders: { '?': [{ ...SENT, user: PERSON }] },
};

const USER = { ...PERSON, role: 'text', sessions: 'number', lastSignInAt: AT, createdAt: AT } as const;
export const USERS: Like<AdminUserList> = {
  users: { '?': [USER] },
  totals: { all: 'number', online: 'number', noMfa: 'number', disabled: 'number' },
};
export const USER_DETAIL: Like<AdminUserDetail> = {
  ...USER,
  lastActiveAt: AT,
  trustedDevices: 'number',
  recoveryCodesLeft: 'number',
  mfaLockedUntil: AT,
  invited: 'number',
  reportsAgainst: 'number',
  uploads: { files: 'number', bytes: 'number', flagged: 'number' },
  servers: { '?': [{ name: 'name' }] },
  activity: {
    ...SENT,
    days: { '?': [{ date: 'time', messages: 'number' }] },
    conversations: 'number',
    lastMessageAt: AT,
    peakPerMinute: 'number',
    addresses: { '?': [{ ip: '', count: 'number', last: AT }] },
    devices: { '?': [{ userAgent: 'text', count: 'number', last: AT }] },
  },
  events: EVENTS,
};

export const REPORTS: Like<AdminReportList> = {
  reports: {
    '?': [
      {
        status: 'text',
        reason: 'text',
        kind: 'text',
        targetUserId: 'text',
        targetName: 'name',
        reporterName: '?name',
        attachmentName: '?name',
        reportsAgainst: 'number',
        where: 'text',
        createdAt: AT,
        closedAt: AT,
      },
    ],
  },
  open: 'number',
};

export const SERVERS: Like<AdminServerList> = {
  servers: {
    '?': [
      {
        id: '',
        name: 'name',
        owner: '?name',
        members: 'number',
        channels: 'number',
        messagesThisWeek: 'number',
        lastMessageAt: AT,
        createdAt: AT,
      },
    ],
  },
};
export const SERVER_DETAIL: Like<AdminServerDetail> = {
  id: '',
  name: 'name',
  createdAt: AT,
  channels: 'number',
  activeInvites: 'number',
  bans: 'number',
  members: { '?': [PERSON] },
};

export const FILES: Like<AdminFileList> = {
  files: {
    '?': [
      {
        originalName: 'name',
        userName: '?name',
        size: 'number',
        createdAt: AT,
        deletedAt: AT,
        sha256: 'text',
        sameHash: 'number',
      },
    ],
  },
  totals: { files: 'number', bytes: 'number', flagged: 'number', quarantined: 'number' },
  topUsers: { '?': [{ userId: '', files: 'number', bytes: 'number' }] },
};

const WAITING = { id: '', userName: 'name', email: 'text', createdAt: AT } as const;
export const INVITES: Like<AdminInvitesPage> = {
  requests: {
    '?': [{ ...WAITING, displayName: 'name', sameAddress: 'number', ipAddress: 'text', note: 'text' }],
  },
  pending: { '?': [{ ...WAITING, invite: 'text' }] },
  invites: { '?': [{ id: '', code: 'text', createdAt: AT, expiresAt: AT, status: 'text' }] },
};

export const BLOCKED: Like<BlockedAddress> = { range: '', createdAt: AT, expiresAt: AT };

export const HEALTH: Like<AppHealth> = {
  app: {
    version: 'text',
    environment: 'text',
    startedAt: AT,
    memoryBytes: 'number',
    onlineUsers: 'number',
    liveConnections: 'number',
    uploadsWaitingForScan: 'number',
  },
  database: { roundTripMs: 'number', sizeBytes: { '?': 0 }, pendingMigrations: 'number' },
  disk: { '?': { freeBytes: 0, totalBytes: 0, drive: 'text' } },
  email: { sent: 'number', failed: 'number', lastFailureAt: AT },
  push: { sent: 'number', failed: 'number' },
  calls: { turnServers: 'number' },
  music: { ytDlp: 'text', ffmpeg: 'text' },
  crashes: { total: 'number', lastAt: AT },
  errors: { today: 'number', recent: { '?': [{ at: AT, text: 'text' }] } },
};

export const ANNOUNCEMENT: Like<AdminAnnouncement> = {
  current: { '?': { text: '', level: 'text', until: AT } },
};
