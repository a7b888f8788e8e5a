import type { Page, WebSocketRoute } from 'playwright-core';
import { createMediaRelay } from './mediaRelay.ts';

const PORTAL = '<!doctype html><title>Free Wi-Fi</title><h1>Welcome aboard!</h1>';

/** Puts a cable that a test can unplug between a page and the network. Call this before the person signs in. */
export async function addCable(page: Page) {
  let isPlugged = true;
  let isPortal = false;
  let isIncomingBlocked = false;
  const requests: string[] = [];
  /** Resolves when the connection is no longer frozen. Null if it isn't frozen. */
  let frozen: Promise<void> | null = null;
  let unfreeze: () => void = () => undefined;
  const media = createMediaRelay();
  const sockets = new Set<WebSocketRoute>();

  /** Forwards messages in their order, even if one of them is delayed. */
  function forward(from: WebSocketRoute, to: WebSocketRoute, canArrive = () => true) {
    let last = Promise.resolve();
    from.onMessage(sent => {
      last = last.then(async () => {
        const message = await media.replaceAddresses(sent.toString());
        await frozen;
        if (canArrive()) to.send(message);
      });
    });
  }

  await page.route(/\/(api|hubs)\//, async route => {
    const { pathname, search } = new URL(route.request().url());
    requests.push(pathname + search);
    await frozen;
    if (isPortal) await route.fulfill({ contentType: 'text/html', body: PORTAL });
    else await (isPlugged ? route.continue() : route.abort());
  });
  await page.routeWebSocket(/\/hubs\//, async socket => {
    await frozen;
    if (!isPlugged) return void socket.close();
    const server = socket.connectToServer();
    forward(socket, server);
    forward(server, socket, () => !isIncomingBlocked);
    sockets.add(socket).add(server);
  });
  // Reload, because a page that has already loaded may use the browser's own WebSocket, which can't be intercepted.
  await page.reload();
  const unplug = async () => {
    isPlugged = false;
    for (const socket of sockets) await socket.close();
  };
  return {
    /** Cuts the connection to the server, and the page notices it. Pages can still reach each other directly. */
    unplug,
    /** Answers every request with a sign-in page, as the Wi-Fi in trains and hotels does. */
    async openPortal() {
      isPortal = true;
      await unplug();
    },
    /** Returns the paths requested since the last call. */
    takeRequests: () => requests.splice(0),
    /** The server still receives what the page sends, but the page receives nothing. */
    blockIncoming() {
      isIncomingBlocked = true;
    },
    /** Nothing gets through, to the server or to other pages, and neither side notices it. */
    freeze() {
      media.cut();
      frozen = new Promise(resolve => {
        unfreeze = resolve;
      });
    },
    plugIn() {
      isPlugged = true;
      isPortal = false;
      isIncomingBlocked = false;
      media.restore();
      frozen = null;
      unfreeze();
    },
  };
}
