import { vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { getNewestCode, inviteFriend, type Person } from '../../../localserver/testPerson.ts';

/** For tests of stores and requests: opens client pages at the address of a running server. */

declare const happyDOM: { setURL(url: string): void };

/** Functions that stop the timers and window listeners of all open pages. */
const stops: (() => void)[] = [];

function trackTimersAndListeners(): void {
  for (const name of ['setTimeout', 'setInterval'] as const) {
    const start = globalThis[name];
    vi.stubGlobal(name, (run: () => void, ms?: number, ...args: unknown[]) => {
      const timer = start(run, ms, ...args);
      stops.push(() => clearTimeout(timer));
      return timer;
    });
  }
  const listen = window.addEventListener;
  vi.stubGlobal('addEventListener', (...args: Parameters<typeof listen>) => {
    listen(...args);
    stops.push(() => window.removeEventListener(...args));
  });
}

/**
 * Opens a page: modules that are imported after this call start from scratch, while the browser's storage stays. So import
 * stores afterwards, with `await import`. Another call opens a second window of the same browser.
 */
export function openPage(server: Pick<LocalServer, 'origin'>): void {
  happyDOM.setURL(server.origin);
  vi.resetModules();
  trackTimersAndListeners();
}

/** Registers a person and signs them in on the newest page. The first person on a server needs no invite code. */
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

/** Starts a server and opens the page of its first user. `closePage` ends both. */
export async function openPageOf(userName: string): Promise<LocalServer> {
  const server = await startLocalServer();
  openPage(server);
  await signUp(server, userName);
  return server;
}

/**
 * Adds another person with their own connection. They share a server with the page's user, so the
 * two can message each other.
 */
export async function addOtherPerson(server: LocalServer, userName: string): Promise<Person> {
  const { api } = await import('../requests/api.ts');
  const person = await inviteFriend(server, userName, (await api.createInvite()).code);
  const { id } = await api.createServer('Neighbours', '#3f8f6a');
  const { code } = await api.createServerInvite(id);
  await person.request('POST', '/api/servers/join', { code });
  return person;
}

/** Closes the page and its server. Stops the page's timers, listeners and connection, and resets storage and mocks. */
export async function closePage(server: LocalServer): Promise<void> {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  globalThis.quorvel = undefined;
  const { stopHub } = await import('../hub/chatHub.ts');
  await stopHub();
  vi.restoreAllMocks();
  // Without this, the page's stores would continue in the next test, and write to the storage there.
  for (const end of stops.splice(0)) end();
  localStorage.clear();
  await server.close();
}

/** Changes how long the page's timers wait, in milliseconds. Ends with `vi.unstubAllGlobals`. */
export function changeTimeouts(change: (ms: number) => number): void {
  const start = globalThis.setTimeout;
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0, ...args: unknown[]) =>
    start(run, change(ms), ...args),
  );
}

/**
 * Handles the page's requests to one path. `answer` can get the server's response with `send` and delay it, or return its
 * own. Ends with `vi.unstubAllGlobals`.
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

/** Delays all requests to a path until `release` is called. `sent` is the mock that receives them. */
export function delayRequests(path: string) {
  let release: () => void = () => undefined;
  const isReleased = new Promise<void>(resolve => {
    release = resolve;
  });
  return { sent: intercept(path, send => isReleased.then(send)), release };
}
