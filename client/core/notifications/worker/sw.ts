import { createQueue, ignoreFailure } from '../../async.ts';
import { PUSH_NAV } from '../pushTarget.ts';
import { pushNotification } from './pushNotification.ts';

/**
 * The service worker. Shows pushes while no page is open, and opens the app when the user clicks one. It is built as a
 * separate script and caches nothing.
 */

type Lasting = { waitUntil(work: Promise<unknown>): void };
type Page = { readonly url: string; focus(): Promise<unknown>; postMessage(message: unknown): void };

/** The parts of a service worker's global scope that are used here. The compiler only knows the scope of a page. */
type WorkerScope = {
  readonly registration: ServiceWorkerRegistration;
  readonly clients: {
    claim(): Promise<void>;
    matchAll(options: {
      readonly type: 'window';
      readonly includeUncontrolled: boolean;
    }): Promise<readonly Page[]>;
    openWindow(url: string): Promise<unknown>;
  };
  skipWaiting(): Promise<void>;
  addEventListener(type: 'install' | 'activate', listener: (event: Lasting) => void): void;
  addEventListener(
    type: 'push',
    listener: (event: Lasting & { readonly data: { text(): string } | null }) => void,
  ): void;
  addEventListener(
    type: 'notificationclick',
    listener: (event: Lasting & { readonly notification: Notification }) => void,
  ): void;
};

const worker = globalThis as unknown as WorkerScope;

// A new version takes over immediately.
worker.addEventListener('install', event => event.waitUntil(worker.skipWaiting()));
worker.addEventListener('activate', event => event.waitUntil(worker.clients.claim()));

/** Every push must show something: some systems cancel a subscription after a silent push. */
async function show(payload: string | undefined): Promise<void> {
  const { title, options } = pushNotification(payload);
  await worker.registration.showNotification(title, options);
  await ignoreFailure(showBadge(), 'the open app shows the right number');
}

async function showBadge(): Promise<void> {
  const shown = await worker.registration.getNotifications();
  await navigator.setAppBadge?.(Math.max(1, shown.length));
}

/** True if a page is the app itself, and not a tab that only shows a picture or a file. */
const isApp = ({ url }: Page) => new URL(url).pathname === new URL(worker.registration.scope).pathname;

async function openTarget({ data }: Notification): Promise<void> {
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const page = pages.find(isApp);
  if (!page) {
    await worker.clients.openWindow(`./?push=${encodeURIComponent(JSON.stringify(data ?? {}))}`);
    return;
  }
  page.postMessage({ type: PUSH_NAV, data: data ?? {} });
  await page.focus();
}

// One at a time: Chromium loses a notification that is shown while the others are being counted.
const enqueue = createQueue();
worker.addEventListener('push', event => event.waitUntil(enqueue(() => show(event.data?.text()))));
worker.addEventListener('notificationclick', event => {
  event.notification.close();
  event.waitUntil(openTarget(event.notification));
});
