// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { addOtherPerson, intercept } from '#core/testing/page.ts';
import { click, openPageForEach, render, unmount } from '#core/testing/screen.ts';

const server = openPageForEach('maya');

test('reports a failed block even after the menu has closed', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { useToastMessage } = await import('#core/notifications/toastMessage.ts');
  const { default: MemberMenu } = await import('./MemberMenu.tsx');
  const sam = await addOtherPerson(server(), 'sam');
  const { user: person } = await api.openDm(sam.id);
  // Stays undefined until the block request has been made, so it also tells the test that the
  // request is under way.
  let fail: (() => void) | undefined;
  intercept(
    `/api/blocks/${sam.id}`,
    () =>
      new Promise((_, reject) => {
        // Browsers reject `fetch` with a TypeError when the network fails, so this imitates an
        // unreachable server rather than an error response.
        fail = () => reject(new TypeError('Failed to fetch'));
      }),
  );
  render(() => <MemberMenu x={1} y={1} person={person} onClose={() => undefined} />);
  await click('Block');
  await vi.waitFor(() => expect(fail).toBeDefined());
  // The order is the point of the test: the menu goes away while the request is pending, and only
  // then does the request fail.
  unmount();
  fail?.();
  await vi.waitFor(() =>
    expect(useToastMessage.getState().message).toEqual({
      title: 'Could not block this person.',
      text: 'Cannot reach the Quorvel server.',
    }),
  );
});
