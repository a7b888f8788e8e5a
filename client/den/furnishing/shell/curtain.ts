import { type BufferGeometry, PlaneGeometry } from 'three';

export const ROD_COLOR = '#b8893f';
const FOLDS = 7;

/** Creates a hanging cloth with seven folds that get deeper towards the bottom. */
export function curtainGeometry(width: number, height: number): BufferGeometry {
  const cloth = new PlaneGeometry(width, height, 24, 4);
  const places = cloth.getAttribute('position');
  for (let corner = 0; corner < places.count; corner++) {
    const [across, up] = [places.getX(corner) / width, places.getY(corner) / height];
    places.setZ(corner, Math.sin(across * FOLDS * Math.PI) * 0.045 * (1.2 - 0.4 * (up + 0.5)));
  }
  cloth.computeVertexNormals();
  return cloth;
}
