// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept, openPage } from '#core/testing/page.ts';
import { renderHook } from '#core/testing/renderHook.ts';

test('removes a room link from the address immediately, and follows it once when the user is signed in', async () => {
  // The capture rebuilds the address from path and hash alone, so `push` disappears together with
  // `room`. `%2F` is decoded, which is why the request below carries `la/mp`.
  openPage({ origin: 'https://quorvel.example/porch?room=la%2Fmp&push=%7B%7D#sofa' });
  const { capturePendingLinks, usePendingLinks } = await import('./pendingLinks.ts');
  capturePendingLinks();
  expect(location.href).toBe('https://quorvel.example/porch#sofa');

  const asked = vi.fn();
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (url.includes('join-link')) asked(body);
    return Response.json({ ownerId: 'maya', ownerName: 'Maya' });
  });
  await import('./followRoomLink.ts');
  const { useDenVisit } = await import('#core/navigation/denVisit.ts');
  // Each call mounts the hook anew, runs its effect and unmounts it, like a separate visit.
  const enter = (isIn: boolean) => renderHook(() => usePendingLinks(isIn)).unmount();
  // While signed out, the effect returns before it reads storage, so the token survives. The
  // second call consumes it, and the third finds nothing, hence a single request.
  enter(false);
  enter(true);
  await vi.waitFor(() => expect(useDenVisit.getState().open).toEqual({ id: 'maya', name: 'Maya' }));
  enter(true);
  expect(asked.mock.calls).toEqual([['{"token":"la/mp"}']]);

  // A user who has moved on in the meantime stays where they are.
  const { useNavigation } = await import('#core/navigation/navigation.ts');
  const { useToastMessage } = await import('#core/notifications/toastMessage.ts');
  useDenVisit.getState().close();
  sessionStorage.setItem('quorvel:pendingRoomLink', 'lamp');
  // Runs inside the stubbed `fetch`, so the user opens a channel while the join request is still
  // under way. The friendship is still announced, but the den must stay closed.
  asked.mockImplementationOnce(() => useNavigation.getState().showChannel('kitchen'));
  enter(true);
  await vi.waitFor(() =>
    expect(useToastMessage.getState().message?.title).toBe('You are now friends with Maya'),
  );
  expect(useDenVisit.getState().open).toBeNull();

  // For a link that no longer works, an alert shows the server's error message.
  vi.stubGlobal('alert', vi.fn());
  intercept('/api/dens/join-link', async () =>
    Response.json({ error: 'This link has ended.' }, { status: 400 }),
  );
  // Written straight to storage, which skips the capture and tests only the following.
  sessionStorage.setItem('quorvel:pendingRoomLink', 'old');
  enter(true);
  await vi.waitFor(() => expect(alert).toHaveBeenCalledWith('This link has ended.'));
});

test('a film link opens its title once, and not again at the next sign-in', async () => {
  openPage({ origin: 'https://quorvel.example/?watch=title/movie/603' });
  const { capturePendingLinks, usePendingLinks } = await import('./pendingLinks.ts');
  const { useWatchTarget } = await import('#core/navigation/watchTarget.ts');
  // The first round takes `watch` out of the address and consumes the stored value. The second
  // therefore finds neither, and the closed title stays closed.
  const enter = () => {
    capturePendingLinks();
    renderHook(() => usePendingLinks(true)).unmount();
  };
  enter();
  expect(location.href).toBe('https://quorvel.example/');
  expect(useWatchTarget.getState().target).toEqual({ type: 'title', kind: 'movie', id: 603 });
  useWatchTarget.getState().close();
  enter();
  expect(useWatchTarget.getState().target).toBeNull();
});
