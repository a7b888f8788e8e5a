import type { Announcement } from '#contract/installation/announcement.ts';
import type { PushPlatform } from '#contract/people/account.ts';
import type { ActivitySharing, PlayedGame, WatchActivity } from '#contract/people/activity.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { OwnProfileExtras, StickyNote } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import type { ModerationEntry, ServerRole } from '#contract/places/roles.ts';
import type { Channel, ChannelCategory, Server } from '#contract/places/servers.ts';
import type { LinkPreview, SoundboardSound, Sticker } from '#contract/talk/media.ts';
import { Hub } from './hub/connections.ts';
import type { StoredReport } from './installation/reports.ts';
import type { StoredSuggestion } from './installation/suggestions.ts';
import { Outbox } from './outbox.ts';
import type { SecondFactor } from './people/mfa.ts';
import { newSignInState } from './people/tokens.ts';
import type { StoredEvent } from './places/events.ts';
import type { StoredCall } from './talk/calls.ts';
import type { StoredMusic } from './talk/music.ts';
import type { StoredReminder } from './talk/savedMessages.ts';
import type { StoredSchedule } from './talk/scheduled.ts';
import type { StoredMessage } from './talk/store.ts';
import type { StoredFile } from './web/uploads.ts';

export type Account = {
  readonly id: string;
  profile: User;
  passwordHash: string;
  secondFactor: SecondFactor | null;
  /** False while a request for access waits for the owner of the installation or for an invite. */
  admitted: boolean;
  /** Channel or conversation id → the newest message that the person has read there. */
  readonly readUpTo: Map<string, number>;
  /** Ids of muted channels and conversations. */
  muted: ReadonlySet<string>;
  readonly friends: Set<string>;
  /** Who asked this person to be friends and was not answered yet. */
  readonly requestedBy: Set<string>;
  readonly blocked: Set<string>;
  /** Who sees what this person plays and hears. */
  sharing: ActivitySharing;
  /** Game → how long and when it was played. */
  readonly played: Map<string, Omit<PlayedGame, 'game'>>;
  /** When this person last changed their den. */
  redecoratedAt?: string;
  character: CharacterAppearance | null;
  extras: OwnProfileExtras;
  /** What friends left on the profile. */
  readonly notes: StickyNote[];
  /** Ids of saved messages, the newest last. */
  readonly saved: Set<number>;
  readonly pushTokens: Map<string, PushPlatform>;
  /** `<server id>:<store>` for each kind of free game that this person wants to hear of. */
  readonly storeAlerts: Set<string>;
};

export type StoredRole = Omit<ServerRole, 'memberCount'>;

export type StoredServer = {
  info: Omit<Server, 'role'>;
  readonly roles: Map<string, StoredRole>;
  readonly members: Map<string, Member>;
  readonly channels: Map<string, Channel>;
  readonly categories: Map<string, ChannelCategory>;
  readonly inviteCodes: Set<string>;
  /** User id → the reason that was given. */
  readonly bans: Map<string, string | null>;
  /** Newest first. */
  readonly auditLog: ModerationEntry[];
  readonly stickers: Map<string, Sticker>;
  readonly sounds: Map<string, SoundboardSound>;
};

export type Member = {
  readonly roleIds: Set<string>;
  /** Until then the member may read but not speak. */
  timeoutUntil?: number;
};

export type StoredConversation = {
  readonly id: string;
  /** The ids of both. */
  readonly people: readonly [string, string];
  readonly openedAt: string;
  backgroundUrl: string | null;
};

/** Everything that one running server knows. It is gone when the process ends. */
export class House {
  readonly accounts = new Map<string, Account>();
  readonly signIn = newSignInState();
  readonly servers = new Map<string, StoredServer>();
  readonly conversations = new Map<string, StoredConversation>();
  /** Channel or conversation id → its messages, oldest first. */
  readonly messages = new Map<string, StoredMessage[]>();
  /** By the path they are served under. */
  readonly files = new Map<string, StoredFile>();
  readonly hub = new Hub();
  readonly outbox = new Outbox();
  readonly messageById = new Map<number, StoredMessage>();
  readonly scheduled = new Map<string, StoredSchedule>();
  readonly reminders = new Map<string, StoredReminder>();
  readonly events = new Map<string, StoredEvent>();
  /** By conversation. */
  readonly calls = new Map<string, StoredCall>();
  /** By voice channel. */
  readonly music = new Map<string, StoredMusic>();
  readonly watched: WatchActivity[] = [];
  readonly suggestions = new Map<string, StoredSuggestion>();
  readonly reports: StoredReport[] = [];
  announcement: Announcement | null = null;
  /** By link. */
  readonly linkPreviews = new Map<string, LinkPreview>();
  newestMessageId = 0;
}
