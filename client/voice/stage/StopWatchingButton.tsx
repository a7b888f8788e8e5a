import { MonitorOff } from 'lucide-react';
import type { MouseEvent } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { tabStopsIn } from '#ui/layers/focus/keepTabInside.ts';
import type { CallSession } from '../callFocus.ts';
import { talkOf, useTalk } from '../stores/talkOf.ts';
import type { TalkTile } from './tiles.ts';
import { setWatching, watchedScreens } from './watching.ts';

type StopWatchingButtonProps = {
  session: CallSession;
  focused: TalkTile | undefined;
  onUnfocus(): void;
};

/** Ends the look at all shared screens, while there is one. */
export function StopWatchingButton({ session, focused, onUnfocus }: StopWatchingButtonProps) {
  const isWatching = useTalk(session, talk => watchedScreens(talk).length > 0);
  if (!isWatching) return null;
  const stop = ({ currentTarget: button }: MouseEvent<HTMLElement>) => {
    // The button goes. The one after it hangs up, so the keyboard's place is the one before.
    const stops = tabStopsIn(button.closest('[role="toolbar"]') ?? button);
    stops[stops.indexOf(button) - 1]?.focus();
    for (const screen of watchedScreens(talkOf(session))) setWatching(session, screen, false);
    if (focused?.kind === 'screen' && focused.connectionId !== null) onUnfocus();
  };
  return (
    <IconButton label="Stop watching screen" onClick={stop}>
      <MonitorOff />
    </IconButton>
  );
}
