// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addOtherPerson, intercept } from '#core/testing/page.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

const server = openPageForEach('maya');

test('keeps a member in the list if removing them fails, and shows the reason', async () => {
  await addOtherPerson(server(), 'sam');
  const { serverList, useServers } = await import('#core/servers/servers.ts');
  const { reloadLists, useServerLists } = await import('#core/servers/serverLists.ts');
  await serverList.reload();
  const serverId = useServers.getState().servers.find(({ name }) => name === 'Neighbours')?.id ?? '';
  await reloadLists(serverId, 'members');
  // The server has two members here, so the one who isn't the owner is sam.
  const sam = useServerLists.getState().byServer[serverId]?.members?.find(({ isOwner }) => !isOwner);
  // Answers without calling `send`, so the kick never reaches the server and sam stays a member.
  const request = intercept(`/api/users/${sam?.id}/kick`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  const { MembersPage } = await import('./MembersPage.tsx');
  render(() => <MembersPage serverId={serverId} />);
  await click('Remove sam');
  // The first press matched the row button's label and opened the question. This one confirms it.
  await click('Remove');
  await waitForText('The cellar is flooded.');
  // Lets the request through from now on. The question is still open after the failure, so a
  // single press tries again.
  request.mockImplementation(send => send());
  await click('Remove');
  // The count drops only once the reloaded list has arrived without sam.
  await waitForText('Members · 1');
  expect(getScreenText()).not.toContain('@sam');
});
