import { createLatestCheck, ignoreFailure } from '../async.ts';
import { getHub, subscribeHubUp } from '../hub/chatHub.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { combineStops } from '../listeners.ts';
import { isUserActive, subscribeUserActive } from '../notifications/focus.ts';

const begin = createLatestCheck();

/** Until the server has taken it: the phone of somebody who has gone gets no pushes before. */
function tell(): void {
  const hub = getHub();
  if (hub.state !== 'Connected') return;
  const telling = retryUntilAnswered(() => hub.invoke('SetAway', !isUserActive()), { isWanted: begin() });
  void ignoreFailure(telling, 'a new connection is told anew');
}

/** Tells the server whether the user is at the keyboard. Gives the function that ends it. */
export const startAwayTracker = (): (() => void) =>
  combineStops([
    subscribeUserActive(tell),
    // On every new connection the server starts from "present".
    subscribeHubUp(() => {
      if (!isUserActive()) tell();
    }),
    begin,
  ]);
