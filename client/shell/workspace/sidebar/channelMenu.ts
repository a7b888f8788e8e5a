/*
 * Curried, so that a row can bind its channel while drawing and pass the result on as the event
 * handler.
 */
import type { MouseEvent } from 'react';
import type { Channel } from '../../../../contract/places/servers.ts';
import { openDialog } from '../dialogs/openDialogs.ts';

/** Opens a channel's menu where it was right-clicked. */
export const openChannelMenu =
  ({ id, name }: Channel) =>
  (event: MouseEvent): void => {
    // Keeps the browser's own context menu from appearing as well.
    event.preventDefault();
    openDialog('channelMenu', { x: event.clientX, y: event.clientY, channelId: id, name });
  };
