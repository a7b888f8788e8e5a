import { MonitorOff } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { getTalk, useTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import type { TalkTile } from './tiles.ts';
import { getWatchedScreens, setWatching } from './watching.ts';

type StopWatchingButtonProps = {
  talkKind: TalkKind;
  focused: TalkTile | undefined;
  onUnfocus(): void;
};

/** Stops watching all shared screens. Appears when the user watches the first one. */
export function StopWatchingButton({ talkKind, focused, onUnfocus }: StopWatchingButtonProps) {
  const isWatching = useTalk(talkKind, talk => getWatchedScreens(talk).length > 0);
  // Stays when the last screen ends. Otherwise the next button, which hangs up, would move under the mouse.
  const [isNeeded, setIsNeeded] = useState(isWatching);
  if (isWatching && !isNeeded) setIsNeeded(true);
  if (!isNeeded) return null;
  const stop = () => {
    for (const screen of getWatchedScreens(getTalk(talkKind))) setWatching(talkKind, screen, false);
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
