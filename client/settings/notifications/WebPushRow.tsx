/*
 * Turns push notifications on or off for this device and sends a test. The loaded status decides
 * everything on screen: the hint, and which buttons are offered. Turning push on or off never sets
 * the status here but loads it again afterwards. All three buttons share one action, so they are
 * disabled together and show their result in the same line.
 */
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { disableWebPush, enableWebPush, webPushStatus } from '#core/notifications/webPushChoice.ts';
import { api } from '#core/requests/api.ts';
import { getRefusalText } from '#core/requests/failure.ts';
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';

/**
 * Has no text for `unsupported` and `unavailable`, because the row is hidden before the lookup in
 * those cases. Any other status needs an entry here.
 */
const PUSH_STATUS_TEXTS = {
  'needs-install':
    'On iPhone, first tap Share → Add to Home Screen, then open Quorvel from the Home Screen and come back here.',
  denied:
    'Notifications are blocked. Allow them for Quorvel in your device or browser settings, then reload.',
  off: 'Get messages, mentions and call alerts even when Quorvel is closed.',
  on: 'This device will receive notifications while Quorvel is closed.',
} as const;

/** Notifications while the app is closed. Only browsers on secure pages support them. */
export function WebPushRow() {
  const { data: status, reload } = useLoaded('push', { load: webPushStatus });
  const { busy, outcome, run } = useAction(getRefusalText);
  // Also hides the row while the first status is still loading. This has to stay below the hooks,
  // which React must call in the same order on each render.
  if (!status || status === 'unsupported' || status === 'unavailable') return null;

  // Reloads after a failure too, because a refused permission prompt can change the status from
  // `off` to `denied`. `finally` passes the failure on, so `run` still sees it.
  const enable = () =>
    run({ errorText: 'Could not turn notifications on. Try again.' }, () => enableWebPush().finally(reload));
  const disable = () =>
    run({ errorText: 'Could not turn notifications off.' }, () => disableWebPush().finally(reload));
  const sendTest = () =>
    run({ errorText: 'Could not send the test.' }, async () => {
      const { sent, subscriptions, error } = await api.sendPushTest();
      // The request can succeed and still carry an error in its answer. Throwing makes `run` treat
      // it like a failed request.
      if (error) throw new Error(error);
      // The numbers can differ: with two subscriptions of which one was reached, this says "Sent
      // to 1 of 2 device(s)".
      return `Sent to ${sent} of ${subscriptions} device(s). If nothing appears, check your system notification settings (Focus assist / Do Not Disturb).`;
    });
  return (
    <section>
      <h3 className="heading">Phone & browser notifications</h3>
      <p className="hint">{PUSH_STATUS_TEXTS[status]}</p>
      <div className="row">
        {status === 'off' && (
          <Button disabled={busy} onClick={enable}>
            Enable notifications
          </Button>
        )}
        {status === 'on' && (
          <>
            <Button disabled={busy} onClick={sendTest}>
              Send test
            </Button>
            <Button kind="quiet" disabled={busy} onClick={disable}>
              Turn off
            </Button>
          </>
        )}
      </div>
      {outcome && <OutcomeLine {...outcome} />}
    </section>
  );
}
