// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { closePage, holdBack, openPage, signUp } from '#core/testing/page.ts';
import { leave, onScreen, press, see, show } from '#core/testing/screen.ts';
import { startLocalServer } from '../../../../localserver/server.ts';

test('a role that is deleted late does not close another one that was opened in the meantime', async () => {
  const server = await startLocalServer();
  openPage(server);
  await signUp(server, 'maya');
  const { api } = await import('#core/requests/api.ts');
  const { id } = await api.createServer('Kitchen', '#3f8f6a');
  const role = { color: '#3f8f6a', permissions: 0 };
  const cook = await api.createRole(id, { ...role, name: 'Cook' });
  await api.createRole(id, { ...role, name: 'Gardener' });
  const { RolesPanel } = await import('./RolesPanel.tsx');
  show(() => <RolesPanel serverId={id} canManageRoles />);

  const { sent, letGo } = holdBack(`/api/servers/${id}/roles/${cook.id}`);
  await press('Cook0 👤');
  await press('Delete role');
  await press('Delete role');
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  await press('Back');
  await press('Gardener0 👤');
  await see('Edit Role — Gardener');
  letGo();
  await expect.poll(async () => (await api.serverRoles(id)).map(({ name }) => name)).not.toContain('Cook');
  await new Promise(resolve => setTimeout(resolve, 300));
  expect(onScreen()).toContain('Edit Role — Gardener');
  leave();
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
  show(() => <RolesPanel serverId={id} canManageRoles />);

  await press('Cook0 👤');
  await see('Edit Role — Cook');
  await api.deleteRole(id, cook.id);
  await reloadLists(id, 'roles');
  await press('Create Role');
  await see('Start from a template');
  await press('MemberStandard access — chat, react, join voice.');
  await see('Edit Role — Member');
  leave();
  await closePage(server);
});
