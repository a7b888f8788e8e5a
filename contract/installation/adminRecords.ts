/** Records of the admin console. Times are ISO texts, sizes are in bytes, and days are `YYYY-MM-DD` in UTC. */

import type { Opaque } from '../opaque.ts';

export type AdminStatus = {
  /** True if the owner uses an authenticator app. Without one, the console doesn't open. */
  readonly mfaEnabled: boolean;
  /** Set after too many failed attempts to unlock the console. */
  readonly lockedUntil: string | null;
};

export type AdminPerson = {
  readonly id: string;
  readonly userName: string;
  readonly displayName: string;
  readonly avatarUrl: string | null;
};

export type AuditFilter =
  'all' | 'breach' | 'alerts' | 'signins' | 'uploads' | 'reports' | 'unlock' | 'actions' | 'views' | 'denied';

/** Limits the log to one account, by its id, or to one address. */
export type AuditScope = { readonly user?: string; readonly ip?: string };

export type AuditEvent = {
  /** Also the cursor for loading older events. */
  readonly id: Opaque;
  readonly type: string;
  /** 0 neutral, 1 warning, 2 serious. */
  readonly severity: number;
  readonly actorName: string | null;
  readonly targetName: string | null;
  readonly detail: string | null;
  readonly ip: string | null;
  readonly userAgent: string | null;
  readonly at: string;
};

/** Newest first. */
export type AuditPage = { readonly events: readonly AuditEvent[]; readonly more: boolean };

/** Events of one type that may point to a break-in, from the last 7 days. */
export type BreachCount = { readonly type: string; readonly count: number; readonly last: string | null };

export type AdminOverview = {
  readonly breach: readonly BreachCount[];
  readonly users: {
    readonly all: number;
    readonly newThisWeek: number;
    readonly online: number;
    readonly disabled: number;
    readonly noMfa: number;
  };
  readonly lastDay: {
    readonly signIns: number;
    readonly failedSignIns: number;
    readonly alerts: number;
    readonly uploadProblems: number;
  };
  readonly openReports: number;
  readonly attention: {
    readonly flaggedFiles: number;
    readonly accessRequests: number;
    readonly pendingSignups: number;
    readonly signupsPaused: boolean;
    readonly servers: number;
    readonly activeInvites: number;
    readonly blockedAddresses: number;
  };
  /** True if the owner gets alerts by e-mail. */
  readonly alertEmail: boolean;
  /** The last 14 days, oldest first. */
  readonly days: readonly {
    readonly date: string;
    readonly signIns: number;
    readonly failed: number;
    readonly joined: number;
  }[];
  readonly alerts: readonly AuditEvent[];
  readonly recentActions: readonly AuditEvent[];
};

export type AdminStorage = {
  readonly usedBytes: number;
  readonly maxBytes: number;
  readonly fileCount: number;
  readonly level: 'ok' | 'warn' | 'critical';
  readonly percent: number;
};

export type StorageCleanup = { readonly deletedFiles: number; readonly freedBytes: number };

export type AdminLiveChannel = {
  readonly channelId: string;
  readonly channel: string;
  readonly server: string | null;
  readonly people: readonly AdminPerson[];
};

/** Current activity. Direct calls and dens are only counted, because who is in them is private. */
export type AdminLiveSnapshot = {
  readonly at: string;
  /** `people` can be shorter than `count`. */
  readonly online: { readonly count: number; readonly people: readonly AdminPerson[] };
  /** `sharing` is the number of shared screens. */
  readonly voice: readonly (AdminLiveChannel & { readonly sharing: number })[];
  readonly privateVoice: { readonly rooms: number; readonly people: number };
  readonly calls: { readonly active: number; readonly video: number; readonly ringing: number };
  readonly rooms: readonly AdminLiveChannel[];
  readonly inMyRooms: number;
  readonly messagesLastHour: number;
  readonly directMessagesLastHour: number;
  /** Messages in each of the last 60 minutes, oldest first. */
  readonly minutes: readonly number[];
};

export type AdminActivityReport = {
  readonly totals: {
    readonly messages: number;
    readonly directMessages: number;
    readonly activeUsers: number;
    readonly uploads: number;
    readonly uploadBytes: number;
    readonly joined: number;
    readonly newServers: number;
  };
  /** Oldest first. */
  readonly days: readonly {
    readonly date: string;
    readonly messages: number;
    readonly directMessages: number;
    readonly activeUsers: number;
    readonly uploads: number;
    readonly joined: number;
    readonly newServers: number;
  }[];
  /** Messages in each hour of the day, 0 to 23 UTC. */
  readonly hours: readonly number[];
  /** `topServers` and `topChannels` start with the busiest. */
  readonly topServers: readonly {
    readonly id: string;
    readonly name: string;
    readonly iconUrl: string | null;
    readonly members: number;
    readonly messages: number;
  }[];
  readonly topChannels: readonly {
    readonly id: string;
    readonly name: string;
    readonly server: string;
    readonly messages: number;
  }[];
  /** Number of messages in one minute that counts as a burst. */
  readonly burstPerMinute: number;
  /** People who sent bursts in the last 7 days. `minutes` is the number of minutes with a burst. */
  readonly bursts: readonly {
    readonly user: AdminPerson;
    readonly minutes: number;
    readonly last: string;
    readonly peak: number;
  }[];
  readonly topSenders: readonly {
    readonly user: AdminPerson;
    readonly bot: boolean;
    readonly messages: number;
    readonly directMessages: number;
  }[];
};

