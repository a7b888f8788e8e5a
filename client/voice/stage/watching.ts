import type { CallSession } from '../callFocus.ts';
import { talkOf } from '../stores/talkOf.ts';
import { useVoice } from '../stores/voice.ts';
import type { TalkState } from '../talk/talkState.ts';

type SharedScreen = { readonly userId: string; readonly stream: MediaStream | null };

/** Begins or ends to show and hear a screen that somebody shares. In a voice channel, they are told. */
export function setWatching(
  session: CallSession,
  { userId, stream }: SharedScreen,
  isWatching: boolean,
): void {
  if (!stream) return;
  const talk = talkOf(session);
  if (isWatching) talk.watchScreenAudio(stream.id);
  else talk.unwatchScreenAudio(stream.id);
  if (session === 'voice') useVoice.getState().watchScreen(userId, isWatching);
}

/** The screens of others that the user watches, or only hears because they have hidden that person's pictures. */
export const watchedScreens = ({
  screenStreams,
  watchedScreenIds,
  peers,
}: Pick<TalkState, 'screenStreams' | 'watchedScreenIds' | 'peers'>): readonly SharedScreen[] =>
  Object.entries(screenStreams)
    .filter(([, { id }]) => watchedScreenIds.includes(id))
    .map(([connectionId, stream]) => ({ userId: peers[connectionId]?.userId ?? '', stream }));
