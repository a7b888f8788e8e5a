import type { Channel, RoomTheme } from '#contract/places/servers.ts';
import type { TalkActions, TalkState } from '../talk/talkState.ts';
import type { Notice } from './shortNotice.ts';

/** What the user joins. A den's id is its owner's, and it has no server. */
type VoicePlace = {
  readonly channelId: string;
  readonly channelName?: string | null;
  readonly serverId?: string | null;
  readonly roomTheme?: RoomTheme;
  /** Somebody has let the user in, at a moment of their own: a call under way is not heard there. */
  readonly isLetIn?: boolean;
};

/** Who is in which voice channel, and who shares a screen there, `useVoicePresence` of the core tells. */
export type VoiceState = TalkState & {
  /** Set as soon as joining begins. */
  readonly channelId: string | null;
  readonly channelName: string | null;
  readonly serverId: string | null;
  readonly roomTheme: RoomTheme;
  /** The channels that the user has left here, for as long as the server may still list them there. */
  readonly leaving: readonly string[];
  /** Cleared after a while. */
  readonly notice: Notice | null;
  /** The users whose soundboard sound has just started. */
  readonly soundUsers: Readonly<Record<string, true>>;
  /** In the joined channel: who shares a screen → who watches it, by user id. */
  readonly watchers: Readonly<Record<string, readonly string[]>>;
  /** The voice screen is asked to open the screen that this user shares. */
  readonly watchRequest: { readonly channelId: string; readonly userId: string } | null;
};

export type VoiceActions = TalkActions & {
  /** Hears the hub. The workspace calls it once. */
  start(): () => void;
  /**
   * Rejects with an error whose message is for the user. `until` ends the stay that this begins, and no other, also while
   * it is still on its way.
   */
  join(place: VoicePlace, until?: AbortSignal): Promise<void>;
  leave(): Promise<void>;
  /** Leaves because nobody can stay there, and says why. */
  putOut(reason: string): Promise<void>;
  /** Tells the user a few words for a while, wherever they are. */
  showNotice(text: string): void;
  /** What the joined channel is called now, and how its 3D room looks. */
  describeChannel(channel: Pick<Channel, 'name' | 'roomTheme'>): void;
  playSound(soundId: string): void;
  requestWatch(channelId: string, userId: string): void;
  clearWatchRequest(): void;
  /** Tells the server, and so the sharer, whether the user looks at that screen. */
  watchScreen(sharerUserId: string, watching: boolean): void;
  screenStreamForUser(userId: string): MediaStream | null;
};
