// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { Report } from '#contract/installation/reports.ts';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';
import { click, fill, render, unmount, waitForText } from '#core/testing/screen.ts';
import type { LocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
afterEach(async () => {
  unmount();
  await closePage(server);
});

test('keeps the report if the message is deleted in the meantime, and reports its author instead', async () => {
  server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const sam = await addOtherPerson(server, 'sam');
  const { id } = await api.openDm(sam.id);
  await sam.hub.invoke('SendDirectMessage', id, 'You cannot cook', null, null);
  const insult = (await api.dmHistory(id)).at(-1);
  const messageId = insult?.id ?? 0;
  const sent: Report[] = [];
  const { report } = api;
  vi.spyOn(api, 'report').mockImplementation(async what => {
    await report(what);
    sent.push(what);
  });

  const { default: ReportDialog } = await import('./ReportDialog.tsx');
  const author = { id: sam.id, userName: 'sam' };
  const target = { kind: 'dm', messageId, who: 'Sammy', author } as const;
  render(() => <ReportDialog target={target} onClose={() => undefined} />);
  await waitForText('Report this message from Sammy');
  document.querySelectorAll('input')[1]?.click();
  await fill('Anything else? (optional)', 'He said that I cannot cook');
  await sam.hub.invoke('DeleteDirectMessage', id, messageId);
  await click('Send report');
  await waitForText('Report @sam');
  await waitForText("That message has been deleted, so you're now reporting the person.");
  expect(sent).toEqual([]);
  await click('Send report');
  await waitForText('Report sent');
  expect(sent).toEqual([
    { kind: 'user', userId: sam.id, reason: 'harassment', note: 'He said that I cannot cook' },
  ]);
});
