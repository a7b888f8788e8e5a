import nodeConsole from 'node:console';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
// Tests may fake the page's clock, but this connection needs real time.
import { setTimeout as wait } from 'node:timers/promises';
import { vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';

/** The connection works, delays everything, loses the server's responses, or is cut, which both ends notice. */
type Condition = 'fine' | 'hanging' | 'deaf' | 'cut';

export type FaultyConnection = Awaited<ReturnType<typeof createFaultyConnection>>;

/**
 * A connection between a page and its server, with the faults of real ones. Open the page at its `origin`. Close the page
 * first, and then the connection.
 */
export async function createFaultyConnection(server: Pick<LocalServer, 'origin'>) {
  // The simulated browser prints every broken request, even if the test has silenced its own console.
  vi.spyOn(nodeConsole, 'error').mockReturnValue();
  let condition: Condition = 'fine';
  let delay = () => 0;
  let mended = Promise.resolve();
  let endFault: () => void = () => undefined;
  const sockets = new Set<Socket>();
  /** Connections that have lost data must not continue. Not even data that is on its way when they close may arrive. */
  const spoiled = new Set<Socket>();

  /** Delivers all chunks in order, even if each has a different delay. */
  function forward(from: Socket, to: Socket, isAnswer: boolean): void {
    let last: Promise<unknown> = Promise.resolve();
    sockets.add(from);
    from.on('data', piece => {
      const ms = delay();
      last = last.then(async () => {
        if (ms > 0) await wait(ms);
        if (condition === 'hanging') await mended;
        if (isAnswer && condition === 'deaf') spoiled.add(from);
        if (!spoiled.has(from)) to.write(piece);
      });
    });
    from.on('error', () => from.destroy());
    from.on('close', () => {
      sockets.delete(from);
      void last.then(() => to.end());
    });
  }

  const proxy = createServer(page => {
    if (condition === 'cut') return void page.destroy();
    const toServer = connect(Number(new URL(server.origin).port), 'localhost');
    forward(page, toServer, false);
    forward(toServer, page, true);
  });
  await new Promise<void>(listening => proxy.listen(0, listening));

  function setCondition(next: Condition): void {
    for (const socket of next === 'cut' ? sockets : spoiled) socket.destroy();
    condition = next;
    endFault();
    if (next === 'hanging')
      mended = new Promise(resolve => {
        endFault = resolve;
      });
  }
  return {
    origin: `http://localhost:${(proxy.address() as AddressInfo).port}`,
    /** Nothing arrives, and neither end notices. Everything that was sent in the meantime arrives after `mend`. */
    hang: () => setCondition('hanging'),
    /** The server receives and handles requests, but its responses are lost. */
    loseAnswers: () => setCondition('deaf'),
    /** All connections end, and new ones fail. */
    cut: () => setCondition('cut'),
    mend: () => setCondition('fine'),
    /** Sets the delay in milliseconds. `ms` is called again for each chunk of data. */
    delayBy(ms: () => number) {
      delay = ms;
    },
    close(): Promise<void> {
      setCondition('cut');
      return new Promise(closed => proxy.close(() => closed()));
    },
  };
}
