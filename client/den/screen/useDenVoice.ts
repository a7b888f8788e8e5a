import { useEffect, useState } from 'react';
import { quietCommand } from '#core/hub/commands.ts';
import { failureText } from '#core/requests/failure.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** A den's voice channel goes by its owner's id. */
function leave(ownerId: string): void {
  const voice = useVoice.getState();
  if (voice.channelId === ownerId) void voice.leave();
}

/** Joins the den's voice channel, and leaves it with the den. */
export function useDenVoice(ownerId: string, name: string) {
  const [state, setState] = useState({ isReady: false, error: '' });
  useEffect(() => {
    let isOver = false;
    async function join() {
      try {
        await useVoice.getState().join({ channelId: ownerId, channelName: name, roomTheme: 'Den' });
        if (isOver) return leave(ownerId);
        setState({ isReady: true, error: '' });
        // Visitors hear of its music only when that changes.
        void quietCommand('RequestMusicState')(ownerId);
      } catch (failure) {
        if (!isOver) setState({ isReady: false, error: failureText(failure, 'Could not connect voice.') });
      }
    }
    void join();
    return () => {
      isOver = true;
      leave(ownerId);
    };
  }, [ownerId, name]);
  return state;
}
