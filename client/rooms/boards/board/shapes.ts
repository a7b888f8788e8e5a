/*
 * Each maker stores its sizes and returns a function, so no geometry exists until that function is
 * called. This lets the same shape be listed in constant part tables.
 */
import { TorusGeometry } from 'three';
import { lathe, type Profile } from '#scene/lathe.ts';
import type { Triple } from '#scene/pieces.ts';
import { roundedBox } from '../../themes/kit/roundedBox.ts';

export const turned =
  (profile: Profile, sides = 32) =>
  () =>
    lathe(profile, sides);

export const block = (size: Triple, radius: number) => () => roundedBox({ size, radius, steps: 2 });

/** A torus that lies flat on the board. */
export const flatRing =
  (radius: number, tube: number, sides = 32) =>
  () =>
    new TorusGeometry(radius, tube, 8, sides).rotateX(Math.PI / 2);
