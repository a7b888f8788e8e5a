import type { allEndpoints } from '#contract/allEndpoints.ts';

/**
 * What the contract describes and this server cannot do, since it knows no outside accounts: it answers 501. The compiler
 * asks for a handler for everything else, and refuses a handler for what stands here.
 */
export type NotBuilt = Endpoints<'googleComplete' | 'googleSignup'>;

type Endpoints<Name extends keyof typeof allEndpoints> = Name;
