import { get, post } from '../endpoint.ts';
import { ownerPath } from '../pathArgs.ts';

export type DenStats = {
  readonly likes: number;
  readonly visits: number;
  /** True if the signed-in user likes this den. */
  readonly liked: boolean;
};

const STATS = { likes: 'number or 0', visits: 'number or 0' } as const;

/**
 * Separate from `denEndpoints`, because Home shows the likes of the user's own den at startup. Everything
 * else about dens loads later.
 */
export const denStatsEndpoints = {
  denStats: get('/api/dens/{ownerId}/stats', ownerPath).answers<DenStats>(STATS),
  /** Adds or removes the user's like. */
  likeDen: post('/api/dens/{ownerId}/like', ownerPath).answers<DenStats>(STATS),
};
