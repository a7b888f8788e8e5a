import { LatheGeometry, Vector2 } from 'three';

/** Half the outline of a round object, from bottom to top. */
export type Profile = readonly (readonly [radius: number, height: number])[];

/** A round shape, turned around the y axis as on a lathe. */
export const lathe = (profile: Profile, segments = 36): LatheGeometry =>
  new LatheGeometry(
    profile.map(([radius, height]) => new Vector2(radius, height)),
    segments,
  );
