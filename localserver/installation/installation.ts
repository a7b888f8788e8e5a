import type { FileFlag } from '#contract/installation/adminRecords.ts';
import type { AuditType } from './record/auditTypes.ts';
import type { Range } from './record/range.ts';

/** Everything that the installation's owner can monitor. */
type Installation = {
  readonly startedAt: string;
  /** Oldest first. */
  readonly auditLog: StoredAuditEvent[];
  newestEventId: number;
  /** By the path they are served under, oldest first. */
  readonly uploads: Map<string, StoredUpload>;
  /** By code, oldest first. */
  readonly invites: Map<string, StoredInvite>;
  signupsPaused: boolean;
  readonly blocks: Map<string, StoredBlock>;
  /** Unlocked admin consoles, by token. */
  readonly consoles: Map<string, OpenConsole>;
  /** Unexpected errors in the server, newest first. */
  readonly faults: { readonly at: string; readonly text: string }[];
  /** User id → number of messages in the minute that began at `start`. */
  readonly minutes: Map<string, { readonly start: number; count: number }>;
};

export type StoredAuditEvent = {
  readonly id: number;
  readonly type: AuditType;
  readonly at: string;
  readonly actorId: string | null;
  readonly targetId: string | null;
  readonly detail: string | null;
  readonly ip: string | null;
  readonly userAgent: string | null;
};

export type StoredUpload = {
  readonly id: number;
  readonly path: string;
  readonly name: string;
  readonly type: string;
  readonly userId: string;
  readonly size: number;
  readonly createdAt: string;
  readonly sha256: string;
  readonly flag: FileFlag | null;
  readonly flagDetail: string | null;
  isQuarantined: boolean;
  deletedAt: string | null;
};

/** An invite code, which works once. */
export type StoredInvite = {
  readonly id: string;
  /** Null for an invite to the installation itself. */
  readonly serverId: string | null;
  readonly createdById: string;
  readonly createdAt: string;
  readonly expiresAt: string | null;
  usedById: string | null;
  isRevoked: boolean;
};

export type StoredBlock = {
  readonly id: string;
  readonly range: Range;
  readonly reason: string | null;
  readonly createdById: string;
  readonly createdAt: string;
  readonly expiresAt: string | null;
  /** When a request that this block refused was last logged. */
  loggedAt: number;
};

type OpenConsole = { readonly userId: string; readonly unlockedAt: number; lastUsed: number };

export const createInstallation = (): Installation => ({
  startedAt: new Date().toISOString(),
  auditLog: [],
  newestEventId: 0,
  uploads: new Map(),
  invites: new Map(),
  signupsPaused: false,
  blocks: new Map(),
  consoles: new Map(),
  faults: [],
  minutes: new Map(),
});
