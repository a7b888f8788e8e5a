import { createLatestCheck, ignoreFailure } from '../async.ts';
import { getHub, subscribeHubUp } from '../hub/chatHub.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { combineStops } from '../listeners.ts';
import { isUserActive, subscribeUserActive } from '../notifications/focus.ts';

const startSending = createLatestCheck();

/**
 * Notifies the server whether the user is away, and retries until the server has confirmed it. Until then, the phone of a
 * user who has left gets no pushes.
 */
function sendAway(): void {
  const hub = getHub();
  if (hub.state !== 'Connected') return;
  const sending = retryUntilAnswered(() => hub.invoke('SetAway', !isUserActive()), {
    isWanted: startSending(),
  });
  void ignoreFailure(sending, 'it is sent again on reconnect');
}

/** Notifies the server when the user leaves or returns. Returns a function that stops it. */
export const startAwayTracker = (): (() => void) =>
  combineStops([
    subscribeUserActive(sendAway),
    // On every new connection, the server assumes that the user is present.
    subscribeHubUp(() => {
      if (!isUserActive()) sendAway();
    }),
    startSending,
  ]);
