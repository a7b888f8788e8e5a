import type { PublicUser } from '#contract/people/session.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import type { ActiveCall, SignalPayload, VoiceInvite } from '#contract/talk/calls.ts';
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import type { LinkState } from './linkStates.ts';

/**
 * What the pieces of voice and calls know of each other. A "talk" is either kind: a direct call, or a stay in a voice
 * channel. A peer is another hub connection in it; one user may have several.
 */

/** The local tracks that go to every peer. */
export type TrackKind = 'mic' | 'camera' | 'screen' | 'screenAudio';

/** How a link to a peer does, since the last look. */
export type LinkStats = {
  readonly state: LinkState;
  readonly rttMs: number | null;
  readonly jitterMs: number | null;
  readonly jitterBufferMs: number | null;
  readonly route: 'relay' | 'direct' | 'unknown';
  /** Of the local end, such as `udp`. */
  readonly protocol: string | null;
  /** Packets lost, 0 to 1. */
  readonly loss: number;
  /** Audio that had to be made up, 0 to 1. */
  readonly concealment: number;
  readonly kbpsIn: number;
  readonly kbpsOut: number;
};

/** Connects this page to every peer of one talk, and repairs links that fail. It knows nothing of the hub or of users. */
export type PeerMesh = {
  /** Until then nothing creates links or handles signals. */
  open(): void;
  /** Drops every link and forgets the local tracks. */
  close(): void;
  readonly isOpen: boolean;
  /** The number of links. */
  readonly size: number;
  has(peerId: string): boolean;
  add(peerId: string): void;
  remove(peerId: string): void;
  signal(peerId: string, payload: SignalPayload): Promise<void>;
  /** Sends a track to everybody, in place of the last one of its kind; null stops sending. */
  setTrack(kind: TrackKind, track: MediaStreamTrack | null, stream?: MediaStream): void;
  /** Applies the quality settings anew to whatever is sent. */
  retune(): void;
  /** The device may have slept: repairs at once what broke meanwhile. */
  wake(): void;
  /** Of the first link when no peer is given; null until there are any. */
  stats(peerId?: string): LinkStats | null;
  diagnostics(): string;
  /** The peer goes on under another connection id. False when that cannot be. */
  rename(oldId: string, newId: string): boolean;
  /** This page's own connection id has changed. */
  refreshRoles(): void;
};

export type PeerMeshOptions = {
  /** In front of every warning. */
  readonly tag: string;
  /** This page's hub connection id; empty while there is none. */
  readonly myId: () => string;
  readonly send: (peerId: string, payload: SignalPayload) => void;
  readonly tune?: (kind: TrackKind, sender: RTCRtpSender, peerCount: number) => void;
  /** A passive peer repairs its link itself. */
  readonly passive?: (peerId: string) => boolean;
  readonly onLink: (peerId: string, state: LinkState, bars: number) => void;
  /** Every repair has failed. */
  readonly onGiveUp: (peerId: string) => void;
  /** The link was replaced: its streams come anew. */
  readonly onRebuilt?: (peerId: string) => void;
  readonly onTrack: (peerId: string, track: MediaStreamTrack, stream: MediaStream) => void;
};

/** The microphone of one talk. Its stream never changes; its track does, after the device was lost. */
export type MicPipeline = {
  readonly stream: MediaStream;
  readonly track: MediaStreamTrack;
  setMuted(muted: boolean): void;
  /** Gets the microphone anew, after another was chosen or the device was lost. True on success. */
  reacquire(): Promise<boolean>;
  close(): void;
};

export type MicPipelineOptions = {
  /** The level, 0 to 1, below which nothing is sent. Read on every tick. */
  readonly threshold: () => number;
  readonly onTrack: (track: MediaStreamTrack, stream: MediaStream) => void;
  readonly onSpeaking: (speaking: boolean) => void;
  /** The microphone is gone for good; the text is for the user. */
  readonly onLost: (text: string) => void;
};

/** Audio that goes with a shared screen, whatever made it. */
export type AppAudioTrack = { readonly track: MediaStreamTrack; readonly stop: () => void };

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
};

/** By the peer's connection id. */
export type ByPeer<Value> = Readonly<Record<string, Value>>;

