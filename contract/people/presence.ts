import type { ChosenStatus } from './session.ts';

/** Who is here, and what they are doing: the lists and maps the chat hub sends whole on every new connection. */

export type PresenceStatus = 'online' | 'idle' | 'dnd' | 'offline';

/** User id → the game or app that user shares. */
export type ActivityMap = Readonly<Record<string, string>>;

/** The track that plays. */
export type SpotifyActivity = {
  readonly title: string;
  readonly artist?: string | null;
  readonly album?: string | null;
  /** An image address. */
  readonly artwork?: string | null;
};

/** User id → the track that user shares. */
export type SpotifyActivityMap = Readonly<Record<string, SpotifyActivity>>;

/** The users in one voice channel, in its 3D room, or sharing a screen there. */
export type ChannelUsers = { readonly channelId: string; readonly userIds: readonly string[] };

export type PresenceHubMethods = {
  /** Asks for the presence lists and activities once more. */
  RequestPresence(): void;
  RequestDenPresence(): void;
  SetStatus(status: ChosenStatus): void;
  SetAway(away: boolean): void;
  SetActivity(game: string | null): void;
  SetSpotifyActivity(track: SpotifyActivity | null): void;
};

export type PresenceHubEvents = {
  /** Everyone connected. The next three lists are parts of it. */
  PresenceChanged: [userIds: readonly string[]];
  AwayChanged: [userIds: readonly string[]];
  DndChanged: [userIds: readonly string[]];
  PhoneChanged: [userIds: readonly string[]];
  /** The users inside their own den. */
  DenPresenceState: [userIds: readonly string[]];
  DenPresenceChanged: [change: { readonly userId: string; readonly inMyRoom: boolean }];
  ActivityChanged: [activities: ActivityMap | null];
  SpotifyActivityChanged: [tracks: SpotifyActivityMap | null];
  /** The users inside the 3D rooms of voice channels; channels without any are missing. */
  LoungePresenceState: [rooms: readonly ChannelUsers[]];
  LoungePresenceChanged: [room: ChannelUsers];
};
