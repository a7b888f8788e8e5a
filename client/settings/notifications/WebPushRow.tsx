import { useEffect, useState } from 'react';
import { disableWebPush, enableWebPush, type WebPushStatus, webPushStatus } from '#core/notices/webPush.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';

const PUSH_STATUS_TEXTS = {
  'needs-install':
    'On iPhone, first tap Share → Add to Home Screen, then open Quorvel from the Home Screen and come back here.',
  denied:
    'Notifications are blocked. Allow them for Quorvel in your device or browser settings, then reload.',
  off: 'Get messages, mentions and call alerts even when Quorvel is closed.',
  on: 'This device will receive notifications while Quorvel is closed.',
} as const;

/** Notifications for as long as the client is closed. Only browsers on secure pages have them. */
export function WebPushRow() {
  const [status, setStatus] = useState<WebPushStatus>('unsupported');
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState('');
  useEffect(() => {
    let isShown = true;
    void webPushStatus().then(found => isShown && setStatus(found));
    return () => {
      isShown = false;
    };
  }, []);
  if (status === 'unsupported' || status === 'unavailable') return null;

  async function run(failure: string, action: () => Promise<unknown>) {
    setBusy(true);
    setMessage('');
    try {
      await action();
      setStatus(await webPushStatus());
    } catch {
      setMessage(failure);
    }
    setBusy(false);
  }
  const sendTest = async () => {
    const { sent, subscriptions, error } = await api.sendPushTest();
    setMessage(
      error ??
        `Sent to ${sent} of ${subscriptions} device(s). If nothing appears, check your system notification settings (Focus assist / Do Not Disturb).`,
    );
  };
  return (
    <section>
      <h3 className="heading">Phone & browser notifications</h3>
      <p className="hint">{PUSH_STATUS_TEXTS[status]}</p>
      <div className="row">
        {status === 'off' && (
          <Button
            disabled={busy}
            onClick={() => run('Could not turn notifications on. Try again.', enableWebPush)}
          >
            Enable notifications
          </Button>
        )}
        {status === 'on' && (
          <>
            <Button disabled={busy} onClick={() => run('Could not send the test.', sendTest)}>
              Send test
            </Button>
            <Button
              kind="quiet"
              disabled={busy}
              onClick={() => run('Could not turn notifications off.', disableWebPush)}
            >
              Turn off
            </Button>
          </>
        )}
      </div>
      {message && (
        <p className="hint" role="status">
          {message}
        </p>
      )}
    </section>
  );
}
