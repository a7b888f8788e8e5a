import type { Check } from '../checks.ts';
import type { Account, Database } from '../database.ts';
import type { HubNotBuilt } from '../notBuilt.ts';
import type { Connection } from './connections.ts';

/** Who invokes a hub method, and from which connection. */
export type Caller = { readonly database: Database; readonly user: Account; readonly connection: Connection };

type HubMethod<Args extends readonly unknown[], Answer> = {
  readonly checks: { readonly [Index in keyof Args]: Check<Args[Index]> };
  readonly run: (caller: Caller, ...args: Args) => Answer | Promise<Answer>;
};

/** The method's arguments are checked one by one before it runs. */
export function hubMethod<Args extends readonly unknown[], Answer>(
  checks: { readonly [Index in keyof Args]: Check<Args[Index]> },
  run: (caller: Caller, ...args: Args) => Answer | Promise<Answer>,
): HubMethod<Args, Answer> {
  return { checks, run };
}

/** A method for each one the area's contract names, except those that are not built yet. */
export type HubMethods<Area> = {
  readonly [Name in Exclude<keyof Area, HubNotBuilt>]: Area[Name] extends (
    ...args: infer Args
  ) => infer Answer
    ? HubMethod<Args, Answer>
    : never;
};
