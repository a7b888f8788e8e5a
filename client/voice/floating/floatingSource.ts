import { watchedScreens } from '../stage/watching.ts';
import type { CallState } from '../stores/callState.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import { isBotConnection } from '../talk/peers.ts';
import type { TalkState } from '../talk/talkState.ts';

/** What the floating window shows, and where it leads back to. */
export type FloatingSource = {
  readonly stream: MediaStream | null;
  readonly name: string;
  readonly avatarUrl: string | null;
  readonly color: string | null;
} & (
  | { readonly session: 'direct'; readonly conversationId: string | null; readonly userId: string }
  | { readonly session: 'voice'; readonly channelId: string; readonly serverId: string | null }
);

type Wishes = {
  /** The stream that the user looks at. */
  readonly focused: MediaStream | null;
  /** The one that floats already. */
  readonly held?: MediaStream | null;
  /** The users whose pictures they do not want to see. */
  readonly hiddenVideoUsers: readonly string[];
};

/** What the user has made large. After a cut, its owner is back under another id. */
function pickedOf({ picked, peers, screenStreams, videoStreams }: TalkState): MediaStream | undefined {
  const pictures = picked?.kind === 'screen' ? screenStreams : videoStreams;
  const owner = picked && Object.keys(pictures).find(id => peers[id]?.userId === picked.userId);
  return pictures[owner ?? ''];
}

/**
 * Gives what tells, once this picture has gone, whether it will soon be back: after a cut, its owner is there on a new
 * connection. Whoever has ended it, or is hidden, is still on theirs.
 */
export function isPictureComing(talk: () => TalkState, stream: MediaStream): () => boolean {
  const { peers, videoStreams, screenStreams } = talk();
  const isFrom = (id: string) => videoStreams[id] === stream || screenStreams[id] === stream;
  const connectionId = Object.keys(peers).find(isFrom) ?? '';
  const userId = peers[connectionId]?.userId;
  return () => {
    const now = talk().peers;
    return !now[connectionId] && Object.values(now).some(peer => peer.userId === userId);
  };
}

/**
 * What the user looks at, else the first camera. Elsewhere in the app, nothing has the focus: what is large in the talk is
 * still what they watch. Of the shared screens, only those that they watch.
 */
function bestOf(
  cameras: readonly MediaStream[],
  talk: TalkState,
  { focused, held, hiddenVideoUsers }: Wishes,
): MediaStream | null {
  const screens = watchedScreens(talk).flatMap(({ userId, stream }) =>
    hiddenVideoUsers.includes(userId) ? [] : [stream],
  );
  const candidates = [...cameras, ...screens];
  const isOn = (stream: MediaStream | null | undefined) => stream && candidates.includes(stream);
  return [focused, pickedOf(talk), held].find(isOn) ?? cameras[0] ?? null;
}

export function sourceOfCall(call: CallState, wishes: Wishes): FloatingSource | null {
  const { status, other, conversationId } = call;
  if (status !== 'active' || !other) return null;
  const cameras = wishes.hiddenVideoUsers.includes(other.id) ? [] : Object.values(call.videoStreams);
  return {
    session: 'direct',
    stream: bestOf(cameras, call, wishes),
    name: other.displayName,
    avatarUrl: other.avatarUrl,
    color: other.accentColor,
    conversationId,
    userId: other.id,
  };
}

export function sourceOfChannel(voice: VoiceState, wishes: Wishes): FloatingSource | null {
  const { channelId, channelName, serverId, peers } = voice;
  if (channelId === null) return null;
  const cameras = Object.entries(voice.videoStreams).flatMap(([connectionId, stream]) => {
    const isHidden = wishes.hiddenVideoUsers.includes(peers[connectionId]?.userId ?? '');
    return isHidden || isBotConnection(connectionId) ? [] : [stream];
  });
  return {
    session: 'voice',
    stream: bestOf(cameras, voice, wishes),
    name: channelName || 'Voice call',
    avatarUrl: null,
    color: null,
    channelId,
    serverId,
  };
}
