import type { Page, WebSocketRoute } from 'playwright-core';
import { mediaLine } from './mediaLine.ts';

const PORTAL = '<!doctype html><title>Free Wi-Fi</title><h1>Welcome aboard!</h1>';

/** The cable between a page and everybody else. Put in before the person signs in. */
export async function putCableIn(page: Page) {
  let isPlugged = true;
  let isPortal = false;
  let isDeaf = false;
  const asked: string[] = [];
  /** While nothing gets through: ends when it does again. */
  let silence: Promise<void> | null = null;
  let endSilence: () => void = () => undefined;
  const media = mediaLine();
  const sockets = new Set<WebSocketRoute>();

  /** Messages arrive in order, however long one is held up. */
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
  // A page that has loaded may hold the browser's own kind of socket, which no cable reaches.
  await page.reload();
  const pull = async () => {
    isPlugged = false;
    for (const socket of sockets) await socket.close();
  };
  return {
    /** The server is gone, and the page knows it. What pages send each other still arrives. */
    pull,
    /** As in trains and hotels: until somebody signs in there, a portal answers everything with a page of its own. */
    async openPortal() {
      isPortal = true;
      await pull();
    },
    /** The paths that the page has asked for since this was called last. */
    takeAsked: () => asked.splice(0),
    /** The server still hears the page, which no longer hears the server. */
    deafen() {
      isDeaf = true;
    },
    /** Nothing gets through, to the server or to others, and nobody is told. */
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