export type AdminUserFilter = 'all' | 'online' | 'no-mfa' | 'disabled' | 'staff';

export type AdminUserSummary = AdminPerson & {
  readonly role: string;
  readonly email: string | null;
  readonly emailVerified: boolean;
  readonly disabled: boolean;
  readonly online: boolean;
  readonly mfa: boolean;
  /** Number of devices that the person is signed in on. */
  readonly sessions: number;
  readonly lastSignInAt: string | null;
  readonly createdAt: string;
};

export type AdminUserList = {
  readonly users: readonly AdminUserSummary[];
  readonly totals: {
    readonly all: number;
    readonly online: number;
    readonly noMfa: number;
    readonly disabled: number;
  };
  /** True if the list is incomplete, because it only contains the newest 200 matches. */
  readonly truncated: boolean;
};

/** Activity of an account in the last 30 days. */
export type AdminAccountActivity = {
  /** Oldest first. */
  readonly days: readonly { readonly date: string; readonly messages: number }[];
  readonly messages: number;
  readonly directMessages: number;
  /** Number of conversations that the direct messages were sent in. */
  readonly conversations: number;
  readonly lastMessageAt: string | null;
  readonly peakPerMinute: number;
  readonly addresses: readonly { readonly ip: string; readonly count: number; readonly last: string }[];
  readonly devices: readonly { readonly userAgent: string; readonly count: number; readonly last: string }[];
};

export type AdminUserDetail = AdminUserSummary & {
  readonly isBot: boolean;
  readonly lastActiveAt: string | null;
  /** Number of devices that don't ask for an authenticator code. */
  readonly trustedDevices: number;
  readonly recoveryCodesLeft: number;
  readonly mfaLockedUntil: string | null;
  readonly invitedBy: string | null;
  /** Number of people that this account has invited. */
  readonly invited: number;
  readonly reportsAgainst: number;
  readonly uploads: { readonly files: number; readonly bytes: number; readonly flagged: number };
  readonly servers: readonly { readonly name: string; readonly owner: boolean }[];
  readonly activity: AdminAccountActivity;
  readonly events: readonly AuditEvent[];
};

export type AdminUserAction = 'sign-out' | 'reset-mfa' | 'enable' | 'disable';

export type AdminReportFilter = 'open' | 'closed' | 'all';

export type AdminReport = {
  /** Also the cursor for loading older reports. */
  readonly id: Opaque;
  readonly status: 'open' | 'resolved' | 'dismissed';
  readonly reason: string;
  /** `user` for a report about an account. All other values are about a message. */
  readonly kind: string;
  readonly targetUserId: string;
  readonly targetName: string;
  readonly targetDisabled: boolean;
  /** Total number of reports about the reported person. */
  readonly reportsAgainst: number;
  /** Location of the reported content, such as the name of the channel. The server writes this text. */
  readonly where: string;
  readonly reporterName: string | null;
  readonly createdAt: string;
  readonly note: string | null;
  /** Content of the message when it was reported. */
  readonly content: string | null;
  readonly hasAttachment: boolean;
  readonly attachmentName: string | null;
  readonly attachmentType: string | null;
  /** True if the message still exists. */
  readonly contentLive: boolean;
  readonly closedBy: string | null;
  readonly closedAt: string | null;
  readonly resolution: string | null;
};

/** Newest first. `open` is the number of all open reports. */
export type AdminReportList = {
  readonly reports: readonly AdminReport[];
  readonly open: number;
  readonly more: boolean;
};

export type AdminServerSummary = {
  readonly id: string;
  readonly name: string;
  readonly iconUrl: string | null;
  /** User name of the owner. */
  readonly owner: string | null;
  readonly ownerDisabled: boolean;
  readonly members: number;
  readonly channels: number;
  readonly messagesThisWeek: number;
  readonly lastMessageAt: string | null;
  readonly createdAt: string;
};

export type AdminServerList = { readonly servers: readonly AdminServerSummary[] };

export type AdminServerDetail = {
  readonly id: string;
  readonly name: string;
  readonly iconUrl: string | null;
  readonly createdAt: string;
  readonly channels: number;
  readonly activeInvites: number;
  readonly bans: number;
  readonly members: readonly (AdminPerson & { readonly owner: boolean; readonly disabled: boolean })[];
};

