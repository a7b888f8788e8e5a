import { ignoreFailure } from '../async.ts';
import { getHub, subscribeHubUp } from '../hub/chatHub.ts';
import { together } from '../listeners.ts';
import { isUserHere, onUserHere } from '../notifications/focus.ts';

function tell(): void {
  const hub = getHub();
  if (hub.state !== 'Connected') return;
  void ignoreFailure(hub.invoke('SetAway', !isUserHere()), 'the next change is sent again');
}

/** Tells the server whether the user is at the keyboard. Gives the function that ends it. */
export const startAwayTracker = (): (() => void) =>
  together([
    onUserHere(tell),
    // On every new connection the server starts from "present".
    subscribeHubUp(() => {
      if (!isUserHere()) tell();
    }),
  ]);
