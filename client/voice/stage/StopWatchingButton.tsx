import { MonitorOff } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import type { CallSession } from '../callFocus.ts';
import { talkOf, useTalk } from '../stores/talkOf.ts';
import type { TalkTile } from './tiles.ts';
import { setWatching, watchedScreens } from './watching.ts';

type StopWatchingButtonProps = {
  session: CallSession;
  focused: TalkTile | undefined;
  onUnfocus(): void;
};

/** Ends the look at all shared screens. There from the first of them on. */
export function StopWatchingButton({ session, focused, onUnfocus }: StopWatchingButtonProps) {
  const isWatching = useTalk(session, talk => watchedScreens(talk).length > 0);
  // When the last screen ends, it stays: the button after it hangs up, and would slide under the mouse.
  const [isNeeded, setIsNeeded] = useState(isWatching);
  if (isWatching && !isNeeded) setIsNeeded(true);
  if (!isNeeded) return null;
  const stop = () => {
    for (const screen of watchedScreens(talkOf(session))) setWatching(session, screen, false);
    if (focused?.kind === 'screen' && focused.connectionId !== null) onUnfocus();
  };
  return (
    <IconButton
      label="Stop watching screen"
      aria-disabled={!isWatching}
      onClick={isWatching ? stop : undefined}
    >
      <MonitorOff />
    </IconButton>
  );
}
