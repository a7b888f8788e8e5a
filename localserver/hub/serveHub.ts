import { createHash } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Check } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { logFault } from '../installation/record/faults.ts';
import type { Account } from '../people/accounts.ts';
import { createToken } from '../people/tokens.ts';
import type { Client, SendEvent } from './hub.ts';
import { serveHubProtocol } from './protocol.ts';

/** Other clients see the id of a connection, so it must not reveal the token that opens it. */
const getConnectionId = (connectionToken: string) =>
  createHash('sha256').update(connectionToken).digest('base64url').slice(0, 22);

/** Returns the response to SignalR's negotiation request, which clients send before they open their socket. */
export function negotiate() {
  const connectionToken = createToken();
  return {
    negotiateVersion: 1,
    connectionId: getConnectionId(connectionToken),
    connectionToken,
    availableTransports: [{ transport: 'WebSockets', transferFormats: ['Text'] }],
  };
}

type AnyMethod = { readonly checks: readonly Check<unknown>[]; readonly run: (...args: never[]) => unknown };

type HubServer<Events extends Record<keyof Events, readonly unknown[]>, Connection> = {
  /** Methods by name, each with the checks for its arguments. */
  readonly methods: object;
  readonly open: (id: string, user: Account, send: SendEvent<Events>, url: URL) => Connection;
  /** Called when the client can receive events. */
  readonly ready: (database: Database, connection: Connection) => void;
  readonly closed: (database: Database, connection: Connection, hasSignedOut: boolean) => void;
};

/** Handles a signed-in user's connection to a hub until it closes. */
export type ServeHub = (database: Database, user: Account, socket: WebSocket, url: URL) => void;

export function serveHub<
  Events extends Record<keyof Events, readonly unknown[]>,
  Connection extends Client<Events>,
>({ methods, open, ready, closed }: HubServer<Events, Connection>): ServeHub {
  const methodNamed = new Map<string, AnyMethod>(Object.entries(methods));
  return (database, user, socket, url) => {
    const id = getConnectionId(url.searchParams.get('id') ?? createToken());
    const connection = open(id, user, (event, ...args) => client.send(event, args), url);
    const client = serveHubProtocol(socket, {
      ready: () => ready(database, connection),
      async run(name, args) {
        const method = methodNamed.get(name);
        if (!method) throw new Refusal(501, `The local server can't do this yet (${name}).`);
        const count = method.checks.length;
        if (args.length !== count)
          throw new Refusal(400, `${name} takes ${count} arguments, not ${args.length}.`);
        const values = method.checks.map((check, index) => check(args[index], `Argument ${index + 1}`));
        // The name picks the method, and its checks have just validated these arguments, so the types match.
        try {
          return await method.run(...([{ database, user, connection }, ...values] as never[]));
        } catch (failure) {
          logFault(database, failure);
          throw failure;
        }
      },
      closed: hasSignedOut => closed(database, connection, hasSignedOut),
    });
  };
}
