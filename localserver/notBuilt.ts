import type { allEndpoints } from '#contract/allEndpoints.ts';

/**
 * What the contract describes and this server cannot do yet: it answers 501. The compiler asks for a handler for
 * everything else, and refuses a handler for what still stands here. Take a line out to build it.
 */
export type NotBuilt = Endpoints<'googleComplete' | 'googleSignup'>;

export type HubNotBuilt = never;

type Endpoints<Name extends keyof typeof allEndpoints> = Name;
