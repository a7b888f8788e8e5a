// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addNeighbour, intercept } from '#core/testing/page.ts';
import { eachOnPageOf, onScreen, press, see, show } from '#core/testing/screen.ts';

const server = eachOnPageOf('maya');

test('keeps a member in the list if removing fails, and shows the reason beside the button', async () => {
  await addNeighbour(server(), 'sam');
  const { serverList, useServers } = await import('#core/servers/servers.ts');
  const { reloadLists, useServerLists } = await import('#core/servers/serverLists.ts');
  await serverList.reload();
  const serverId = useServers.getState().servers.find(({ name }) => name === 'Neighbours')?.id ?? '';
  await reloadLists(serverId, 'members');
  const sam = useServerLists.getState().byServer[serverId]?.members?.find(({ isOwner }) => !isOwner);
  const request = intercept(`/api/users/${sam?.id}/kick`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  const { MembersPage } = await import('./MembersPage.tsx');
  show(() => <MembersPage serverId={serverId} />);
  await press('Remove sam');
  await press('Remove');
  await see('The cellar is flooded.');
  request.mockImplementation(send => send());
  await press('Remove');
  await see('Members · 1');
  expect(onScreen()).not.toContain('@sam');
});
