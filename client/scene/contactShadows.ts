import { Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import { withStops } from './painting.ts';
import { paintTexture } from './paintTexture.ts';

/** In metres. Low enough to stay under the soles of shoes. */
const ABOVE_FLOOR = 0.003;

function makeShadow(): Mesh<PlaneGeometry, MeshBasicMaterial> {
  const map = paintTexture(64, 64, paint => {
    paint.fillStyle = withStops(paint.createRadialGradient(32, 32, 0, 32, 32, 32), [
      [0, 'rgba(0, 0, 0, 0.45)'],
      [1, 'rgba(0, 0, 0, 0)'],
    ]);
    paint.fillRect(0, 0, 64, 64);
  });
  const material = new MeshBasicMaterial({
    map,
    transparent: true,
    depthWrite: false,
    // Keeps the shadow from flickering where it touches the floor.
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -1,
  });
  return new Mesh(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2), material);
}

/**
 * Creates the soft dark spots where things touch the floor. They all share one shape and one texture, whatever their size.
 */
export function createContactShadows() {
  let shared: ReturnType<typeof makeShadow> | null = null;
  return {
    /** `size` is the diameter in metres. */
    create(size: number): Mesh {
      shared ??= makeShadow();
      const shadow = shared.clone();
      shadow.name = 'contact-shadow';
      shadow.scale.set(size, 1, size);
      shadow.position.y = ABOVE_FLOOR;
      return shadow;
    },
    /** Call this after removing all shadows. */
    dispose(): void {
      shared?.geometry.dispose();
      shared?.material.map?.dispose();
      shared?.material.dispose();
      shared = null;
    },
  };
}
