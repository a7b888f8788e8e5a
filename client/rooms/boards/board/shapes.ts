import { LatheGeometry, TorusGeometry, Vector2 } from 'three';
import type { Triple } from '#scene/pieces.ts';
import { roundedBox } from '../../themes/kit/roundedBox.ts';

/** What is turned on a lathe, from its outline as radius and height. */
export const turned =
  (outline: readonly (readonly [radius: number, height: number])[], sides = 32) =>
  () =>
    new LatheGeometry(
      outline.map(([radius, height]) => new Vector2(radius, height)),
      sides,
    );

/** A small block that nobody could cut themselves on. */
export const block = (size: Triple, radius: number) => () => roundedBox({ size, radius, steps: 2 });

/** A ring that lies flat. */
export const flatRing =
  (radius: number, tube: number, sides = 32) =>
  () =>
    new TorusGeometry(radius, tube, 8, sides).rotateX(Math.PI / 2);