/** What a direct call and a stay in a voice channel have in common. */
export type TalkState = {
  readonly connecting: boolean;
  /** Outside of a talk, muted and deafened are what the next one begins with. */
  readonly muted: boolean;
  readonly deafened: boolean;
  readonly speaking: boolean;
  readonly cameraOn: boolean;
  readonly cameraFacing: 'user' | 'environment';
  readonly screenOn: boolean;
  readonly peers: ByPeer<TalkPeer>;
  /** The cameras and the screens that arrive. */
  readonly videoStreams: ByPeer<MediaStream>;
  readonly screenStreams: ByPeer<MediaStream>;
  /** The ids of the screen streams whose sound the user hears. */
  readonly watchedScreenIds: readonly string[];
  readonly selfVideo: MediaStream | null;
  readonly selfScreen: MediaStream | null;
};

export type TalkActions = {
  toggleMute(): void;
  toggleDeafen(): void;
  toggleCamera(): Promise<void>;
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
  watchScreenAudio(streamId: string): void;
  unwatchScreenAudio(streamId: string): void;
  /** The key is a user id, or that user's `streamVolumeKey` for the shared screen. */
  setUserVolume(key: string, volume: number): void;
  /** Applies mutes and volumes anew to all that comes from this user. */
  refreshUserAudio(userId: string): void;
  /** After another device was chosen in the settings. */
  changeInputDevice(): void;
  changeOutputDevice(): void;
  /** Of the first link when no peer is given. */
  linkStats(connectionId?: string): LinkStats | null;
  diagnostics(): string;
};

export type CallState = TalkState & {
  readonly status: 'idle' | 'outgoing' | 'incoming' | 'active';
  readonly conversationId: string | null;
  /** The user's call on another of their devices; only while there is none here. */
  readonly elsewhere: ActiveCall | null;
  readonly other: PublicUser | null;
  /** It was started as a video call. */
  readonly video: boolean;
  /** The call screen: the conversation beside it, shrunk to its small window, inside the conversation view. */
  readonly showChat: boolean;
  readonly minimized: boolean;
  readonly docked: boolean;
  readonly dockSlot: HTMLElement | null;
  /** Somebody has been in this call with the user. */
  readonly peerSeen: boolean;
  /** Nobody is any more. */
  readonly otherLeft: boolean;
  /** Why the call ended, or what is wrong with a device. Goes after a while. */
  readonly endNotice: string | null;
};

export type CallActions = TalkActions & {
  /** Hears the hub. The workspace calls it once. */
  start(): () => void;
  startCall(conversationId: string, other: PublicUser, video: boolean): Promise<void>;
  acceptIncoming(): Promise<void>;
  declineIncoming(): Promise<void>;
  cancelOutgoing(): Promise<void>;
  endCall(): Promise<void>;
  /** Goes on here with the call that runs on another device. */
  transferHere(): Promise<void>;
  refreshElsewhere(): Promise<void>;
  toggleChat(): void;
  toggleMinimize(): void;
  setDocked(docked: boolean): void;
  setDockSlot(slot: HTMLElement | null): void;
};

/** What the user joins. A den's id is its owner's, and it has no server. */
type VoicePlace = {
  readonly channelId: string;
  readonly channelName?: string | null;
  readonly serverId?: string | null;
  readonly roomTheme?: RoomTheme;
};

/** Who is in which voice channel, and who shares a screen there, `useVoicePresence` of the core tells. */
export type VoiceState = TalkState & {
  /** Set as soon as joining begins. */
  readonly channelId: string | null;
  readonly channelName: string | null;
  readonly serverId: string | null;
  readonly roomTheme: RoomTheme;
  /** Goes after a while. */
  readonly notice: string | null;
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
  /** Rejects with an error whose message is for the user. */
  join(place: VoicePlace): Promise<void>;
  leave(): Promise<void>;
  setRoomTheme(theme: RoomTheme): void;
  playSound(soundId: string): void;
  requestWatch(channelId: string, userId: string): void;
  clearWatchRequest(): void;
  /** Tells the server, and so the sharer, whether the user looks at that screen. */
  watchScreen(sharerUserId: string, watching: boolean): void;
  screenStreamForUser(userId: string): MediaStream | null;
};

/** A voice channel that the workspace should open, once its server is there. */
type PendingJoin = {
  readonly serverId: string;
  readonly channelId: string;
  /** Only when the user is still in it. */
  readonly activeOnly?: boolean;
};

export type VoiceInvitesState = {
  /** The last one received. */
  readonly incoming: VoiceInvite | null;
  readonly pendingJoin: PendingJoin | null;
};

export type VoiceInvitesActions = {
  start(): () => void;
  /** The failure reaches the caller. */
  invite(channelId: string, userId: string): Promise<void>;
  accept(): void;
  go(serverId: string, channelId: string, activeOnly?: boolean): void;
  dismiss(): void;
  clearPending(): void;
};
