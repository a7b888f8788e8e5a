import { watchedScreens } from '../stage/watching.ts';
import type { CallState } from '../stores/callState.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import { isBotConnection } from '../talk/peers.ts';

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
  talk: Parameters<typeof watchedScreens>[0],
  { focused, hiddenVideoUsers }: Wishes,
): MediaStream | null {
  const screens = watchedScreens(talk).flatMap(({ userId, stream }) =>
    hiddenVideoUsers.includes(userId) ? [] : [stream],
  );
  return [...cameras, ...screens].find(stream => stream === focused) ?? cameras[0] ?? null;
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
  const { channelId, channelName, serverId, peers, picked } = voice;
  if (channelId === null) return null;
  const cameras = Object.entries(voice.videoStreams).flatMap(([connectionId, stream]) => {
    const isHidden = wishes.hiddenVideoUsers.includes(peers[connectionId]?.userId ?? '');
    return isHidden || isBotConnection(connectionId) ? [] : [stream];
  });
  // Elsewhere in the app, nothing of the channel has the focus. What is large there is still what the user watches.
  const pictures = picked?.kind === 'screen' ? voice.screenStreams : voice.videoStreams;
  // After a cut, its owner is back under another id.
  const owner = picked && Object.keys(pictures).find(id => peers[id]?.userId === picked.userId);
  const focused = wishes.focused ?? pictures[owner ?? ''] ?? null;
  return {
    session: 'voice',
    stream: bestOf(cameras, voice, { ...wishes, focused }),
    name: channelName || 'Voice call',
    avatarUrl: null,
    color: null,
    channelId,
    serverId,
  };
}
