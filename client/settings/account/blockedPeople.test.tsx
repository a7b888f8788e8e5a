// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addNeighbour, closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { leave, onScreen, press, see, show } from '#core/testing/screen.ts';

test('keeps a person in the list if unblocking fails, and shows the reason', async () => {
  const server = await openPageOf('maya');
  const { id } = await addNeighbour(server, 'theo');
  const { block } = await import('#core/people/blocks.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  await startHub();
  await block(id);
  const request = intercept(`/api/blocks/${id}`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  show((await import('./BlockedPeople.tsx')).BlockedPeople);
  await press('Unblock theo');
  await see('The cellar is flooded.');
  request.mockImplementation(send => send());
  await press('Unblock theo');
  await see("You haven't blocked anyone.");
  expect(onScreen()).not.toContain('The cellar is flooded.');

  leave();
  await closePage(server);
});
