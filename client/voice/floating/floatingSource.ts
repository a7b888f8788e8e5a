import { getWatchedScreens } from '../stage/watching.ts';
import type { CallState } from '../stores/callState.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import { isBotConnection } from '../talk/peers.ts';
import type { TalkState } from '../talk/talkState.ts';

/** The video or avatar that picture-in-picture shows, and the talk that it belongs to. */
export type FloatingSource = {
  readonly stream: MediaStream | null;
  readonly name: string;
  readonly avatarUrl: string | null;
  readonly color: string | null;
} & (
  | { readonly talkKind: 'direct'; readonly conversationId: string | null; readonly userId: string }
  | { readonly talkKind: 'voice'; readonly channelId: string; readonly serverId: string | null }
);

/** Returns the video that the user has enlarged. If its owner has reconnected, it has another connection id. */
function findPickedVideo({ picked, peers, screenStreams, videoStreams }: TalkState): MediaStream | undefined {
  const streams = picked?.kind === 'screen' ? screenStreams : videoStreams;
  const owner = picked && Object.keys(streams).find(id => peers[id]?.userId === picked.userId);
  return streams[owner ?? ''];
}

/**
 * Call this while picture-in-picture shows the video. Returns a function that, once the video has disappeared, returns true
 * if it will soon be back. That is the case if its owner has reconnected, and so has a new connection. If the connection is
 * still the old one, the owner has turned the video off, or the user has hidden it.
 */
export function createReturnCheck(talk: () => TalkState, stream: MediaStream): () => boolean {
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
 * Returns the video that the user has enlarged in the talk, or else the first camera. Shared screens only count if the user
 * is watching them.
 */
function chooseVideo(
  cameras: readonly MediaStream[],
  talk: TalkState,
  hiddenVideoUsers: readonly string[],
): MediaStream | null {
  const screens = getWatchedScreens(talk).flatMap(({ userId, stream }) =>
    hiddenVideoUsers.includes(userId) ? [] : [stream],
  );
  const picked = findPickedVideo(talk);
  return [...cameras, ...screens].find(stream => stream === picked) ?? cameras[0] ?? null;
}

/** `hiddenVideoUsers` are the users whose video is hidden on this device. */
export function getCallSource(call: CallState, hiddenVideoUsers: readonly string[]): FloatingSource | null {
  const { status, other, conversationId } = call;
  if (status !== 'active' || !other) return null;
  const cameras = hiddenVideoUsers.includes(other.id) ? [] : Object.values(call.videoStreams);
  return {
    talkKind: 'direct',
    stream: chooseVideo(cameras, call, hiddenVideoUsers),
    name: other.displayName,
    avatarUrl: other.avatarUrl,
    color: other.accentColor,
    conversationId,
    userId: other.id,
  };
}

export function getChannelSource(
  voice: VoiceState,
  hiddenVideoUsers: readonly string[],
): FloatingSource | null {
  const { channelId, channelName, serverId, peers } = voice;
  if (channelId === null) return null;
  const cameras = Object.entries(voice.videoStreams).flatMap(([connectionId, stream]) => {
    const isHidden = hiddenVideoUsers.includes(peers[connectionId]?.userId ?? '');
    return isHidden || isBotConnection(connectionId) ? [] : [stream];
  });
  return {
    talkKind: 'voice',
    stream: chooseVideo(cameras, voice, hiddenVideoUsers),
    name: channelName || 'Voice call',
    avatarUrl: null,
    color: null,
    channelId,
    serverId,
  };
}
