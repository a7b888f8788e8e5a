import { useEffect, useState } from 'react';
import { getFailureText } from '#core/requests/failure.ts';
import { useVoice } from '#voice/stores/voice.ts';

const NOT_JOINED = 'Could not connect voice.';

/** Joins the den's voice channel, and leaves it when the den closes. The channel's ID is the owner's ID. */
export function useDenVoice(ownerId: string, name: string) {
  const [state, setState] = useState({ isReady: false, error: '' });
  useEffect(() => {
    const opening = new AbortController();
    const { signal } = opening;
    async function join() {
      try {
        await useVoice.getState().join({ channelId: ownerId, channelName: name, roomTheme: 'Den' }, signal);
        if (signal.aborted) return;
        // The user may have been asked about leaving another room, and chosen to stay there.
        if (useVoice.getState().channelId !== ownerId) throw new Error(NOT_JOINED);
        setState({ isReady: true, error: '' });
      } catch (failure) {
        if (!signal.aborted) setState({ isReady: false, error: getFailureText(failure, NOT_JOINED) });
      }
    }
    void join();
    return () => opening.abort();
  }, [ownerId, name]);
  return state;
}
