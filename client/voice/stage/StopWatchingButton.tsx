/*
 * Button that ends the watching of all screens at once and removes itself when none is left.
 */
import { MonitorOff } from 'lucide-react';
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

/** Stops watching all shared screens. Shown while the user is watching any. */
export function StopWatchingButton({ talkKind, focused, onUnfocus }: StopWatchingButtonProps) {
  const isWatching = useTalk(talkKind, talk => getWatchedScreens(talk).length > 0);
  if (!isWatching) return null;
  const stop = () => {
    // Reads the talk at the time of the press, not from the last render.
    for (const screen of getWatchedScreens(getTalk(talkKind))) setWatching(talkKind, screen, false);
    // The user's own screen, whose connection is null, keeps the focus, and so does a camera.
    if (focused?.kind === 'screen' && focused.connectionId !== null) onUnfocus();
  };
  return (
    <IconButton label="Stop watching screen" onClick={stop}>
      <MonitorOff />
    </IconButton>
  );
}
