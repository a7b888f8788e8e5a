import type { WebSocket } from 'ws';
import { getRefusal } from '../checks.ts';

/** Ends every message in the SignalR JSON protocol. A WebSocket message can contain several of them. */
const END = '\u001e';
const PING_EVERY_MS = 10_000;
/**
 * Clients also send a ping every `PING_EVERY_MS`. After this many missed pings, the client counts as gone, even if
 * its socket is still open.
 */
const MAX_UNANSWERED = 3;

/** Close code for sockets whose session has ended. Unlike lost connections, they keep no place in calls. */
export const SIGNED_OUT = 4001;

type HubEnd = {
  /** Called after the handshake, when the client can receive events. */
  readonly ready: () => void;
  /** Called when the client invokes a method. The result or the error is sent back to the client. */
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

/** Serves one client of a hub, and returns a way to send it events. */
export function serveHubProtocol(socket: WebSocket, { ready, run, closed }: HubEnd) {
  let greeted = false;
  const write = (message: object) => socket.send(JSON.stringify(message) + END);

  async function answer({ invocationId, target = '', arguments: args = [] }: Incoming) {
    let completion: object;
    try {
      completion = { result: await run(target, args) };
    } catch (failure) {
      const refusal = getRefusal(failure);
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
    if (unanswered > MAX_UNANSWERED) socket.terminate();
  }, PING_EVERY_MS);
  socket.on('close', code => {
    clearInterval(pings);
    if (greeted) closed(code === SIGNED_OUT);
  });
  socket.on('error', () => socket.terminate());

  return {
    send: (target: string, args: readonly unknown[]) => write({ type: 1, target, arguments: args }),
  };
}
