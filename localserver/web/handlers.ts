import type { AnyEndpoint } from '#contract/endpoint.ts';
import type { Check } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import type { Session } from '../people/signInState.ts';
import type { ClientInfo } from './http.ts';

/** The data that the client sends to this endpoint in its `path`, `query` or `body`. */
type Sent<E extends AnyEndpoint, Part extends string> =
  ReturnType<E['request']> extends { readonly [Name in Part]: infer Value } ? Value : never;

type NamesIn<Values> = Values extends unknown ? keyof Values : never;

type Call<E extends AnyEndpoint> = {
  readonly database: Database;
  /**
   * The signed-in user. Handlers under `/api/auth/` must not use it, because they also serve people who aren't signed in.
   */
  readonly user: Account;
  readonly session: Session;
  readonly client: ClientInfo;
  /** Token of an unlocked admin console. Endpoints that need one only run after it was checked. */
  readonly adminSession: string | undefined;
  readonly path: { readonly [Name in NamesIn<Sent<E, 'path'>>]: string };
  readonly query: { readonly [Name in NamesIn<Sent<E, 'query'>>]?: string };
  /** Returns the body after checking that it matches the contract. */
  readonly body: (check: Check<Sent<E, 'body'>>) => Sent<E, 'body'>;
};

type AnswerOf<E> = E extends { readonly answer?: infer Answer } ? Answer : never;

type Handler<E extends AnyEndpoint> = (call: Call<E>) => AnswerOf<E> | Promise<AnswerOf<E>>;

/** Endpoints that this server rejects with 501, because it has no access to outside accounts. */
type NotBuilt = 'googleComplete' | 'googleSignup';

/** A handler for each supported endpoint of an area. */
export type Handlers<Area extends Record<string, AnyEndpoint>> = {
  readonly [Name in Exclude<keyof Area, NotBuilt>]: Handler<Area[Name]>;
};
