import { LatheGeometry, Vector2 } from 'three';

/** Half the outline of a round object, from bottom to top. */
export type Profile = readonly (readonly [radius: number, height: number])[];

export const lathe = (profile: Profile, segments = 36): LatheGeometry =>
  new LatheGeometry(
    profile.map(([radius, height]) => new Vector2(radius, height)),
    segments,
  );