export type AdminFileFilter = 'flagged' | 'quarantined' | 'unscanned' | 'all' | 'deleted';
export type AdminFileAction = 'quarantine' | 'release' | 'delete' | 'rescan';
export type FileFlag = 'type_mismatch' | 'archive_executable' | 'malware';
export type ScanResult = 'clean' | 'threat' | 'unavailable' | 'error' | 'missing';

export type AdminFile = {
  /** Also the cursor for loading older files. */
  readonly id: Opaque;
  readonly originalName: string;
  readonly contentType: string | null;
  /** User name of the person who uploaded it. */
  readonly userName: string | null;
  readonly size: number;
  readonly createdAt: string;
  readonly onDisk: boolean;
  readonly deletedAt: string | null;
  /** True if downloads are blocked. */
  readonly quarantined: boolean;
  readonly flag: FileFlag | null;
  readonly flagDetail: string | null;
  /** Null if it hasn't been scanned yet. */
  readonly scanResult: ScanResult | null;
  readonly sha256: string;
  /** Number of other files with the same content. */
  readonly sameHash: number;
};

/** Newest first. */
export type AdminFileList = {
  readonly files: readonly AdminFile[];
  readonly totals: {
    readonly files: number;
    readonly bytes: number;
    readonly flagged: number;
    readonly quarantined: number;
  };
  readonly topUsers: readonly {
    readonly userId: string;
    readonly userName: string | null;
    readonly files: number;
    readonly bytes: number;
  }[];
  readonly more: boolean;
};

export type AdminInviteState = 'active' | 'used' | 'expired' | 'all';

/** A request for access from someone without an invite. */
type AccessRequest = {
  readonly id: string;
  readonly userName: string;
  readonly displayName: string;
  readonly email: string;
  readonly createdAt: string;
  /** Number of other requests from the same address. */
  readonly sameAddress: number;
  readonly ipAddress: string;
  readonly note: string;
};

/** A sign-up whose e-mailed code hasn't been entered yet. */
type PendingSignup = {
  readonly id: string;
  readonly userName: string;
  readonly email: string;
  readonly invite: string;
  readonly createdAt: string;
};

export type AdminInvite = {
  readonly id: string;
  /** The server decides how much of the code to show. The full code is only shown once, to the person who created it. */
  readonly code: string;
  /** Null for an invite to the installation itself. */
  readonly server: string | null;
  readonly createdBy: string | null;
  readonly createdAt: string;
  readonly expiresAt: string | null;
  /** Any value except `active` and `used` means expired or revoked. */
  readonly status: string;
  readonly usedBy: string | null;
};

export type AdminInvitesPage = {
  readonly signupsPaused: boolean;
  readonly requests: readonly AccessRequest[];
  readonly pending: readonly PendingSignup[];
  readonly invites: readonly AdminInvite[];
  /** True if the list is incomplete, because it only contains the newest 200 codes. */
  readonly truncated: boolean;
};

export type BlockedAddress = {
  readonly id: Opaque;
  /** An address or a CIDR range. */
  readonly range: string;
  readonly reason: string | null;
  readonly createdBy: string | null;
  readonly createdAt: string;
  /** Null if it doesn't expire. */
  readonly expiresAt: string | null;
  readonly active: boolean;
};

export type AdminAnnouncement = {
  readonly current: {
    readonly text: string;
    readonly level: 'info' | 'warning';
    /** Null if it stays until it is cleared. */
    readonly until: string | null;
  } | null;
};

export type AppHealth = {
  readonly app: {
    readonly version: string;
    readonly environment: string;
    readonly startedAt: string;
    readonly memoryBytes: number;
    readonly onlineUsers: number;
    readonly liveConnections: number;
    readonly uploadsWaitingForScan: number;
  };
  readonly database: {
    readonly ok: boolean;
    readonly roundTripMs: number;
    readonly error: string | null;
    readonly sizeBytes: number | null;
    readonly pendingMigrations: number;
  };
  readonly disk: {
    readonly freeBytes: number;
    readonly totalBytes: number;
    readonly drive: string;
  } | null;
  /** E-mails and push notifications are counted since the server started. */
  readonly email: {
    readonly configured: boolean;
    readonly sent: number;
    readonly failed: number;
    readonly lastFailureAt: string | null;
  };
  readonly push: { readonly enabled: boolean; readonly sent: number; readonly failed: number };
  readonly calls: { readonly turnServers: number; readonly turnSecretSet: boolean };
  /** Versions of the music bot's tools. `pinned` is true if their paths are configured. */
  readonly music: { readonly ytDlp: string; readonly ffmpeg: string; readonly pinned: boolean };
  readonly crashes: { readonly total: number; readonly lastAt: string | null };
  readonly errors: {
    readonly today: number;
    readonly recent: readonly { readonly at: string; readonly text: string }[];
  };
};
