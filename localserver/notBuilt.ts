import type { allEndpoints } from '#contract/allEndpoints.ts';

/**
 * Endpoints in the contract that this server doesn't support, because it has no access to outside accounts. They answer
 * with 501. The compiler requires a handler for every other endpoint, and rejects one for these.
 */
export type NotBuilt = Endpoints<'googleComplete' | 'googleSignup'>;

type Endpoints<Name extends keyof typeof allEndpoints> = Name;
