// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { addNeighbour, intercept } from '#core/testing/page.ts';
import { eachOnPageOf, leave, press, show } from '#core/testing/screen.ts';

const server = eachOnPageOf('maya');

test('reports a failed block even after the menu has closed', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { useNews } = await import('#core/notifications/news.ts');
  const { default: MemberMenu } = await import('./MemberMenu.tsx');
  const sam = await addNeighbour(server(), 'sam');
  const { user: person } = await api.openDm(sam.id);
  let fail: (() => void) | undefined;
  intercept(
    `/api/blocks/${sam.id}`,
    () =>
      new Promise((_, reject) => {
        fail = () => reject(new TypeError('Failed to fetch'));
      }),
  );
  show(() => <MemberMenu x={1} y={1} person={person} onClose={() => undefined} />);
  await press('Block');
  await vi.waitFor(() => expect(fail).toBeDefined());
  leave();
  fail?.();
  await vi.waitFor(() =>
    expect(useNews.getState().news).toEqual({
      title: 'Blocking sam may have failed',
      text: 'Cannot reach the Quorvel server.',
    }),
  );
});
