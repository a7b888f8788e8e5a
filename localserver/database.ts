import type { Announcement } from '#contract/installation/announcement.ts';
import type { Report } from '#contract/installation/reports.ts';
import type { Suggestion } from '#contract/installation/suggestions.ts';
import type { GameDetails, SteamRegion } from '#contract/library/games.ts';
import type {
  TvSeason,
  TvSeasonEpisodes,
  WatchBookmark,
  WatchCategory,
  WatchEntry,
  WatchTitle,
} from '#contract/library/watch.ts';

import type { PushPlatform, ScheduledMessage } from '#contract/people/account.ts';
import type { ActivitySharing, PlayedGame, WatchActivity } from '#contract/people/activity.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { OwnProfileExtras, StickyNote } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import type { ServerEvent, ServerEventInput } from '#contract/places/events.ts';
import type { ModerationEntry, ServerRole } from '#contract/places/roles.ts';
import type { Channel, ChannelCategory, Server } from '#contract/places/servers.ts';
import type { TableCells, TableColumn, TableRow } from '#contract/talk/channelTables.ts';
import type { LinkPreview, SoundboardSound, Sticker } from '#contract/talk/media.ts';
import type { MessageEmbed, OutgoingAttachment, Poll } from '#contract/talk/messages.ts';
import type { MusicTrack } from '#contract/talk/music.ts';
import type { StoredDen } from './dens/den.ts';
import type { StoredDenEntry } from './dens/entry.ts';
import { ChatHub } from './hub/connections.ts';
import { newInstallation } from './installation/installation.ts';
import { Outbox } from './outbox.ts';
import type { Tries } from './people/tries.ts';
import type { StoredMemory } from './rooms/memories.ts';
import { RoomHub } from './rooms/room.ts';

