// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { addOtherPerson } from '#core/testing/page.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

const server = openPageForEach('maya');

test('keeps visitors outside again when their visit has ended', async () => {
  const { default: DenEntryGate } = await import('./DenEntryGate.tsx');
  const { useAuth } = await import('#core/session/auth.ts');
  const priya = await addOtherPerson(server(), 'priya');
  // Listen before rendering, because the gate sends its request as soon as it is shown.
  const entryRequest = priya.next('DenEntryChanged');
  render(() => (
    <DenEntryGate ownerId={priya.id} ownerName="Priya" onClose={() => undefined}>
      Priya's lamp
    </DenEntryGate>
  ));
  const { id } = await entryRequest;
  await priya.hub.invoke('RespondDenEntry', id, true);
  await waitForText("Priya's lamp");
  // Priya blocks Maya, which ends the approved visit from the owner's side. Maya's page does
  // nothing itself and has to react to the server's message.
  await priya.request('POST', `/api/blocks/${useAuth.getState().user?.id}`);
  await waitForText('Ask again');
  expect(getScreenText()).not.toContain("Priya's lamp");
});

test('after reconnecting, no longer shows that an answer could not be sent', async () => {
  const { DenEntryRequests } = await import('./DenEntryRequests.tsx');
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  const priya = await addOtherPerson(server(), 'priya');
  const userId = useAuth.getState().user?.id ?? '';
  // The test sets the connection state by hand, so it can simulate a lost connection while the
  // real one stays open.
  useChat.setState({ connected: true });
  render(() => <DenEntryRequests userId={userId} />);
  const { id } = await priya.hub.invoke('RequestDenEntry', userId);
  await waitForText('wants to enter your room.');
  // Fails only the next call, which is the answer. Later calls reach the server again, including
  // the one that reloads the list.
  vi.spyOn(getHub(), 'invoke').mockRejectedValueOnce(new Error('The line broke.'));
  await click('Approve visit');
  await waitForText('Retry');

  useChat.setState({ connected: false });
  // Wait for the empty screen first. Otherwise the text expected after reconnecting could be left
  // over from before.
  await vi.waitFor(() => expect(getScreenText()).toBe(''));
  useChat.setState({ connected: true });
  await waitForText('wants to enter your room.');
  // With the only request gone, a leftover error message would be all that remains, and the screen
  // wouldn't be empty.
  await priya.hub.invoke('CancelDenEntry', id);
  await vi.waitFor(() => expect(getScreenText()).toBe(''));
});
