// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';
import { click, fill, render, unmount, waitForText } from '#core/testing/screen.ts';
import type { LocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
afterEach(async () => {
  // Unmounts first, so that no component is still on the screen when its page and server close.
  unmount();
  await closePage(server);
});

test('keeps the report and shows why it failed if the message was deleted in the meantime', async () => {
  server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const sam = await addOtherPerson(server, 'sam');
  const { id } = await api.openDm(sam.id);
  await sam.hub.invoke('SendDirectMessage', id, 'You cannot cook', null, null);
  // Takes the last message of the history, which is the one just sent. The 0 only satisfies the
  // type if the history is empty.
  const messageId = (await api.dmHistory(id)).at(-1)?.id ?? 0;

  const { default: ReportDialog } = await import('./ReportDialog.tsx');
  const target = { kind: 'dm', messageId, who: 'Sammy' } as const;
  render(() => <ReportDialog target={target} onClose={() => undefined} />);
  await waitForText('Report this message from Sammy');
  // Picks the second option, because the send button is disabled without a reason.
  document.querySelectorAll('input')[1]?.click();
  await fill('Anything else? (optional)', 'He said that I cannot cook');
  // Deletes the message while the form is already filled in, so that only sending can reveal it.
  await sam.hub.invoke('DeleteDirectMessage', id, messageId);
  await click('Send report');
  await waitForText('That message was deleted.');
  // The note survives because a failed request never sets `isSent`, and the form stays mounted.
  expect(document.querySelector('textarea')?.value).toBe('He said that I cannot cook');
});
