// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addOtherPerson, closePage, delayRequests, intercept, openPageOf } from '#core/testing/page.ts';
import { click, fill, findField, render, unmount } from '#core/testing/screen.ts';
import type { LocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
beforeEach(async () => {
  server = await openPageOf('maya');
});
afterEach(() => closePage(server));

test('a message whose card was closed is still sent, and opens no conversation', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { useNavigation } = await import('#core/navigation/navigation.ts');
  const { closeDialog, openDialog } = await import('#core/navigation/screens.ts');
  const { default: QuickMessage } = await import('./QuickMessage.tsx');
  const sam = await addOtherPerson(server, 'sam');
  // Opening the conversation beforehand gives the id under which the history is read later. It has
  // to come before the intercept below, which would otherwise catch this request too.
  const { id, user: person } = await api.openDm(sam.id);
  const onSent = vi.fn();
  openDialog('profileCard', { person });
  // Starts from a channel outside the home view, so that the last check can tell whether sending
  // has navigated anywhere.
  useNavigation.setState({ homeView: false, selectedChannelId: 'kitchen' });

  render(() => <QuickMessage person={person} onSent={onSent} />);
  await fill('Message sam', 'Soup is ready');
  // Closes the card while its request is held, and only then lets the request go on. This puts the
  // unmount between the submit and the answer.
  intercept('/api/dms', async send => {
    closeDialog('profileCard');
    unmount();
    return send();
  });
  await click('Send message to sam');
  // Posting isn't awaited by the card, so the history is polled until the message is there. The
  // checks below would prove little before that.
  await vi.waitFor(async () => expect(await api.dmHistory(id)).toMatchObject([{ content: 'Soup is ready' }]));
  expect(onSent).not.toHaveBeenCalled();
  expect([useNavigation.getState().homeView, useSocial.getState().activeId]).toEqual([false, null]);
});

test('text typed on a reopened card stays there while the previous message is sent', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { default: QuickMessage } = await import('./QuickMessage.tsx');
  const sam = await addOtherPerson(server, 'sam');
  const { id, user: person } = await api.openDm(sam.id);
  // Set up after the conversation was opened above: that awaited call uses the same kind of
  // request and would wait for a release that comes only later.
  const { sent, release } = delayRequests('/api/dms');
  const card = () => <QuickMessage person={person} onSent={() => undefined} />;
  render(card);
  await fill('Message sam', 'Soup is ready');
  await click('Send message to sam');
  // The first message must be on its way before the card is rendered again, or the test would not
  // cover typing during a request.
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  render(card);
  expect((await findField('Message sam')).value).toBe('');
  await fill('Message sam', 'Bring a bowl');
  release();
  await vi.waitFor(async () => expect(await api.dmHistory(id)).toMatchObject([{ content: 'Soup is ready' }]));
  // Checked after the first message has arrived, when a late change to the field by the earlier
  // submit would show.
  expect((await findField('Message sam')).value).toBe('Bring a bowl');
});
