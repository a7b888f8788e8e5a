import { wait } from '../async.ts';
import { reloadApp } from '../platform/reloadApp.ts';

type Session = { readonly user: { readonly id: string } | null };

/**
 * All stores of a page belong to one user. When that user leaves or another one signs in, the page reloads. If the user or
 * the browser has blocked the reload at sign-out, it happens at the next sign-in.
 */
export function restartOnUserChange(session: {
  subscribe(listener: (state: Session) => void): () => void;
}): void {
  let lastUserId: string | undefined;
  let isUsed = false;
  session.subscribe(({ user }) => {
    if (user?.id === lastUserId) return;
    lastUserId = user?.id;
    if (isUsed) void restartPage();
    isUsed = true;
  });
}

async function restartPage(): Promise<void> {
  // Imported here, so that signing in doesn't wait for the download of the hub's client.
  const hubStopped = import('../hub/chatHub.ts').then(({ stopHub }) => stopHub()).catch(() => undefined);
  await Promise.race([hubStopped, wait(3_000)]);
  reloadApp();
}
