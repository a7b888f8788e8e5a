import { useEffect, useState } from 'react';
import type { useAction } from '#core/asking/useAction.ts';
import { useMusic } from '#core/music/music.ts';
import { useSendField } from '#parts/forms/useSendField.tsx';
import { askForSong } from './musicOnce.ts';

/** The music bot joins the room and loads the song: by then one hears it, or it has failed. */
const WARM_UP_MS = 40_000;

/** What somebody waits for who has asked for a song: an answer, and then the music. */
type Wait = 'answer' | 'music';

/** Asks the music bot of a den for songs, and tells how far it is with that. */
export function useDj(ownerId: string, run: ReturnType<typeof useAction>['run']) {
  const isSilent = useMusic(({ byChannel }) => !byChannel[ownerId]?.current);
  const failure = useMusic(({ errors }) => errors[ownerId]);
  /** By `performance.now()`. Earlier errors of the bot are not shown. */
  const [askedAt, setAskedAt] = useState(0);
  const [wait, setWait] = useState<Wait | null>(null);
  const error = failure && failure.at >= askedAt ? failure.message : '';

  const isOver = !isSilent || error !== '';
  useEffect(() => {
    if (wait !== 'music') return;
    if (isOver) return setWait(null);
    const timer = setTimeout(setWait, askedAt + WARM_UP_MS - performance.now(), null);
    return () => clearTimeout(timer);
  }, [wait, isOver, askedAt]);

  const song = useSendField(
    `song for ${ownerId}`,
    { text: '' },
    {
      run,
      press: ({ text }) => ({ deed: `Requesting “${text.trim()}”`, otherwise: 'Something went wrong.' }),
      async send({ text }, written) {
        setAskedAt(performance.now());
        setWait('answer');
        try {
          await askForSong(written, ownerId, text.trim());
          setWait('music');
        } catch (refusal) {
          setWait(null);
          throw refusal;
        }
      },
    },
  );

  return {
    song,
    /** Why the last song could not be played. */
    error,
    /** Null while music plays, too. */
    wait: isOver ? null : wait,
  };
}
