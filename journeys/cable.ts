import type { Page, WebSocketRoute } from 'playwright-core';

/** The cable between a page and the server. Put in before the person signs in. */
export async function putCableIn(page: Page) {
  let isPlugged = true;
  let isDeaf = false;
  const sockets = new Set<WebSocketRoute>();
  await page.route(/\/(api|hubs)\//, route => (isPlugged ? route.continue() : route.abort()));
  await page.routeWebSocket(/\/hubs\//, socket => {
    if (!isPlugged) return void socket.close();
    const server = socket.connectToServer();
    server.onMessage(said => isDeaf || socket.send(said));
    sockets.add(socket).add(server);
  });
  // A page that has loaded may hold the browser's own kind of socket, which no cable reaches.
  await page.reload();
  return {
    async pull() {
      isPlugged = false;
      for (const socket of sockets) await socket.close();
    },
    /** The server still hears the page, which no longer hears the server. */
    deafen() {
      isDeaf = true;
    },
    plugIn() {
      isPlugged = true;
      isDeaf = false;
    },
  };
}
