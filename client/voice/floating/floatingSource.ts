import type { CallState } from '../stores/callState.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import { isBotConnection } from '../talk/peers.ts';
import type { ByPeer, TalkState } from '../talk/talkState.ts';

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
  /** The users whose pictures they do not want to see. */
  readonly hiddenVideoUsers: readonly string[];
};

/** What the user looks at, else the first camera. Of the shared screens, only those that they watch. */
function bestOf(
  cameras: readonly MediaStream[],
  screens: readonly MediaStream[],
  { focused, watchedScreenIds }: Pick<Wishes, 'focused'> & Pick<TalkState, 'watchedScreenIds'>,
): MediaStream | null {
  const watched = screens.filter(({ id }) => watchedScreenIds.includes(id));
  return [...cameras, ...watched].find(stream => stream === focused) ?? cameras[0] ?? null;
}

export function sourceOfCall(call: CallState, { focused, hiddenVideoUsers }: Wishes): FloatingSource | null {
  const { status, other, conversationId, watchedScreenIds } = call;
  if (status !== 'active' || !other) return null;
  const isHidden = hiddenVideoUsers.includes(other.id);
  const cameras = isHidden ? [] : Object.values(call.videoStreams);
  const screens = isHidden ? [] : Object.values(call.screenStreams);
  return {
    session: 'direct',
    stream: bestOf(cameras, screens, { focused, watchedScreenIds }),
    name: other.displayName,
    avatarUrl: other.avatarUrl,
    color: other.accentColor,
    conversationId,
    userId: other.id,
  };
}

export function sourceOfChannel(
  voice: VoiceState,
  { focused, hiddenVideoUsers }: Wishes,
): FloatingSource | null {
  const { channelId, channelName, serverId, peers, watchedScreenIds } = voice;
  if (channelId === null) return null;
  const shown = (streams: ByPeer<MediaStream>) =>
    Object.entries(streams).flatMap(([connectionId, stream]) =>
      hiddenVideoUsers.includes(peers[connectionId]?.userId ?? '') ? [] : [{ connectionId, stream }],
    );
  const cameras = shown(voice.videoStreams).filter(({ connectionId }) => !isBotConnection(connectionId));
  return {
    session: 'voice',
    stream: bestOf(
      cameras.map(({ stream }) => stream),
      shown(voice.screenStreams).map(({ stream }) => stream),
      { focused, watchedScreenIds },
    ),
    name: channelName || 'Voice call',
    avatarUrl: null,
    color: null,
    channelId,
    serverId,
  };
}
