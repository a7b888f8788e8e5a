import type { Page, WebSocketRoute } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter, message, openHouse, say } from './house.ts';

const house = openHouse();

/** The cable between a page and the server. Put in before the person signs in. */
async function putCableIn(page: Page) {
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

test('whoever loses the connection while writing loses no word, neither said nor heard', async () => {
  const sam = await house.visit();
  const cable = await putCableIn(sam);
  const [maya] = await Promise.all([house.enterAs('maya'), enter(sam, 'sam')]);

  await cable.pull();
  await say(sam, 'Did the lights go out for you too?');
  await sam.getByText('Cannot reach the Quorvel server.').waitFor();
  await say(maya, 'All bright here.');
  await message(maya, 'All bright here.').waitFor();

  // Meanwhile Sam looks elsewhere and comes back.
  await sam.getByRole('button', { name: 'bot-corner' }).click();
  await sam.getByRole('button', { name: 'the-sofa' }).click();
  const field = sam.getByLabel('Message #the-sofa');
  await expect.poll(() => field.inputValue()).toBe('Did the lights go out for you too?');

  cable.plugIn();
  await message(sam, 'All bright here.').waitFor();
  await sam.getByText('Cannot reach the Quorvel server.').waitFor({ state: 'detached' });
  await field.press('Enter');
  await message(maya, 'Did the lights go out for you too?').waitFor();
  expect(await field.inputValue()).toBe('');
});

test('what had arrived before the connection died is not sent again', async () => {
  const sam = await house.visit();
  const cable = await putCableIn(sam);
  const [maya] = await Promise.all([house.enterAs('maya'), enter(sam, 'sam')]);
  const field = sam.getByLabel('Message #the-sofa');

  cable.deafen();
  await say(sam, 'Did this one get through?');
  await message(maya, 'Did this one get through?').waitFor();
  await cable.pull();
  await expect.poll(() => field.inputValue()).toBe('Did this one get through?');

  cable.plugIn();
  await message(sam, 'Did this one get through?').waitFor();
  await expect.poll(() => field.inputValue()).toBe('');
});
