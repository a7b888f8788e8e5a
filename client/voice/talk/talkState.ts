import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import { isLinked, type LinkState } from '../linkStates.ts';
import type { LinkStats } from '../mesh/linkStats.ts';

/** The user can be in one talk of each kind: a direct call and a voice channel. */
export type TalkKind = 'direct' | 'voice';

/** Another person's connection in the talk. */
export type TalkPeer = {
  readonly userId: string;
  readonly speaking: boolean;
  readonly muted: boolean;
  readonly deafened: boolean;
  /** Missing until the link first reports. */
  readonly link?: LinkState;
  /** Number of signal bars, 0 to 4. */
  readonly bars?: number;
};

/** True if the person is speaking and the user can hear them, no matter what the server says about their microphone. */
export const isHeardSpeaking = ({ speaking, link }: TalkPeer): boolean => speaking && isLinked(link);

/** By the peer's connection id. */
export type ByPeer<Value> = Readonly<Record<string, Value>>;

/** `muted`: nobody hears the user. `deafened`: the user hears nobody. */
export type MuteState = { readonly muted: boolean; readonly deafened: boolean };

export const NOT_MUTED: MuteState = { muted: false, deafened: false };

/**
 * Returns the id of a shared screen. It includes the user's id, because the sharer's browser chooses the stream's id and
 * could use someone else's.
 */
export const getScreenId = (userId: string, streamId: string): string => `${userId} ${streamId}`;

/** The person or video that a tile in a talk shows. */
export type TileKey = {
  /** Unique within the talk. */
  readonly id: string;
  /** Null for the user's own tile. */
  readonly connectionId: string | null;
  readonly userId: string;
  /** Null if there is no video. */
  readonly kind: 'camera' | 'screen' | null;
};

/** State that direct calls and voice channels have in common. */
export type TalkState = MuteState & {
  readonly connecting: boolean;
  readonly speaking: boolean;
  readonly cameraOn: boolean;
  /** True while the camera is opening, which takes a moment and can be cancelled. */
  readonly cameraOpening: boolean;
  readonly cameraFacing: 'user' | 'environment';
  readonly screenOn: boolean;
  readonly peers: ByPeer<TalkPeer>;
  /** Cameras and screens received from others. */
  readonly videoStreams: ByPeer<MediaStream>;
  readonly screenStreams: ByPeer<MediaStream>;
  /** Screens whose sound the user hears, by `getScreenId`. */
  readonly watchedScreenIds: readonly string[];
  /**
   * The tile that the user has enlarged, kept while they are elsewhere. Null if they want to see everyone,
   * undefined until they have chosen.
   */
  readonly picked: TileKey | null | undefined;
  readonly selfVideo: MediaStream | null;
  readonly selfScreen: MediaStream | null;
};

export type TalkActions = {
  toggleMute(): void;
  toggleDeafen(): void;
  /**
   * Calling this again while the camera is opening cancels that. With 'button', it doesn't, so that a double
   * click counts as one press.
   */
  toggleCamera(by?: 'button'): Promise<void>;
  flipCamera(): Promise<void>;
  toggleScreen(): Promise<void>;
  setScreenQuality(
    resolution: SettingsRecord['screenResolution'],
    fps: SettingsRecord['screenFps'],
  ): Promise<void>;
  setCameraQuality(
    resolution: SettingsRecord['cameraResolution'],
    fps: SettingsRecord['cameraFps'],
  ): Promise<void>;
  watchScreenAudio(screenId: string): void;
  unwatchScreenAudio(screenId: string): void;
  pick(tile: TileKey | null): void;
  /** The key is a user id, or that user's `streamVolumeKey` for the shared screen. */
  setUserVolume(key: string, volume: number): void;
  /** Call this when this user's character has moved closer or further away. */
  refreshUserAudio(userId: string): void;
  /** Call this when another microphone was chosen in the settings. */
  changeInputDevice(): void;
  /** Uses the first link if no peer is given. */
  linkStats(connectionId?: string): LinkStats | null;
  diagnostics(): string;
};
