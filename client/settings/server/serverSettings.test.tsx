// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import { addOtherPerson, delayRequests } from '#core/testing/page.ts';
import { click, fill, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

/**
 * A function, called inside a test to get the server that belongs to it.
 */
const server = openPageForEach('maya');

async function pickIcon(): Promise<void> {
  const input = document.querySelector<HTMLInputElement>('input[type=file]');
  // The `files` property accepts only a `FileList`, which can't be built from an array directly,
  // so the property is redefined on this one element.
  Object.defineProperty(input, 'files', { value: [new File(['pixels'], 'door.png')] });
  // React listens for events at the root of the page, so the event has to bubble to reach the
  // handler.
  input?.dispatchEvent(new Event('change', { bubbles: true }));
  await waitForText('Adjust server icon');
}

// Each `act` runs while the request to save is held back, and `closings` is how often the settings
// should then ask to be closed.
test.each([
  { next: 'waits', act: async () => undefined, closings: 1 },
  { next: 'opens another page', act: () => click('Channels & Categories'), closings: 0 },
  { next: 'crops an icon', act: pickIcon, closings: 0 },
])(
  'saving a server’s name closes the settings only if the user does nothing else in the meantime (here, the user $next)',
  async step => {
    const { useServers } = await import('#core/servers/servers.ts');
    const { default: ServerSettingsDialog } = await import('./ServerSettingsDialog.tsx');
    const { id } = await useServers.getState().create('House', '#ff8552');
    // Set up only after the server has been created, as its address contains the new ID.
    const { sent, release } = delayRequests(`/api/servers/${id}`);
    const onClose = vi.fn();
    render(() => <ServerSettingsDialog serverId={id} onClose={onClose} />);
    await fill('Server name', 'Home');
    await click('Save changes');
    // Makes sure that the save is under way before the user does anything else.
    await vi.waitFor(() => expect(sent).toHaveBeenCalled());
    await step.act();
    release();
    await vi.waitFor(() => expect(useServers.getState().servers[0]?.name).toBe('Home'));
    // Returns to the form from whichever page is open, to check that it isn't stuck in its saving
    // state. This works even in the case that closes the settings, because `onClose` is a mock and
    // leaves the dialog on the page.
    await click('Overview');
    await waitForText('Server name');
    expect(getScreenText()).not.toContain('Saving…');
    expect(onClose).toHaveBeenCalledTimes(step.closings);
  },
);

// Sam owns the server and Maya joins it, so her access to the roles page depends on what Sam
// grants to the role.
test('if the user loses the permission for the open page, the overview opens and says who can change the settings', async () => {
  const { useServers } = await import('#core/servers/servers.ts');
  const { reloadLists } = await import('#core/servers/serverLists.ts');
  const { default: ServerSettingsDialog } = await import('./ServerSettingsDialog.tsx');
  const sam = await addOtherPerson(server(), 'sam');
  const { body: porch } = await sam.request('POST', '/api/servers', { name: 'Porch', iconColor: '#ff8552' });
  const path = `/api/servers/${porch.id}`;
  const [member] = (await sam.request('GET', `${path}/roles`)).body;
  const grant = (permissions: number) => sam.request('PATCH', `${path}/roles/${member.id}`, { permissions });
  // Each permission is one bit, so adding its power of two grants it, provided that the role
  // doesn't have it yet. With a number of 5, adding bit 4 would give 5 + 16 = 21.
  await grant(member.permissions + 2 ** Permission.ManageRoles);
  await useServers.getState().join((await sam.request('POST', `${path}/invites`)).body.code);
  render(() => <ServerSettingsDialog serverId={porch.id} onClose={() => undefined} />);
  await click('Roles');
  await waitForText('Create Role');
  // Writes back the original number, which takes the permission away while the roles page is open.
  await grant(member.permissions);
  await reloadLists(porch.id, 'members');
  await waitForText('Only the owner or admins can change these settings.');
});
