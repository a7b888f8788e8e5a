import type { Check } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import type { Connection } from './connections.ts';

export type Caller<Client = Connection> = {
  readonly database: Database;
  readonly user: Account;
  readonly connection: Client;
};

type Checks<Args extends readonly unknown[]> = { readonly [Index in keyof Args]: Check<Args[Index]> };

type HubMethod<Args extends readonly unknown[], Answer, Client> = {
  readonly checks: Checks<Args>;
  readonly run: (caller: Caller<Client>, ...args: Args) => Answer | Promise<Answer>;
};

/** Returns a function that defines methods for a hub with this type of client. */
export const methodOf =
  <Client>() =>
  <Args extends readonly unknown[], Answer>(
    checks: Checks<Args>,
    run: HubMethod<Args, Answer, Client>['run'],
  ): HubMethod<Args, Answer, Client> => ({ checks, run });

/** Defines a method of `/hubs/chat`. Its arguments are checked one by one before it runs. */
export const hubMethod = methodOf<Connection>();

/** One method for each name in an area's contract. */
export type HubMethods<Area, Client = Connection> = {
  readonly [Name in keyof Area]: Area[Name] extends (...args: infer Args) => infer Answer
    ? HubMethod<Args, Answer, Client>
    : never;
};
