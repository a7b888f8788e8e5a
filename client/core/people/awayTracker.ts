import { ignoreFailure, latestOnly } from '../async.ts';
import { getHub, subscribeHubUp } from '../hub/chatHub.ts';
import { untilAnswered } from '../hub/untilAnswered.ts';
import { together } from '../listeners.ts';
import { isUserHere, onUserHere } from '../notifications/focus.ts';

const begin = latestOnly();

/** Until the server has taken it: the phone of somebody who has gone gets no pushes before. */
function tell(): void {
  const hub = getHub();
  if (hub.state !== 'Connected') return;
  const telling = untilAnswered(() => hub.invoke('SetAway', !isUserHere()), { isWanted: begin() });
  void ignoreFailure(telling, 'a new connection is told anew');
}

/** Tells the server whether the user is at the keyboard. Gives the function that ends it. */
export const startAwayTracker = (): (() => void) =>
  together([
    onUserHere(tell),
    // On every new connection the server starts from "present".
    subscribeHubUp(() => {
      if (!isUserHere()) tell();
    }),
    begin,
  ]);
