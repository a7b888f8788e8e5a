import { type FormEvent, useEffect, useState } from 'react';
import type { useAction } from '#core/actions/useAction.ts';
import { useMusic } from '#core/music/music.ts';
import { playSong } from './musicRequests.ts';

/** How long the music bot may take to join the room and load a song. After that, the song plays or has failed. */
const WARM_UP_MS = 40_000;

/** What the user is waiting for after requesting a song: first the response to the request, then the music. */
type Wait = 'answer' | 'music';

/** Sends song requests to a den's music bot, and returns their progress. */
export function useDj(ownerId: string, run: ReturnType<typeof useAction>['run']) {
  const isSilent = useMusic(({ byChannel }) => !byChannel[ownerId]?.current);
  const failure = useMusic(({ errors }) => errors[ownerId]);
  /** When the last song was requested, as a value of `performance.now()`. Earlier errors are not shown. */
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

  const [request, setRequest] = useState('');
  async function ask(event: FormEvent): Promise<void> {
    event.preventDefault();
    const song = request.trim();
    if (!song) return;
    const isSent = await run({ errorText: 'Something went wrong.' }, async () => {
      setAskedAt(performance.now());
      setWait('answer');
      try {
        await playSong(song);
        setWait('music');
      } catch (failedRequest) {
        setWait(null);
        throw failedRequest;
      }
    });
    if (isSent) setRequest(now => (now === request ? '' : now));
  }

  return {
    /** The song in the text field. */
    request,
    setRequest,
    ask,
    /** Why the last song couldn't be played. */
    error,
    /** Null if nothing was requested, or music is playing. */
    wait: isOver ? null : wait,
  };
}
