/*
 * Gives text and voice channels the same row behaviour: opening, marking, scrolling into view and
 * the menu. The result is meant to be spread onto a row's button, whose element the `ref` needs
 * for scrolling.
 */
import { useRef } from 'react';
import type { Channel } from '#contract/places/servers.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { useScrollIntoView } from '#ui/useScrollIntoView.ts';

/** The props of every channel's row: a click opens the channel, the current one is marked, and there is a menu. */
export function useChannelRow({ id, name }: Channel) {
  // No row is current while the home view is open, even if a channel is still selected.
  const isCurrent = useNavigation(state => !state.homeView && state.selectedChannelId === id);
  const menuHandlers = useMenuAt(at => openDialog('channelMenu', { ...at, channelId: id, name }));
  const row = useRef<HTMLButtonElement>(null);
  useScrollIntoView(row, isCurrent);
  return {
    ref: row,
    title: name,
    'aria-current': isCurrent ? ('page' as const) : undefined,
    onClick() {
      if (!isCurrent) sounds.click();
      useNavigation.getState().showChannel(id);
      // `isCurrent` is from the last render, so this runs only if the channel was open before the
      // press.
      if (isCurrent) emitWindowEvent('quorvel:write-on');
    },
    ...menuHandlers,
  };
}
