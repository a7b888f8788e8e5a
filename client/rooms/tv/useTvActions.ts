import { useEffect, useRef, useState } from 'react';
import { errorText } from '#core/errorText.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

type Run = (room: LoungeSession) => Promise<void>;

/** What one does to the television for everybody, and why that failed. `videoId` is what plays now. */
export function useTvActions(session: LoungeSession | null, videoId: string | null) {
  const [error, setError] = useState<string | null>(null);
  // A failure concerns what plays when it is told, and goes with that.
  const [shownVideoId, setShownVideoId] = useState(videoId);
  if (videoId !== shownVideoId) {
    setShownVideoId(videoId);
    setError(null);
  }
  // What the lost connection refused can be asked again.
  useEffect(() => session?.hearJoined(() => setError(null)), [session]);
  const [isBusy, setBusy] = useState(false);
  // The state is late for a second press within the same moment.
  const isRunning = useRef(false);

  async function attempt(run: Run, noRoomText: string, otherwise: string) {
    setError(null);
    try {
      if (!session) throw new Error(noRoomText);
      await run(session);
    } catch (failure) {
      setError(errorText(failure, otherwise));
    }
  }

  return {
    error,
    showError: setError,
    clearError: () => setError(null),
    isBusy,
    /** Changes what plays: one change at a time. */
    async control(run: Run, otherwise = 'The TV action failed.') {
      if (isRunning.current) return;
      isRunning.current = true;
      setBusy(true);
      await attempt(run, 'Join the lounge before controlling the TV.', otherwise);
      isRunning.current = false;
      setBusy(false);
    },
    changeQueue: (run: Run, otherwise = 'The TV queue action failed.') =>
      attempt(run, 'Join the lounge before using the TV queue.', otherwise),
  };
}
