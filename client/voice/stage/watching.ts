import type { CallSession } from '../callFocus.ts';
import { talkOf } from '../stores/talkOf.ts';
import { useVoice } from '../stores/voice.ts';
import type { TalkTile } from './tiles.ts';

/** Begins or ends to show and hear a screen that somebody shares. In a voice channel, they are told. */
export function setWatching(session: CallSession, { userId, stream }: TalkTile, isWatching: boolean): void {
  if (!stream) return;
  const talk = talkOf(session);
  if (isWatching) talk.watchScreenAudio(stream.id);
  else talk.unwatchScreenAudio(stream.id);
  if (session === 'voice') useVoice.getState().watchScreen(userId, isWatching);
}

/** The screens of others that the user watches. */
export const watchedScreens = (tiles: readonly TalkTile[]): readonly TalkTile[] =>
  tiles.filter(tile => tile.kind === 'screen' && tile.connectionId !== null && !tile.awaitsWatching);
