import type { WebSocket } from 'ws';
import { refusalOf } from '../checks.ts';

/** Ends every message of the SignalR JSON protocol; a frame may hold several. */
const END = '\u001e';
const PING_EVERY_MS = 10_000;
/** A client gives signs of life as often: one that has left out so many is gone, whatever its socket says. */
const MOST_UNANSWERED = 3;

/** Closes a socket whose session was ended: nobody comes back on another one. */
export const SIGNED_OUT = 4001;

type HubEnd = {
  /** The client has shaken hands and can receive. */
  readonly ready: () => void;
  /** The client invokes a method. What this gives back, or throws, is the client's answer. */
  readonly run: (method: string, args: readonly unknown[]) => unknown;
  readonly closed: (hasSignedOut: boolean) => void;
};

type Incoming = {
  readonly type?: number;
  readonly target?: string;
  readonly invocationId?: string;
  readonly arguments?: readonly unknown[];
};

function parse(message: string): Incoming | undefined {
  try {
    const parsed: unknown = JSON.parse(message);
    return typeof parsed === 'object' && parsed !== null ? parsed : undefined;
  } catch {
    return undefined;
  }
}

/** Serves one client of a hub, and gives what sends it events. */
export function speakHubProtocol(socket: WebSocket, { ready, run, closed }: HubEnd) {
  let greeted = false;
  const write = (message: object) => socket.send(JSON.stringify(message) + END);

  async function answer({ invocationId, target = '', arguments: args = [] }: Incoming) {
    let completion: object;
    try {
      completion = { result: await run(target, args) };
    } catch (failure) {
      const refusal = refusalOf(failure);
      if (!refusal) console.error('[hub]', failure);
      const words = refusal ? ` HubException: ${refusal.message}` : '';
      completion = { error: `An unexpected error occurred invoking '${target}' on the server.${words}` };
    }
    if (invocationId !== undefined) write({ type: 3, invocationId, ...completion });
  }

  function read(message: Incoming) {
    if (!greeted) {
      greeted = true;
      write({});
      ready();
    } else if (message.type === 1) {
      void answer(message);
    } else if (message.type === 7) {
      socket.close();
    }
  }

  let unanswered = 0;
  socket.on('message', data => {
    unanswered = 0;
    for (const message of String(data).split(END).filter(Boolean)) {
      const parsed = parse(message);
      if (parsed) read(parsed);
      else socket.close(1007, 'Not the hub protocol.');
    }
  });
  const pings = setInterval(() => {
    if (greeted) write({ type: 6 });
    unanswered += 1;
    if (unanswered > MOST_UNANSWERED) socket.terminate();
  }, PING_EVERY_MS);
  socket.on('close', code => {
    clearInterval(pings);
    if (greeted) closed(code === SIGNED_OUT);
  });
  socket.on('error', () => socket.terminate());

  return {
    tell: (target: string, args: readonly unknown[]) => write({ type: 1, target, arguments: args }),
  };
}
