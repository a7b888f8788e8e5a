import type { ActionTarget } from '#core/actions/useAction.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import { useRoomAction } from '../session/useRoomAction.ts';

type Change = (room: LoungeSession) => Promise<void>;

/** Returns the actions that change the TV for everyone, and the last error. `videoId` is the current video. */
export function useTvActions(session: LoungeSession | null, videoId: string | null) {
  const { run, isBusyWith, error, setOutcome } = useRoomAction(videoId);
  const act = (press: { errorText: string; changed: ActionTarget }, change: Change, noRoomText: string) =>
    run(press, async () => {
      if (!session) throw new Error(noRoomText);
      await change(session);
    });
  return {
    isBusyWith,
    error,
    showError: (text: string) => setOutcome({ text, isError: true }),
    clearError: () => setOutcome(null),
    /** Sends a change of the current video. Does nothing while another change is being sent. */
    control: (change: Change, errorText = 'The TV action failed.') =>
      act({ errorText, changed: 'film' }, change, 'Join the lounge before controlling the TV.'),
    changeQueue: (changed: ActionTarget, change: Change, errorText = 'The TV queue action failed.') =>
      act({ errorText, changed }, change, 'Join the lounge before using the TV queue.'),
  };
}
