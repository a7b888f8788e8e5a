import { getTalk } from '../stores/talkOf.ts';
import { useVoice } from '../stores/voice.ts';
import { getScreenId, type TalkKind, type TalkState } from '../talk/talkState.ts';

type SharedScreen = { readonly userId: string; readonly stream: MediaStream | null };
export type WatchedScreen = SharedScreen & { readonly stream: MediaStream };

/** Starts or stops showing and playing someone's shared screen. In a voice channel, the sharer is notified. */
export function setWatching(talkKind: TalkKind, { userId, stream }: SharedScreen, isWatching: boolean): void {
  if (!stream) return;
  const talk = getTalk(talkKind);
  const screenId = getScreenId(userId, stream.id);
  if (isWatching) talk.watchScreenAudio(screenId);
  else talk.unwatchScreenAudio(screenId);
  if (talkKind === 'voice') useVoice.getState().watchScreen(userId, isWatching);
}

/**
 * Returns the shared screens that the user is watching. If they have hidden the sharer's video, they only hear the screen.
 */
export const getWatchedScreens = ({
  screenStreams,
  watchedScreenIds,
  peers,
}: Pick<TalkState, 'screenStreams' | 'watchedScreenIds' | 'peers'>): readonly WatchedScreen[] =>
  Object.entries(screenStreams)
    .map(([connectionId, stream]) => ({ userId: peers[connectionId]?.userId ?? '', stream }))
    .filter(({ userId, stream }) => watchedScreenIds.includes(getScreenId(userId, stream.id)));
