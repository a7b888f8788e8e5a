// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { closePage, delayRequests, openPage, signUp } from '#core/testing/page.ts';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { startLocalServer } from '../../../../localserver/server.ts';

test('when the deletion of a role finishes late, another role that was opened in the meantime stays open', async () => {
  const server = await startLocalServer();
  openPage(server);
  await signUp(server, 'maya');
  const { api } = await import('#core/requests/api.ts');
  const { id } = await api.createServer('Kitchen', '#3f8f6a');
  const role = { color: '#3f8f6a', permissions: 0 };
  const cook = await api.createRole(id, { ...role, name: 'Cook' });
  await api.createRole(id, { ...role, name: 'Gardener' });
  const { RolesPanel } = await import('./RolesPanel.tsx');
  render(() => <RolesPanel serverId={id} />);

  // Holds back the requests to this role's address until `release` is called, which leaves time to
  // open the other role.
  const { sent, release } = delayRequests(`/api/servers/${id}/roles/${cook.id}`);
  // The text of the row's button run together: the name, the member count of 0 and the icon.
  await click('Cook0 👤');
  await click('Delete role');
  // The first click only opens the question; this one confirms it.
  await click('Delete role');
  // Going back before the request was sent wouldn't test a deletion that finishes late.
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  await click('Back');
  await click('Gardener0 👤');
  await waitForText('Edit Role — Gardener');
  release();
  // Asks the server itself, as the screen shows the other role's editor and not the list.
  await expect.poll(async () => (await api.serverRoles(id)).map(({ name }) => name)).not.toContain('Cook');
  // The deleted role's editor still reloads the lists and calls `onBack` after the response.
  // Nothing on the screen shows when that has happened, so without this pause the check could pass
  // too early.
  await new Promise(resolve => setTimeout(resolve, 300));
  expect(getScreenText()).toContain('Edit Role — Gardener');
  unmount();
  await closePage(server);
});

test('opens a new role, even after someone else has deleted the one that was open', async () => {
  const server = await startLocalServer();
  openPage(server);
  await signUp(server, 'maya');
  const { api } = await import('#core/requests/api.ts');
  const { reloadLists } = await import('#core/servers/serverLists.ts');
  const { id } = await api.createServer('Kitchen', '#3f8f6a');
  const cook = await api.createRole(id, { color: '#3f8f6a', permissions: 0, name: 'Cook' });
  const { RolesPanel } = await import('./RolesPanel.tsx');
  render(() => <RolesPanel serverId={id} />);

  await click('Cook0 👤');
  await waitForText('Edit Role — Cook');
  // Deletes the role through the API and not through the editor, so `onBack` isn't called and the
  // panel keeps the old ID.
  await api.deleteRole(id, cook.id);
  // Takes the role out of the loaded list, which makes the panel show the list again.
  await reloadLists(id, 'roles');
  await click('Create Role');
  await waitForText('Start from a template');
  // The name and the description on the template's card, run together.
  await click('MemberStandard access — chat, react, join voice.');
  await waitForText('Edit Role — Member');
  unmount();
  await closePage(server);
});
