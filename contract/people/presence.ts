import type { ChosenStatus } from './session.ts';

export type PresenceStatus = 'online' | 'idle' | 'dnd' | 'offline';

/** User id → the game or app that the user shares. */
export type ActivityMap = Readonly<Record<string, string>>;

export type SpotifyActivity = {
  readonly title: string;
  readonly artist?: string | null;
  readonly album?: string | null;
  /** An image URL. */
  readonly artwork?: string | null;
};

/** User id → the track that the user shares. */
export type SpotifyActivityMap = Readonly<Record<string, SpotifyActivity>>;

/** The users in one voice channel, in its 3D room, or sharing a screen there. */
export type ChannelUsers = { readonly channelId: string; readonly userIds: readonly string[] };

export type PresenceHubMethods = {
  /** Requests the presence lists and activities again. */
  RequestPresence(): void;
  RequestDenPresence(): void;
  SetStatus(status: ChosenStatus): void;
  SetAway(away: boolean): void;
  SetActivity(game: string | null): void;
  SetSpotifyActivity(track: SpotifyActivity | null): void;
};

export type PresenceHubEvents = {
  /** Everyone who is connected. The next three lists contain some of these people. */
  PresenceChanged: [userIds: readonly string[]];
  AwayChanged: [userIds: readonly string[]];
  DndChanged: [userIds: readonly string[]];
  PhoneChanged: [userIds: readonly string[]];
  /** Users who are in their own den. */
  DenPresenceState: [userIds: readonly string[]];
  DenPresenceChanged: [change: { readonly userId: string; readonly inMyRoom: boolean }];
  ActivityChanged: [activities: ActivityMap | null];
  SpotifyActivityChanged: [tracks: SpotifyActivityMap | null];
  /** Users who are in the 3D rooms of voice channels. Empty rooms are missing. */
  LoungePresenceState: [rooms: readonly ChannelUsers[]];
  LoungePresenceChanged: [room: ChannelUsers];
};
