import { get } from '../endpoint.ts';
import type { Opaque } from '../opaque.ts';
import type { ChannelUsers } from '../people/presence.ts';
import type { PublicUser } from '../people/session.ts';

/**
 * Direct calls and voice channels. Media goes directly from client to client. The server only relays the signalling.
 * "Connection" means a connection to the chat hub. A user can have several.
 */

/** WebRTC signalling between two clients. The server relays it without reading it. */
export type SignalPayload =
  | { readonly description: RTCSessionDescriptionInit }
  | { readonly candidate: RTCIceCandidateInit }
  /** The sender has created a new peer connection to the receiver, who must do the same. */
  | { readonly reset: true };

export type SignalEnvelope = {
  readonly fromConnectionId: string;
  readonly fromUserId: string;
  readonly payload: SignalPayload;
};

export type Participant = { readonly userId: string; readonly connectionId: string };

/** `resumes` is the lost connection that the new one replaces. */
export type JoinedPeer = Participant & { readonly resumes?: string };

/** `dropped` is true if the connection was lost. The peer may return. */
export type LeftPeer = {
  readonly connectionId: string;
  readonly userId?: string;
  readonly dropped?: boolean;
};

export type PeerAudioState = Participant & {
  readonly muted: boolean;
  readonly deafened: boolean;
  readonly speaking: boolean;
};

/** Which of a user's media streams is the camera, and which is the screen. Null for the one that is off. */
export type StreamKinds = {
  readonly userId: string;
  readonly cameraStreamId: string | null;
  readonly screenStreamId: string | null;
};

export type IncomingCallEvent = {
  readonly conversationId: string;
  readonly from: PublicUser;
  readonly video: boolean;
};

/** A call that the user can join from here: on another of their devices, or left while the other person stayed. */
export type ActiveCall = {
  readonly conversationId: string;
  readonly other: PublicUser;
  readonly video: boolean;
  /** True if the user has left the call, but the other person is still there. */
  readonly left?: boolean;
};

type CallOf = { readonly conversationId: string };

export type VoiceInvite = {
  readonly from: PublicUser;
  readonly serverId: string;
  readonly channelId: string;
  readonly channelName: string;
};

export const callEndpoints = {
  ice: get('/api/ice').answers<{ readonly iceServers: readonly RTCIceServer[] }>(),
};

export type CallHubMethods = {
  StartCall(conversationId: string, video: boolean): void;
  AcceptCall(conversationId: string): void;
  DeclineCall(conversationId: string): void;
  CancelCall(conversationId: string): void;
  /** Returns false if the call has ended. */
  JoinCall(conversationId: string): boolean;
  /** Returns false if the call can't be resumed. */
  ResumeCall(conversationId: string, previousConnectionId: string): boolean;
  LeaveCall(conversationId: string): void;
  CallSignal(connectionId: string, payload: SignalPayload): void;
  CallState(conversationId: string, muted: boolean, deafened: boolean, speaking: boolean): void;
  CallVideoKinds(conversationId: string, cameraStreamId: string | null, screenStreamId: string | null): void;
  /** Clients also call this to check that the connection is alive. */
  GetActiveCall(): ActiveCall | null;
};

export type CallHubEvents = {
  IncomingCall: [call: IncomingCallEvent];
  CallAccepted: [call: CallOf];
  CallDeclined: [call: CallOf];
  /**
   * `reason` is the person who is in another call, `callee` or `caller`. Any other value means that
   * this call is already open.
   */
  CallBusy: [refusal: CallOf & { readonly reason: string }];
  /** The call is over for both: it was cancelled, or nobody is left. If one person hangs up, the other gets `CallPeerLeft`. */
  CallEnded: [call: CallOf];
  /** The call was answered or declined on another device of this user. */
  CallHandled: [call: CallOf];
  /** The user continued the call on another device. */
  CallMoved: [call: CallOf];
  ActiveCallChanged: [call: ActiveCall | null];
  /** The connections that were already in the call. Sent to a connection that joins. */
  CallParticipants: [call: { readonly participants: readonly Participant[] }];
  CallPeerJoined: [peer: JoinedPeer];
  CallPeerLeft: [peer: LeftPeer];
  CallSignal: [signal: SignalEnvelope];
  CallStateChanged: [state: PeerAudioState];
  CallVideoKindsChanged: [kinds: StreamKinds];
};

export type VoiceHubMethods = {
  JoinVoice(channelId: string): void;
  ResumeVoice(channelId: string, previousConnectionId: string): void;
  LeaveVoice(channelId: string): void;
  Signal(connectionId: string, payload: SignalPayload): void;
  VoiceState(channelId: string, muted: boolean, deafened: boolean, speaking: boolean): void;
  VideoKinds(channelId: string, cameraStreamId: string | null, screenStreamId: string | null): void;
  ScreenShare(channelId: string, sharing: boolean): void;
  WatchScreen(channelId: string, sharerUserId: string, watching: boolean): void;
  PlaySound(channelId: string, soundId: Opaque): void;
  InviteToVoice(channelId: string, userId: string): void;
};

export type VoiceHubEvents = {
  VoiceParticipants: [channel: { readonly participants: readonly Participant[] }];
  VoicePeerJoined: [peer: JoinedPeer];
  VoicePeerLeft: [peer: LeftPeer];
  /** The user is no longer in the channel on this connection: they have joined on another one, or were removed. */
  VoiceMoved: [place: { readonly channelId: string }];
  VoiceSignal: [signal: SignalEnvelope];
  VoiceStateChanged: [state: PeerAudioState];
  VideoKindsChanged: [kinds: StreamKinds];
  /** The people in each voice channel. Sent even if the user isn't in one. The `…State` events cover all channels. */
  VoicePresenceState: [channels: readonly ChannelUsers[]];
  VoicePresenceChanged: [channel: ChannelUsers];
  ScreenShareState: [channels: readonly ChannelUsers[]];
  ScreenShareChanged: [channel: ChannelUsers];
  /** User id of a person who shares their screen → the users who are watching it. */
  WatchersChanged: [
    channel: { readonly channelId: string; readonly watchers?: Readonly<Record<string, readonly string[]>> },
  ];
  SoundboardPlayed: [play: { readonly url: string; readonly userId?: string }];
  VoiceInviteReceived: [invite: VoiceInvite];
};
