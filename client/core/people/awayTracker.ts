import { getHub, subscribeHubUp } from '../hub/chatHub.ts';
import { silentCommand } from '../hub/commands.ts';
import { combineStops } from '../listeners.ts';
import { isUserActive, subscribeUserActive } from '../notifications/focus.ts';

/** Notifies the server whether the user is away. While offline, this waits for the next connection. */
function sendAway(): void {
  if (getHub().state === 'Connected') void silentCommand('SetAway')(!isUserActive());
}

/** Notifies the server when the user leaves or returns. Returns a function that stops it. */
export const startAwayTracker = (): (() => void) =>
  combineStops([
    subscribeUserActive(sendAway),
    // On every new connection, the server assumes that the user is present.
    subscribeHubUp(() => {
      if (!isUserActive()) sendAway();
    }),
  ]);
