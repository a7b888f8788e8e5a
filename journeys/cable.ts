import type { Page, WebSocketRoute } from 'playwright-core';
import { mediaLine } from './mediaLine.ts';

const PORTAL = '<!doctype html><title>Free Wi-Fi</title><h1>Welcome aboard!</h1>';

/** Puts a cable between a page and the network that a test can unplug. Call this before the person signs in. */
export async function putCableIn(page: Page) {
  let isPlugged = true;
  let isPortal = false;
  let isDeaf = false;
  const asked: string[] = [];
  /** Resolves when messages get through again. Null while they do. */
  let silence: Promise<void> | null = null;
  let endSilence: () => void = () => undefined;
  const media = mediaLine();
  const sockets = new Set<WebSocketRoute>();

  /** Keeps messages in order, even if one of them is delayed. */
  function carry(from: WebSocketRoute, to: WebSocketRoute, arrives = () => true) {
    let last = Promise.resolve();
    from.onMessage(said => {
      last = last.then(async () => {
        const message = await media.over(said.toString());
        await silence;
        if (arrives()) to.send(message);
      });
    });
  }

  await page.route(/\/(api|hubs)\//, async route => {
    const { pathname, search } = new URL(route.request().url());
    asked.push(pathname + search);
    await silence;
    if (isPortal) await route.fulfill({ contentType: 'text/html', body: PORTAL });
    else await (isPlugged ? route.continue() : route.abort());
  });
  await page.routeWebSocket(/\/hubs\//, async socket => {
    await silence;
    if (!isPlugged) return void socket.close();
    const server = socket.connectToServer();
    carry(socket, server);
    carry(server, socket, () => !isDeaf);
    sockets.add(socket).add(server);
  });
  // A page that has already loaded may use the browser's own WebSocket, which can't be intercepted.
  await page.reload();
  const pull = async () => {
    isPlugged = false;
    for (const socket of sockets) await socket.close();
  };
  return {
    /** Cuts the connection to the server, and the page notices it. Pages can still reach each other directly. */
    pull,
    /** Answers every request with a sign-in page, as the Wi-Fi in trains and hotels does. */
    async openPortal() {
      isPortal = true;
      await pull();
    },
    /** Returns the paths requested since the last call. */
    takeAsked: () => asked.splice(0),
    /** The server still receives what the page sends, but the page receives nothing. */
    deafen() {
      isDeaf = true;
    },
    /** Nothing gets through, to the server or to other pages, and neither side notices it. */
    hush() {
      media.cut();
      silence = new Promise(resolve => {
        endSilence = resolve;
      });
    },
    plugIn() {
      isPlugged = true;
      isPortal = false;
      isDeaf = false;
      media.mend();
      silence = null;
      endSilence();
    },
  };
}
