import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Points,
  PointsMaterial,
  type Texture,
} from 'three';

type CloudOptions = {
  readonly count: number;
  readonly sprite: Texture;
  readonly size: number;
  readonly color: string;
};

/** Sizes are those seen through the lens of rooms: the tangent of half its angle. */
const ROOM_LENS = Math.tan(Math.PI / 6).toFixed(4);

/** A fixed number of glowing points, rewritten in place. */
export function createParticleCloud({ count, sprite, size, color }: CloudOptions) {
  const places = new BufferAttribute(new Float32Array(3 * count), 3);
  // White, and as opaque as they are bright: on a clear canvas they are seen over a bright page, too.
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
  // Points know nothing of the lens: through a long one they would be smaller than all around them.
  material.onBeforeCompile = shader => {
    shader.vertexShader = shader.vertexShader.replace(
      'gl_PointSize = size;',
      // Without a vanishing point, nobody else would turn metres into pixels.
      `gl_PointSize = size * projectionMatrix[1][1] * (isPerspectiveMatrix(projectionMatrix) ? ${ROOM_LENS} : scale);`,
    );
  };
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
