import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Points,
  PointsMaterial,
  type Texture,
} from 'three';

interface CloudOptions {
  readonly count: number;
  readonly sprite: Texture;
  readonly size: number;
  readonly color: string;
}

/** A fixed number of glowing points, rewritten in place. */
export function createParticleCloud({ count, sprite, size, color }: CloudOptions) {
  const places = new BufferAttribute(new Float32Array(3 * count), 3);
  // White, and as opaque as they are bright: a dark point that counted would be a hole in a see-through canvas.
  const lights = new BufferAttribute(new Float32Array(4 * count).fill(1), 4);
  const geometry = new BufferGeometry().setAttribute('position', places).setAttribute('color', lights);
  const material = new PointsMaterial({
    map: sprite,
    size,
    color,
    vertexColors: true,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  const points = new Points(geometry, material);
  points.frustumCulled = false;
  return {
    points,
    place(index: number, x: number, y: number, z: number): void {
      places.setXYZ(index, x, y, z);
    },
    /** Metres upwards. */
    lift(index: number, by: number): void {
      places.setY(index, places.getY(index) + by);
    },
    /** 0 hides a point. */
    light(index: number, brightness: number): void {
      lights.setW(index, brightness);
    },
    commit(): void {
      places.needsUpdate = true;
      lights.needsUpdate = true;
    },
    dispose(): void {
      points.removeFromParent();
      geometry.dispose();
      material.dispose();
    },
  };
}
