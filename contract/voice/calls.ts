import { get } from '../endpoint.ts';
import type { ChannelUsers } from '../people/presence.ts';
import type { PublicUser } from '../people/session.ts';

/**
 * Direct calls and voice channels. Media goes from client to client; the server only tells connections of each
 * other and relays what they agree on. A connection is a chat hub connection: one user may have several.
 */

/** What two clients tell each other to connect. The server relays it unread. */
export type SignalPayload =
  | { readonly description: RTCSessionDescriptionInit }
  | { readonly candidate: RTCIceCandidateInit }
  /** The sender built a new link to the receiver, who must do the same. */
  | { readonly reset: true };

export type SignalEnvelope = {
  readonly fromConnectionId: string;
  readonly fromUserId: string;
  readonly payload: SignalPayload;
};

export type Participant = { readonly userId: string; readonly connectionId: string };

/** `resumes` names the lost connection that the new one takes the place of. */
export type JoinedPeer = Participant & { readonly resumes?: string };

/** `dropped`: lost rather than left, so it may come back. */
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

/** Which of a user's media streams is the camera and which the screen; null for what is off. */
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

/** The user's call on another of their devices. */
export type ActiveCall = {
  readonly conversationId: string;
  readonly other: PublicUser;
  readonly video: boolean;
  /** The user left it there while the other person stayed. */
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
  /** False when the call has ended. */
  JoinCall(conversationId: string): boolean;
  /** False when the call cannot be resumed. */
  ResumeCall(conversationId: string, previousConnectionId: string): boolean;
  /** Names the lost connection whose place is free, if that could not be said before. */
  LeaveCall(conversationId: string, lostConnectionId?: string): void;
  CallSignal(connectionId: string, payload: SignalPayload): void;
  CallState(conversationId: string, muted: boolean, deafened: boolean, speaking: boolean): void;
  CallVideoKinds(conversationId: string, cameraStreamId: string | null, screenStreamId: string | null): void;
  /** Always answers, so it also tells that the connection is alive. */
  GetActiveCall(): ActiveCall | null;
};

export type CallHubEvents = {
  IncomingCall: [call: IncomingCallEvent];
  CallAccepted: [call: CallOf];
  CallDeclined: [call: CallOf];
  /** `reason` says who is in another call, `callee` or `caller`. Anything else means that this call is open already. */
  CallBusy: [refusal: CallOf & { readonly reason: string }];
  CallEnded: [call: CallOf];
  /** The call was answered or declined on another device of this user. */
  CallHandled: [call: CallOf];
  /** The user went on with the call on another device. */
  CallMoved: [call: CallOf];
  ActiveCallChanged: [call: ActiveCall | null];
  /** The connections that were there before; sent to the one that joins. */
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
  LeaveVoice(channelId: string, lostConnectionId?: string): void;
  Signal(connectionId: string, payload: SignalPayload): void;
  VoiceState(channelId: string, muted: boolean, deafened: boolean, speaking: boolean): void;
  VideoKinds(channelId: string, cameraStreamId: string | null, screenStreamId: string | null): void;
  ScreenShare(channelId: string, sharing: boolean): void;
  WatchScreen(channelId: string, sharerUserId: string, watching: boolean): void;
  PlaySound(channelId: string, soundId: string): void;
  InviteToVoice(channelId: string, userId: string): void;
};

export type VoiceHubEvents = {
  VoiceParticipants: [channel: { readonly participants: readonly Participant[] }];
  VoicePeerJoined: [peer: JoinedPeer];
  VoicePeerLeft: [peer: LeftPeer];
  /** The user's place in the channel went to another of their connections. */
  VoiceMoved: [place: { readonly channelId: string }];
  VoiceSignal: [signal: SignalEnvelope];
  VoiceStateChanged: [state: PeerAudioState];
  VideoKindsChanged: [kinds: StreamKinds];
  /** Who is in each voice channel, whether or not the user is in one. The `…State` events tell of all channels. */
  VoicePresenceState: [channels: readonly ChannelUsers[]];
  VoicePresenceChanged: [channel: ChannelUsers];
  ScreenShareState: [channels: readonly ChannelUsers[]];
  ScreenShareChanged: [channel: ChannelUsers];
  /** `watchers` maps a sharer's user id to the users who watch. */
  WatchersChanged: [
    channel: { readonly channelId: string; readonly watchers?: Readonly<Record<string, readonly string[]>> },
  ];
  SoundboardPlayed: [play: { readonly url: string; readonly userId?: string }];
  VoiceInviteReceived: [invite: VoiceInvite];
};
