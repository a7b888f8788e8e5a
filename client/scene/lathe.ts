import { LatheGeometry, Vector2 } from 'three';

/** Half of a round thing's outline, from its foot to its top. */
export type Profile = readonly (readonly [radius: number, height: number])[];

/** A round shape, as if turned on a lathe about y. */
export const lathe = (profile: Profile, segments = 36): LatheGeometry =>
  new LatheGeometry(
    profile.map(([radius, height]) => new Vector2(radius, height)),
    segments,
  );
