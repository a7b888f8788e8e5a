import type { SoundboardSound, Sticker } from '#contract/chat/media.ts';
import type { ServerEvent, ServerEventInput } from '#contract/places/events.ts';
import type { ModerationEntry, ServerRole } from '#contract/places/roles.ts';
import type { Channel, ChannelCategory, Server } from '#contract/places/servers.ts';

export type StoredRole = Omit<ServerRole, 'memberCount'>;

export type StoredServer = {
  info: Omit<Server, 'role'>;
  readonly roles: Map<string, StoredRole>;
  readonly members: Map<string, Member>;
  readonly channels: Map<string, Channel>;
  readonly categories: Map<string, ChannelCategory>;
  createdAt: string;
  /** User id → the reason for the ban. */
  readonly bans: Map<string, string | null>;
  /** Newest first. */
  readonly auditLog: ModerationEntry[];
  readonly stickers: Map<string, Sticker>;
  readonly sounds: Map<string, SoundboardSound>;
};

export type Member = {
  readonly roleIds: Set<string>;
  /** Until this time, the member can read but not post or speak. */
  timeoutUntil?: number;
};

export type StoredEvent = ServerEventInput &
  Pick<ServerEvent, 'id' | 'serverId' | 'createdAt'> & {
    status: ServerEvent['status'];
    /** The first date of a repeated event. All others are calculated from it. */
    readonly firstStart: string;
    readonly creatorId: string;
    readonly interested: Set<string>;
    /** True once the members were notified that the event starts soon. */
    isAnnounced: boolean;
  };
