import { BufferGeometry, SphereGeometry } from 'three';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder, PropToolkit } from '../../toolkit/propToolkit.ts';

/** Creates a beanbag that has been sat in: wide and flat at the bottom, low in front and high at the back. */
function bagShape(): BufferGeometry {
  const bag = new SphereGeometry(1, 32, 24);
  const places = bag.getAttribute('position');
  for (let corner = 0; corner < places.count; corner++) {
    const [x, y, z] = [places.getX(corner), places.getY(corner), places.getZ(corner)];
    const behind = (1 - z) / 2;
    const up = y > 0 ? y * (0.14 + 0.46 * behind ** 1.4) : y * 0.24;
    const wide = 0.45 * (1 - 0.16 * Math.max(0, y) ** 2);
    places.setXYZ(corner, x * wide, 0.24 + up, z * wide - 0.1 * Math.max(0, y) ** 2);
  }
  bag.computeVertexNormals();
  // A copy without the sphere's type, because the room's shading treats spheres as solid boxes.
  return new BufferGeometry().copy(bag);
}

export const beanbag =
  ({ add, cachedGeometry, material, mesh }: PropToolkit): PropBuilder =>
  (group, _item, color) => {
    mesh(cachedGeometry('beanbag', bagShape), material(color, true), [0, 0, 0], group);
    add(group, [['ellipsoid', [0.06, 0.03, 0.05], [0, 0.655, -0.24], shade(color, 0.75), { soft: true }]]);
  };
