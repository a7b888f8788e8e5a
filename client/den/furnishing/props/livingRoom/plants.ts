/*
 * Builds potted plants from a pot, a stem and crowns of leaves. A single leaf geometry, bent out
 * of a sphere, is cached and shared by the leaves of both plants, and `addLeaves` varies it
 * through the turn, tilt, scale and tint of the groups around it. Changing the shared shape for
 * one plant would therefore change the others.
 */
import { BufferGeometry, SphereGeometry } from 'three';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

const SOIL = '#3a2a20';

/** Creates a folded, pointed leaf, one metre long along z, that bends down towards its tip. */
function leafShape(): BufferGeometry {
  const leaf = new SphereGeometry(1, 8, 10);
  const places = leaf.getAttribute('position');
  for (let corner = 0; corner < places.count; corner++) {
    // Read all three coordinates first, because `setXYZ` overwrites them.
    const [x, y, z] = [places.getX(corner), places.getY(corner), places.getZ(corner)];
    // The poles of the sphere become the stalk and the tip.
    const along = (1 - y) / 2;
    // The sphere's x already shrinks towards the poles, and this root shrinks it again, so the
    // edges run straight into a point instead of a round end. Halfway along, the half width is
    // 0.34 * 0.95 = 0.323. `Math.max` keeps a rounding error at the poles from giving the root of
    // a negative number.
    const width = 0.34 * Math.sqrt(Math.max(0, along * (1 - along) * 4)) * (1.25 - 0.6 * along);
    places.setXYZ(corner, x * width, 0.02 * z + 0.16 * Math.abs(x) * width - 0.3 * along * along, along);
  }
  // The normals still belong to the round sphere and would light the leaf wrongly.
  leaf.computeVertexNormals();
  return new BufferGeometry().copy(leaf);
}

export const plants: PropFamily = ({ add, addGroup, cachedGeometry, random }) => {
  type Crown = {
    readonly height: number;
    readonly radius: number;
    readonly leaves: number;
    readonly color: string;
  };

  /** Adds leaves all around a point, the upper ones steeper. They look the same on every client. */
  function addLeaves(group: Parameters<typeof add>[0], { height, radius, leaves, color }: Crown): void {
    const shape = cachedGeometry('leaf', leafShape);
    // A step of 2.4 radians is close to the golden angle, so successive leaves don't line up above
    // each other. With 16 leaves, `rise` goes from 0 to 0.9375 and the tilt from -0.25 to about
    // -1.23. The outer group turns and the inner one tilts, so a leaf rises in its own direction.
    // Each leaf draws three random numbers, for turn, length and tint; adding or reordering draws
    // changes how the plants look.
    for (let leaf = 0; leaf < leaves; leaf++) {
      const rise = leaf / leaves;
      const turn = 2.4 * leaf + 0.6 * random();
      const length = radius * (1.15 - 0.4 * rise + 0.2 * random());
      const frame = addGroup(group, [0, height + 0.35 * radius * rise, 0], [0, turn, 0]);
      const tint = shade(color, random() > 0.5 ? 1.35 : 1);
      const blade = addGroup(frame, [0, 0, 0], [-0.25 - 1.05 * rise, 0, 0]);
      blade.scale.setScalar(length);
      add(blade, [['shape', shape, [0, 0, 0], tint]]);
    }
  }
  // The rim ends flush with the pot's top, and the soil reaches 0.007 above it so that it covers
  // the pot's closed top.
  const pot = (top: number, foot: number, height: number, color: string): readonly Part[] => [
    ['cylinder', [top, foot, height], [0, height / 2, 0], color],
    ['cylinder', [top + 0.012, top + 0.012, 0.05], [0, height - 0.025, 0], color],
    ['cylinder', [top - 0.02, top - 0.02, 0.01], [0, height + 0.002, 0], SOIL],
  ];

  return {
    plant(group, { potColor }, color) {
      add(group, [
        ...pot(0.2, 0.15, 0.38, potColor ?? '#b8673f'),
        ['cylinder', [0.012, 0.018, 0.2], [0, 0.46, 0], shade(color, 0.72)],
      ]);
      addLeaves(group, { height: 0.5, radius: 0.46, leaves: 16, color });
    },
    tallPlant(group, { potColor }, color) {
      add(group, [
        ...pot(0.24, 0.18, 0.45, potColor ?? '#d8cfbf'),
        ['cylinder', [0.025, 0.03, 1], [0, 0.94, 0], '#5d4026'],
      ]);
      // The upper crown is wide and dense, and the second one, with half the leaves, hides part of
      // the bare trunk below it.
      addLeaves(group, { height: 1.35, radius: 0.62, leaves: 18, color });
      addLeaves(group, { height: 0.95, radius: 0.5, leaves: 9, color });
    },
  };
};
