import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import { isLinked, type LinkState } from '../linkStates.ts';
import type { LinkStats } from '../mesh/linkStats.ts';

/** Another connection in the talk. */
export type TalkPeer = {
  readonly userId: string;
  readonly speaking: boolean;
  readonly muted: boolean;
  readonly deafened: boolean;
  /** Absent until the link first reports. */
  readonly link?: LinkState;
  /** 0 to 4. */
  readonly bars?: number;
  /** The server has lost them. They may come back, and may be heard all the while. */
  readonly isLost?: boolean;
};

/** Somebody lights up only while the user can hear them, whatever the server says of their microphone. */
export const isHeardSpeaking = ({ speaking, link }: TalkPeer): boolean => speaking && isLinked(link);

/** By the peer's connection id. */
export type ByPeer<Value> = Readonly<Record<string, Value>>;

/** Whether the user says nothing, and whether they hear nothing. */
export type OwnSound = { readonly muted: boolean; readonly deafened: boolean };

/**
 * Names a shared screen. The sharer's browser chooses the stream's id, and could choose another person's: so the user's id
 * is part of the name.
 */
export const screenIdOf = (userId: string, streamId: string): string => `${userId} ${streamId}`;

/** Which person, or which picture of theirs, a tile on the screen of a talk shows. */
export type TileKey = {
  /** Unique in its talk. */
  readonly id: string;
  /** Null for the user's own. */
  readonly connectionId: string | null;
  readonly userId: string;
  /** Null without a picture. */
  readonly kind: 'camera' | 'screen' | null;
};

/** What a direct call and a stay in a voice channel have in common. Outside of one, its own sound means nothing. */
export type TalkState = OwnSound & {
  readonly connecting: boolean;
  readonly speaking: boolean;
  readonly cameraOn: boolean;
  /** It takes its time, and may be taken back meanwhile. */
  readonly cameraOpening: boolean;
  readonly cameraFacing: 'user' | 'environment';
  readonly screenOn: boolean;
  readonly peers: ByPeer<TalkPeer>;
  /** The cameras and the screens that arrive. */
  readonly videoStreams: ByPeer<MediaStream>;
  readonly screenStreams: ByPeer<MediaStream>;
  /** The screens whose sound the user hears, by `screenIdOf`. */
  readonly watchedScreenIds: readonly string[];
  /** What the user has made large, also while they are elsewhere. Null is their wish to see all; at first they have none. */
  readonly picked: TileKey | null | undefined;
  readonly selfVideo: MediaStream | null;
  readonly selfScreen: MediaStream | null;
};

export type TalkActions = {
  toggleMute(): void;
  toggleDeafen(): void;
  /** While the camera opens, its key takes that back. A button does not, since a double click is one press. */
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
  /** This user's figure has come nearer or gone further away. */
  refreshUserAudio(userId: string): void;
  /** After another microphone was chosen in the settings. */
  changeInputDevice(): void;
  /** Of the first link when no peer is given. */
  linkStats(connectionId?: string): LinkStats | null;
  diagnostics(): string;
};
