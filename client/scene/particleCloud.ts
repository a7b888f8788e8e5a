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

/** Tangent of half the field of view of the camera in rooms. Particle sizes are chosen for that camera. */
const ROOM_LENS = Math.tan(Math.PI / 6).toFixed(4);

/** Creates a fixed number of glowing particles, which can be moved and dimmed. */
export function createParticleCloud({ count, sprite, size, color }: CloudOptions) {
  const positions = new BufferAttribute(new Float32Array(3 * count), 3);
  // The particles are white, and their alpha is their brightness, so that they are also visible over a bright page
  // behind a transparent canvas.
  const lights = new BufferAttribute(new Float32Array(4 * count).fill(1), 4);
  const geometry = new BufferGeometry().setAttribute('position', positions).setAttribute('color', lights);
  const material = new PointsMaterial({
    map: sprite,
    size,
    color,
    vertexColors: true,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  // By default, the size of points ignores the field of view, so they would look too small with a narrow one.
  material.onBeforeCompile = shader => {
    shader.vertexShader = shader.vertexShader.replace(
      'gl_PointSize = size;',
      // For an orthographic camera, `scale` converts the size from metres to pixels.
      `gl_PointSize = size * projectionMatrix[1][1] * (isPerspectiveMatrix(projectionMatrix) ? ${ROOM_LENS} : scale);`,
    );
  };
  const points = new Points(geometry, material);
  points.frustumCulled = false;
  return {
    points,
    place(index: number, x: number, y: number, z: number): void {
      positions.setXYZ(index, x, y, z);
    },
    /** Moves a particle upwards, in metres. */
    lift(index: number, by: number): void {
      positions.setY(index, positions.getY(index) + by);
    },
    /** A brightness of 0 hides the particle. */
    light(index: number, brightness: number): void {
      lights.setW(index, brightness);
    },
    commit(): void {
      positions.needsUpdate = true;
      lights.needsUpdate = true;
    },
    dispose(): void {
      points.removeFromParent();
      geometry.dispose();
      material.dispose();
    },
  };
}