export type Account = {
  readonly id: string;
  profile: User;
  passwordHash: string;
  secondFactor: SecondFactor | null;
  createdAt: string;
  lastSignInAt: string | null;
  /** When the last client closed. */
  lastSeenAt: string | null;
  /** Nobody signs in with a disabled account. */
  isDisabled: boolean;
  invitedById: string | null;
  /** What came with a request for access. */
  request: { readonly note: string; readonly ip: string } | null;
  /** At the admin console. */
  readonly unlocks: Tries;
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
  createdAt: string;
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

export type SecondFactor = {
  readonly key: Uint8Array;
  /** False until a first code has shown that the person's app has the key. */
  isOn: boolean;
  /** Each works once. */
  recoveryCodes: Set<string>;
  /** The time step of the newest code that was used. */
  usedStep: number;
  readonly tries: Tries;
};

export type Session = {
  readonly userId: string;
  refreshToken: string;
  /** The refresh token before this one. */
  spentToken: string | null;
  /** Live connections, which end with the session. */
  readonly connections: Set<{ readonly ip: string; close(): void }>;
};

/** Every token and code that opens something. */
type SignInState = {
  /** By refresh token, the spent one included. */
  readonly sessions: Map<string, Session>;
  readonly accessTokens: Map<string, { readonly session: Session; readonly expiresAt: number }>;
  /** By what the e-mailed code proves, such as `register:<token>` or `reset:<user id>`. */
  readonly codes: Map<string, { readonly code: string; readonly expiresAt: number; readonly tries: Tries }>;
  /** Registrations whose e-mailed code was not entered yet, by pending token. */
  readonly registrations: Map<string, Registration>;
  /** By request token: the user id of a registered person who was not admitted yet. */
  readonly accessRequests: Map<string, string>;
  /** By challenge token: the user id of somebody whose password was right and whose second code is missing. */
  readonly challenges: Map<string, string>;
  readonly trustedDevices: Map<string, { readonly userId: string; readonly expiresAt: number }>;
  /** By user id: the address that counts once its code was entered. */
  readonly emailChanges: Map<string, string>;
};

type Registration = {
  readonly id: string;
  readonly createdAt: string;
  readonly note: string;
  readonly userName: string;
  readonly displayName: string;
  readonly email: string;
  readonly passwordHash: string;
  readonly inviteCode: string | null;
};

export type StoredEvent = ServerEventInput &
  Pick<ServerEvent, 'id' | 'serverId' | 'createdAt'> & {
    status: ServerEvent['status'];
    /** Of a repeated event: its other dates are counted from it. */
    readonly firstStart: string;
    readonly creatorId: string;
    readonly interested: Set<string>;
    /** Its members were told that it starts soon. */
    isAnnounced: boolean;
  };

/** A message of a channel or of a direct conversation. Both keep and change their messages the same way. */
export type StoredMessage = {
  readonly id: number;
  /** The channel or conversation it stands in. */
  readonly placeId: string;
  readonly authorId: string;
  readonly createdAt: string;
  readonly replyToId: number | null;
  readonly forwardedFromName: string | null;
  readonly attachment: OutgoingAttachment | null;
  readonly systemType: string | null;
  readonly callDurationSeconds: number | null;
  readonly embed: MessageEmbed | null;
  content: string;
  editedAt: string | null;
  poll: Poll | null;
  isPinned: boolean;
  replyCount: number;
  /** Emoji → who reacted with it, in order. */
  readonly reactions: Map<string, Set<string>>;
  /** Who had it on screen. */
  readonly seenBy: Set<string>;
};

export type StoredTableRow = Omit<TableRow, 'reactions' | 'revision' | 'cells'> & {
  revision: number;
  cells: TableCells;
  /** Emoji → who reacted with it, in order. */
  readonly reactions: Map<string, Set<string>>;
};

/** What a text channel shows in place of its messages while the table is enabled. */
export type StoredTable = {
  enabled: boolean;
  /** Of the columns; 0 while nobody has chosen any. */
  revision: number;
  maxRows: number;
  columns: readonly TableColumn[];
  /** The oldest first. */
  readonly rows: StoredTableRow[];
};

export type StoredSchedule = { readonly authorId: string; message: ScheduledMessage };

type StoredReminder = {
  readonly userId: string;
  readonly messageId: number;
  readonly remindAt: string;
};

/** A call of the two people of a conversation: it rings until it is answered, and lasts while one of them is there. */
export type StoredCall = {
  readonly conversation: StoredConversation;
  readonly callerId: string;
  /** Where the caller waits. */
  readonly callerConnectionId: string;
  readonly video: boolean;
  answeredAt: number | null;
  /** Who has been in it. */
  readonly joinedBy: Set<string>;
};

/** The music bot in one voice channel. It keeps time and makes no sound. */
export type StoredMusic = {
  current: MusicTrack | null;
  queue: readonly MusicTrack[];
  /** How much of the current track is left, counted from `countedAt`; paused tracks do not count down. */
  leftMs: number;
  countedAt: number;
  paused: boolean;
};

export type StoredFile = { readonly bytes: Uint8Array; readonly type: string };

export type StoredSuggestion = Omit<Suggestion, 'votes' | 'voted' | 'authorName'> & {
  readonly voters: Set<string>;
};

/** A title of the watch catalogue, with what it is found and sorted by. */
export type CatalogTitle = WatchTitle & {
  readonly category: WatchCategory;
  /** `YYYY-MM-DD`. */
  readonly released: string;
  readonly popularity: number;
  /** The seasons of a show, each with its episodes. */
  readonly parts: readonly (TvSeason & TvSeasonEpisodes)[];
};

/** Titles that somebody keeps together, the newest last. */
export type StoredWatchCollection = {
  readonly id: string;
  name: string;
  description: string;
  /** What opens it for everybody; null while nobody else may read it. */
  shareToken: string | null;
  readonly entries: WatchEntry[];
};

export type StoredWatchLibrary = {
  readonly collections: StoredWatchCollection[];
  /** What the person has seen. */
  readonly history: StoredWatchCollection;
  /** Collections of others by their token, each as it was when it was last read. */
  readonly bookmarks: Map<string, WatchBookmark>;
};

export type StoredReport = {
  readonly id: number;
  readonly report: Report;
  readonly reporterId: string;
  /** The person it is about. */
  readonly targetId: string;
  readonly createdAt: string;
  /** In words. */
  readonly where: string;
  /** What the message said when it was reported. */
  readonly copy: { readonly content: string; readonly attachment: OutgoingAttachment | null } | null;
  closed: {
    readonly outcome: 'resolved' | 'dismissed';
    readonly byId: string;
    readonly at: string;
    readonly note: string | null;
  } | null;
};

function newSignInState(): SignInState {
  return {
    sessions: new Map(),
    accessTokens: new Map(),
    codes: new Map(),
    registrations: new Map(),
    accessRequests: new Map(),
    challenges: new Map(),
    trustedDevices: new Map(),
    emailChanges: new Map(),
  };
}

/** A game of the store. */
export type StoredGame = Omit<GameDetails, 'headerImage' | 'price' | 'isFree' | 'comingSoon'> & {
  readonly appId: number;
  /** How the files of its pictures begin. */
  readonly slug: string;
  readonly image: string;
  /** The same without a title, where there is one. */
  readonly hero: string;
  /** Square, where there is one. */
  readonly icon: string;
  /** In cents; null for a free game. */
  readonly prices: Readonly<Record<SteamRegion, number>> | null;
  /** Days since it came out; negative for what is still to come. */
  readonly age: number;
};

/** Everything that one running server knows. It is gone when the process ends. */
export class Database {
  readonly accounts = new Map<string, Account>();
  readonly signIn = newSignInState();
  readonly servers = new Map<string, StoredServer>();
  readonly conversations = new Map<string, StoredConversation>();
  /** Channel or conversation id → its messages, oldest first. */
  readonly messages = new Map<string, StoredMessage[]>();
  /** By the path they are served under. */
  readonly files = new Map<string, StoredFile>();
  readonly hub = new ChatHub();
  readonly lounge = new RoomHub();
  /** By owner. */
  readonly dens = new Map<string, StoredDen>();
  /** By token. */
  readonly roomLinks = new Map<string, { readonly ownerId: string; readonly expiresAt: number }>();
  /** What people left in a 3D room, the newest first. */
  readonly memories = new Map<string, readonly StoredMemory[]>();
  readonly denEntries = new Map<string, StoredDenEntry>();
  readonly outbox = new Outbox();
  readonly messageById = new Map<number, StoredMessage>();
  /** By channel. */
  readonly tables = new Map<string, StoredTable>();
  readonly scheduled = new Map<string, StoredSchedule>();
  readonly reminders = new Map<string, StoredReminder>();
  readonly events = new Map<string, StoredEvent>();
  /** By conversation. */
  readonly calls = new Map<string, StoredCall>();
  /** By voice channel. */
  readonly music = new Map<string, StoredMusic>();
  readonly watched: WatchActivity[] = [];
  /** By kind and id, such as `tv:7`. Null: the server has no access to a catalogue. */
  watchCatalog: ReadonlyMap<string, CatalogTitle> | null = null;
  /** By user. */
  readonly watchLibraries = new Map<string, StoredWatchLibrary>();
  /** What the store sells, by name in lower case. The best sellers come first. */
  readonly games = new Map<string, StoredGame>();
  readonly suggestions = new Map<string, StoredSuggestion>();
  readonly reports: StoredReport[] = [];
  announcement: (Announcement & { readonly until: string | null }) | null = null;
  readonly installation = newInstallation();
  /** By link. */
  readonly linkPreviews = new Map<string, LinkPreview>();
  newestMessageId = 0;
  /** Where it is reached, for addresses that must be whole. */
  origin = '';
}
