import { MonitorOff } from 'lucide-react';
import type { MouseEvent } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { tabStopsIn } from '#ui/layers/keepTabInside.ts';
import type { CallSession } from '../callFocus.ts';
import type { TalkTile } from './tiles.ts';
import { setWatching, watchedScreens } from './watching.ts';

type StopWatchingButtonProps = {
  session: CallSession;
  tiles: readonly TalkTile[];
  focused: TalkTile | undefined;
  onUnfocus(): void;
};

/** Ends the look at all shared screens, while there is one. */
export function StopWatchingButton({ session, tiles, focused, onUnfocus }: StopWatchingButtonProps) {
  const watched = watchedScreens(tiles);
  if (watched.length === 0) return null;
  const stop = ({ currentTarget: button }: MouseEvent<HTMLElement>) => {
    // The button goes. The one after it hangs up, so the keyboard's place is the one before.
    const stops = tabStopsIn(button.closest('[role="toolbar"]') ?? button);
    stops[stops.indexOf(button) - 1]?.focus();
    for (const tile of watched) setWatching(session, tile, false);
    if (focused && watched.includes(focused)) onUnfocus();
  };
  return (
    <IconButton label="Stop watching screen" onClick={stop}>
      <MonitorOff />
    </IconButton>
  );
}
