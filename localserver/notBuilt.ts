import type { allEndpoints } from '#contract/allEndpoints.ts';
import type { DenHubMethods, denEndpoints } from '#contract/places/dens.ts';
import type { roomEndpoints } from '#contract/places/rooms.ts';

/**
 * What the contract describes and this server cannot do yet: it answers 501. The compiler asks for a handler for
 * everything else, and refuses a handler for what still stands here. Take a line out to build it.
 */
export type NotBuilt =
  keyof typeof denEndpoints | keyof typeof roomEndpoints | Endpoints<'googleComplete' | 'googleSignup'>;

export type HubNotBuilt = DenMusic;

type Endpoints<Name extends keyof typeof allEndpoints> = Name;

type DenMusic = Extract<keyof DenHubMethods, `DenMusic${string}`>;
