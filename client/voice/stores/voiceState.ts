import type { SoundboardSound } from '#contract/chat/media.ts';
import type { Channel, RoomTheme } from '#contract/places/servers.ts';
import type { TalkActions, TalkState } from '../talk/talkState.ts';

/** A voice channel or den to join. A den has its owner's id, and no server. */
export type ChannelToJoin = {
  readonly channelId: string;
  readonly channelName?: string | null;
  readonly serverId?: string | null;
  readonly roomTheme?: RoomTheme;
};

/** The user's own voice channel. `useVoicePresence` has the people in every channel, and who is sharing a screen. */
export type VoiceState = TalkState & {
  /** Set as soon as joining starts. */
  readonly channelId: string | null;
  readonly channelName: string | null;
  readonly serverId: string | null;
  readonly roomTheme: RoomTheme;
  /** A short text for the user. Cleared after a few seconds. */
  readonly notice: string | null;
  /** Users whose soundboard sound has just started. */
  readonly soundUsers: Readonly<Record<string, true>>;
  /** Viewers of each shared screen in the joined channel: the sharer's user id → the viewers' user ids. */
  readonly watchers: Readonly<Record<string, readonly string[]>>;
  /** Asks the voice screen to open the screen that this user is sharing. */
  readonly watchRequest: { readonly channelId: string; readonly userId: string } | null;
};

export type VoiceActions = TalkActions & {
  /** Subscribes to the hub. The workspace calls this once. */
  start(): () => void;
  /**
   * Rejects with an error message for the user. Aborting `until` leaves the channel, even while still joining.
   */
  join(channel: ChannelToJoin, until?: AbortSignal): Promise<void>;
  leave(): Promise<void>;
  /** Shows a short text for a while, wherever the user is in the app. */
  showNotice(text: string): void;
  /** Updates the joined channel's name and the theme of its 3D room. */
  updateChannel(channel: Pick<Channel, 'name' | 'roomTheme'>): void;
  playSound(soundId: SoundboardSound['id']): void;
  requestWatch(channelId: string, userId: string): void;
  clearWatchRequest(): void;
  /** Notifies the server, and through it the sharer, whether the user is watching that screen. */
  watchScreen(sharerUserId: string, watching: boolean): void;
  screenStreamForUser(userId: string): MediaStream | null;
};
