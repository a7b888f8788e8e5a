// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { click, fill, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';
import { getAdminCall } from '../../testing/adminCall.ts';

openPageForEach('maya');

// Deletes Attic, holds back the answer, opens Porch, then releases the answer. Attic's late
// `onClose` must leave the selection alone.
test('a deletion that finishes late does not close the server that was opened in the meantime', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { ServersTab } = await import('./ServersTab.tsx');
  const { id } = await api.createServer('Attic', '#ff8552');
  await api.createServer('Porch', '#3f8f6a');
  const run = await getAdminCall();
  render(() => <ServersTab run={run} initialSelected={id} />);
  await click('Delete server');
  await fill('Type Attic to confirm', 'Attic');
  // Stays undefined until the server has answered the deletion, so it also tells the test when to
  // go on.
  let answer: (() => void) | undefined;
  // Sends the real request first and withholds only its answer: Attic is already gone on the
  // server while the page still waits.
  intercept(`/api/admin/servers/${id}/delete`, async send => {
    const deleted = await send();
    return new Promise(resolve => {
      answer = () => resolve(deleted);
    });
  });
  // Clicks again on each try, since the submit button may not be ready at first.
  await vi.waitFor(() => {
    document.querySelector<HTMLButtonElement>('[role="alertdialog"] [type="submit"]')?.click();
    expect(answer).toBeDefined();
  });
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));
  await click('Open Porch');
  await waitForText('Owner @maya');
  answer?.();
  // Waiting for Attic to leave the screen proves that the late answer was handled. Checking
  // Porch's panel earlier could pass before anything had tried to close it.
  await vi.waitFor(() => expect(getScreenText()).not.toContain('Attic'));
  expect(document.querySelector('[aria-label="Server details for Porch"]')).not.toBeNull();
});
