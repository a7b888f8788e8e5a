import { Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import { withStops } from './painting.ts';
import { paintTexture } from './paintTexture.ts';

/** Height of the shadows in metres. Low enough to stay under the soles of shoes. */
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
    // Prevents z-fighting with the floor.
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -1,
  });
  return new Mesh(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2), material);
}

/**
 * Creates contact shadows: soft dark spots where things touch the floor. They share one geometry and one
 * texture, whatever their size.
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
