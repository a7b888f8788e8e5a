// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';

type Request = { readonly steal?: boolean; readonly signal?: AbortSignal };
type Waiting = { readonly start: () => void };

/** A browser lock that several windows share. */
function oneLock() {
  // Set while a window holds the lock. Calling it rejects that window's request, as a steal does
  // in a browser.
  let loseIt: (() => void) | null = null;
  const queue = new Set<Waiting>();
  const next = () => {
    const [first] = queue;
    if (loseIt || !first) return;
    queue.delete(first);
    first.start();
  };
  return {
    request: (_name: string, { steal, signal }: Request, hold: () => Promise<void>) =>
      new Promise<void>((resolve, reject) => {
        const lose = () => reject(new DOMException('Taken', 'AbortError'));
        const waiting = {
          start() {
            loseIt = lose;
            void hold().then(() => {
              resolve();
              // After a steal, this already belongs to the new holder, and the old one must not
              // clear it.
              if (loseIt === lose) loseIt = null;
              next();
            });
          },
        };
        // `delete` returns false once the request has started, so an abort rejects only a waiting
        // request. A holder ends through its own promise instead.
        signal?.addEventListener('abort', () => queue.delete(waiting) && lose());
        if (steal) {
          loseIt?.();
          waiting.start();
        } else {
          queue.add(waiting);
          next();
        }
      }),
  };
}

async function openWindow() {
  // Fresh modules give each "window" its own state and hub, while both share the page's events and
  // the lock.
  vi.resetModules();
  const hub = await import('../hub/chatHub.ts');
  return { ...(await import('./soundWindow.ts')), connect: hub.emitHubUp, lose: hub.emitHubLost };
}

test('plays sounds in the last used window after an outage, even if another one reconnects first', async () => {
  vi.spyOn(navigator, 'locks', 'get').mockReturnValue(oneLock() as unknown as LockManager);
  const used = await openWindow();
  const untouched = await openWindow();
  const sounding = () =>
    vi.waitFor(() => expect([used, untouched].map(one => one.isSoundWindow())).toEqual([true, false]));
  used.startSoundWindow();
  // Sent before the other window listens, so only `used` remembers a use while offline and steals
  // the lock when it connects.
  dispatchEvent(new Event('keydown'));
  untouched.startSoundWindow();
  untouched.connect();
  used.connect();
  await sounding();

  // `used` is sounding when it loses the connection, and remembers this for its reconnect.
  for (const one of [untouched, used]) one.lose();
  // Lets the released lock settle before the untouched window asks for it.
  await new Promise(resolve => setTimeout(resolve));
  untouched.connect();
  await vi.waitFor(() => expect(untouched.isSoundWindow()).toBe(true));
  used.connect();
  await sounding();
});
