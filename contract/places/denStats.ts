import { get, post } from '../endpoint.ts';
import { ofOwner } from '../ofOne.ts';

export type DenStats = {
  readonly likes: number;
  readonly visits: number;
  /** The signed-in user likes this den. */
  readonly liked: boolean;
};

const STATS = { likes: 'number or 0', visits: 'number or 0' } as const;

/** Home tells at once how the user's own den is liked. All else about dens loads later. */
export const denStatsEndpoints = {
  denStats: get('/api/dens/{ownerId}/stats', ofOwner).answers<DenStats>(STATS),
  /** Likes the den, or takes the like back. */
  likeDen: post('/api/dens/{ownerId}/like', ofOwner).answers<DenStats>(STATS),
};
