import { vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { getNewestCode, inviteFriend, type Person } from '../../../localserver/testPerson.ts';

/** What the tests of stores and requests share: a client page at the address of a running server. */

declare const happyDOM: { setURL(url: string): void };

/** What ends the timers and the window's listeners of the pages that are open. */
const ends: (() => void)[] = [];

/** Notes them as they begin. */
function watchBegun(): void {
  for (const name of ['setTimeout', 'setInterval'] as const) {
    const begin = globalThis[name];
    vi.stubGlobal(name, (run: () => void, ms?: number, ...args: unknown[]) => {
      const timer = begin(run, ms, ...args);
      ends.push(() => clearTimeout(timer));
      return timer;
    });
  }
  const listen = window.addEventListener;
  vi.stubGlobal('addEventListener', (...args: Parameters<typeof listen>) => {
    listen(...args);
    ends.push(() => window.removeEventListener(...args));
  });
}

/**
 * Opens a page: whatever is imported after this is evaluated anew, while the browser's storage stays. So import stores after
 * it, by `await import`. Called again, it opens a second window of the same browser.
 */
export function openPage(server: Pick<LocalServer, 'origin'>): void {
  happyDOM.setURL(server.origin);
  vi.resetModules();
  watchBegun();
}

/** Registers a person and signs them in on the page opened last. The server's first person needs no invite code. */
export async function signUp(server: LocalServer, userName: string, inviteCode = ''): Promise<void> {
  const { useAuth } = await import('../session/auth.ts');
  const { register, verifyRegistration } = useAuth.getState();
  const registered = await register({
    inviteCode,
    userName,
    password: 'porch-light',
    displayName: userName,
    email: `${userName}@example.org`,
    note: '',
    website: '',
  });
  if (registered.ok) await verifyRegistration(registered.pendingToken, getNewestCode(server));
  const { status, error } = useAuth.getState();
  if (status !== 'authenticated') throw new Error(`${userName} is not signed in: ${error ?? 'not admitted'}`);
}

/** Starts a server, and opens the page of its first person. Both end with `closePage`. */
export async function openPageOf(userName: string): Promise<LocalServer> {
  const server = await startLocalServer();
  openPage(server);
  await signUp(server, userName);
  return server;
}

/** Somebody new, at a client of their own, in a server with the page's user: so each may write to the other. */
export async function addOtherPerson(server: LocalServer, userName: string): Promise<Person> {
  const { api } = await import('../requests/api.ts');
  const neighbour = await inviteFriend(server, userName, (await api.createInvite()).code);
  const { id } = await api.createServer('Neighbours', '#3f8f6a');
  const { code } = await api.createServerInvite(id);
  await neighbour.request('POST', '/api/servers/join', { code });
  return neighbour;
}

/** Ends the page with all that it has begun, its connection, its storage and all that was faked for it, and its server. */
export async function closePage(server: LocalServer): Promise<void> {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  globalThis.quorvel = undefined;
  const { stopHub } = await import('../hub/chatHub.ts');
  await stopHub();
  vi.restoreAllMocks();
  // Its stores would go on in the next test, and write into the storage of that.
  for (const end of ends.splice(0)) end();
  localStorage.clear();
  await server.close();
}

/** Changes how long the page waits, in milliseconds. Ends with `vi.unstubAllGlobals`. */
export function changeTimeouts(change: (ms: number) => number): void {
  const begin = globalThis.setTimeout;
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0, ...args: unknown[]) =>
    begin(run, change(ms), ...args),
  );
}

/**
 * Stands between the page and the server for one path. `answer` may ask the server with `send`, hold its answer back,
 * or give one of its own. Ends with `vi.unstubAllGlobals`.
 */
export function intercept(path: string, answer: (send: () => Promise<Response>) => Promise<Response>) {
  const next = globalThis.fetch;
  const intercepted = vi.fn(answer);
  vi.stubGlobal('fetch', (url: string, options?: RequestInit) => {
    const send = () => next(url, options);
    return new URL(url).pathname === path ? intercepted(send) : send();
  });
  return intercepted;
}

/** Keeps all that is sent to a path from the server until `release` is called. `sent` is what has seen it. */
export function delayRequests(path: string) {
  let release: () => void = () => undefined;
  const isLetGo = new Promise<void>(resolve => {
    release = resolve;
  });
  return { sent: intercept(path, send => isLetGo.then(send)), release };
}
