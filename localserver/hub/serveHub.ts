import { createHash } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Check } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { noteFault } from '../installation/record/faults.ts';
import type { Account } from '../people/accounts.ts';
import { newToken } from '../people/tokens.ts';
import type { Client, Tell } from './hub.ts';
import { speakHubProtocol } from './protocol.ts';

/** Others learn the id of a connection, so it must not tell the token that opens it. */
const connectionIdOf = (connectionToken: string) =>
  createHash('sha256').update(connectionToken).digest('base64url').slice(0, 22);

/** What a client asks before it opens its socket. */
export function negotiate() {
  const connectionToken = newToken();
  return {
    negotiateVersion: 1,
    connectionId: connectionIdOf(connectionToken),
    connectionToken,
    availableTransports: [{ transport: 'WebSockets', transferFormats: ['Text'] }],
  };
}

type AnyMethod = { readonly checks: readonly Check<unknown>[]; readonly run: (...args: never[]) => unknown };

type HubServer<Events extends Record<keyof Events, readonly unknown[]>, Connection> = {
  /** By name, each with the checks of its arguments. */
  readonly methods: object;
  readonly open: (id: string, user: Account, tell: Tell<Events>, url: URL) => Connection;
  /** The client can receive. */
  readonly ready: (database: Database, connection: Connection) => void;
  /** The client gave a sign of life: it heard what was said to it before. */
  readonly heard?: (connection: Connection) => void;
  readonly closed: (database: Database, connection: Connection, hasSignedOut: boolean) => void;
};

/** Takes a signed-in person's connection to a hub until it closes. */
export type ServeHub = (database: Database, user: Account, socket: WebSocket, url: URL) => void;

export function serveHub<
  Events extends Record<keyof Events, readonly unknown[]>,
  Connection extends Client<Events>,
>({ methods, open, ready, heard, closed }: HubServer<Events, Connection>): ServeHub {
  const methodNamed = new Map<string, AnyMethod>(Object.entries(methods));
  /** How to end each connection, by its person and id. */
  const ends = new Map<string, () => void>();
  return (database, user, socket, url) => {
    const id = connectionIdOf(url.searchParams.get('id') ?? newToken());
    const key = `${user.id} ${id}`;
    let isReplaced = false;
    ends.set(key, () => {
      isReplaced = true;
      socket.terminate();
    });
    socket.on('close', () => ends.delete(key));
    // The client now asks what has arrived, and may say the rest again: nothing may arrive after that.
    ends.get(`${user.id} ${url.searchParams.get('after')}`)?.();
    const connection = open(id, user, (event, ...args) => client.tell(event, args), url);
    if (heard) socket.on('message', () => heard(connection));
    const client = speakHubProtocol(socket, {
      ready: () => ready(database, connection),
      async run(name, args) {
        if (isReplaced) throw new Refusal(410, 'A newer connection has replaced this one.');
        const method = methodNamed.get(name);
        if (!method) throw new Refusal(501, `The local server can't do this yet (${name}).`);
        const values = method.checks.map((check, index) => check(args[index], `Argument ${index + 1}`));
        // The name picks the method, and its checks give the arguments their types.
        try {
          return await method.run(...([{ database, user, connection }, ...values] as never[]));
        } catch (failure) {
          noteFault(database, failure);
          throw failure;
        }
      },
      closed: hasSignedOut => closed(database, connection, hasSignedOut),
    });
  };
}
