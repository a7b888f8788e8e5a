import nodeConsole from 'node:console';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
// Tests fake the page's clock; a line keeps its own.
import { setTimeout as wait } from 'node:timers/promises';
import { vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';

/** What a line does: carries all, holds all back, loses the server's answers, or is away, which both ends are told. */
type Condition = 'fine' | 'hanging' | 'deaf' | 'cut';

export type FaultyConnection = Awaited<ReturnType<typeof createFaultyConnection>>;

/**
 * The line between a page and its server, with the faults that lines have. Open the page at its `origin`, and close it
 * after the page.
 */
export async function createFaultyConnection(server: Pick<LocalServer, 'origin'>) {
  // The imitated browser prints every request that breaks, past the test's own console.
  vi.spyOn(nodeConsole, 'error').mockReturnValue();
  let condition: Condition = 'fine';
  let delay = () => 0;
  let mended = Promise.resolve();
  let endFault: () => void = () => undefined;
  const sockets = new Set<Socket>();
  /** Connections that have lost something can never go on: not even what is still on its way when they close arrives. */
  const spoiled = new Set<Socket>();

  /** In order, however long a piece takes. */
  function carry(from: Socket, to: Socket, isAnswer: boolean): void {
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

  const line = createServer(page => {
    if (condition === 'cut') return void page.destroy();
    const far = connect(Number(new URL(server.origin).port), 'localhost');
    carry(page, far, false);
    carry(far, page, true);
  });
  await new Promise<void>(listening => line.listen(0, listening));

  function become(next: Condition): void {
    for (const socket of next === 'cut' ? sockets : spoiled) socket.destroy();
    condition = next;
    endFault();
    if (next === 'hanging')
      mended = new Promise(resolve => {
        endFault = resolve;
      });
  }
  return {
    origin: `http://localhost:${(line.address() as AddressInfo).port}`,
    /** Nothing arrives any more, and nobody is told. What was sent meanwhile arrives once it is mended. */
    hang: () => become('hanging'),
    /** The server hears the page and does what it asks; its answers are lost. */
    loseAnswers: () => become('deaf'),
    /** Every connection ends, and no new one begins. */
    cut: () => become('cut'),
    mend: () => become('fine'),
    /** In milliseconds, asked anew for everything that is sent. */
    delayBy(ms: () => number) {
      delay = ms;
    },
    close(): Promise<void> {
      become('cut');
      return new Promise(closed => line.close(() => closed()));
    },
  };
}
