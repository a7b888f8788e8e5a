// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addOtherPerson, closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';

test('keeps a blocked person in the list if unblocking fails, and shows the reason', async () => {
  const server = await openPageOf('maya');
  const { id } = await addOtherPerson(server, 'theo');
  const { block } = await import('#core/people/blocks.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  await startHub();
  await block(id);
  // The first attempt gets a 500 whose error text must reach the screen, not just the general
  // "Could not unblock them."
  const request = intercept(`/api/blocks/${id}`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  render((await import('./BlockedPeople.tsx')).BlockedPeople);
  await click('Unblock theo');
  await waitForText('The cellar is flooded.');
  // From now on the request goes through to the local server, so the second click really unblocks.
  request.mockImplementation(send => send());
  await click('Unblock theo');
  await waitForText("You haven't blocked anyone.");
  // The reason must leave the screen together with the person's row.
  expect(getScreenText()).not.toContain('The cellar is flooded.');

  unmount();
  await closePage(server);
});
