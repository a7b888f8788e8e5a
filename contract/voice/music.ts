export type MusicTrack = {
  readonly title: string;
  readonly webpageUrl: string;
  readonly requestedBy: string;
  readonly requestedByName: string;
  /** 0 or missing if unknown. */
  readonly durationSeconds?: number;
  readonly thumbnailUrl?: string | null;
};

/** State of the bot in one voice channel. Each update replaces the whole record. */
export type MusicState = {
  readonly channelId: string;
  /** True if the bot is in the channel. */
  readonly active: boolean;
  readonly current: MusicTrack | null;
  readonly queue: readonly MusicTrack[];
  readonly paused: boolean;
  readonly botUserId?: string;
};

export type MusicAction = 'pause' | 'resume' | 'skip' | 'stop' | 'leave';

export type MusicHubMethods = {
  MusicControl(channelId: string, action: MusicAction): void;
  /** Requests the channel's state again. */
  RequestMusicState(channelId: string): void;
};

export type MusicHubEvents = {
  MusicStateChanged: [state: MusicState];
  MusicError: [error: { readonly channelId: string; readonly message: string }];
};
