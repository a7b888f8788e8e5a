import {
  BufferAttribute,
  BufferGeometry,
  Color,
  DoubleSide,
  type InstancedMesh,
  type Material,
  MathUtils,
  Mesh,
  type Object3D,
  PlaneGeometry,
  Quaternion,
  Sprite,
  SpriteMaterial,
  Vector3,
} from 'three';
import { denHalfSize } from '#rules/den/room/size.ts';
import { follow, place, type ShowcaseKit } from '../showcaseKit.ts';

const PALETTE = ['#ff4d6d', '#4dd2ff', '#ffe14d', '#7dff6a', '#c77dff', '#ff9f1c', '#ffffff'].map(
  color => new Color(color),
);
const colorOf = (at: number) => PALETTE[at % PALETTE.length] ?? new Color();

const SECONDS = 10;
/** What flies moves in steps no longer than this. */
const LONGEST_STEP = 0.05;

const PAPER = { count: 120, size: [0.05, 0.03], drag: 1.5, gravity: 3.6, firstColor: 0 } as const;
const FOIL = { count: 60, size: [0.04, 0.04], drag: 1, gravity: 5, firstColor: 3 } as const;
type Kind = typeof PAPER | typeof FOIL;

const STREAMERS = 14;
/** The points of a streamer, from its head to its end. */
const TRAIL = 16;
const POINT_DISTANCE = 0.04;
const HALF_WIDTH = 0.011;
const LOWEST = 0.012;

const UP = new Vector3(0, 1, 0);
const LYING = new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), -Math.PI / 2);
const FACING = new Vector3(0, 0, 1);
const turned = new Quaternion();
const side = new Vector3();

/** What hits the ceiling or an outer wall slides along it. */
function createBounds({ den, wallHeight }: ShowcaseKit): (at: Vector3) => void {
  const half = denHalfSize(den) - 0.02;
  const most = new Vector3(half, wallHeight - 0.02, half);
  const least = new Vector3(-half, 0, -half);
  return at => {
    at.clamp(least, most);
  };
}

/** Out of the barrel, each its own way. */
function launch(
  velocity: Vector3,
  aim: Vector3,
  speed: number,
  [wide, high]: readonly [number, number],
): void {
  velocity.copy(aim).multiplyScalar(speed);
  velocity.x += (Math.random() - 0.5) * wide;
  velocity.y += Math.random() * high;
  velocity.z += (Math.random() - 0.5) * wide;
}

/** Small pieces that tumble to the floor and stay there. */
function createPieces(
  showcase: ShowcaseKit,
  { count, size, drag, gravity, firstColor }: Kind,
  material: Material,
) {
  const keepInside = createBounds(showcase);
  const pieces = Array.from({ length: count }, (_, at) => ({
    at: place([0, 0, 0]),
    floor: 0.015 + 0.0004 * (at % 5),
    velocity: new Vector3(),
    axis: new Vector3(),
    spin: 0,
    angle: 0,
    isFlying: false,
  }));
  const places = pieces.map(({ at }) => at);
  function fly(piece: (typeof pieces)[number], number: number, step: number, seconds: number): void {
    const { at, axis, velocity, floor } = piece;
    velocity.multiplyScalar(Math.exp(-drag * step));
    velocity.y -= gravity * step;
    at.position.addScaledVector(velocity, step);
    at.position.x += 0.24 * step * Math.sin(8 * seconds + number);
    at.position.z += 0.24 * step * Math.cos(7 * seconds + number);
    keepInside(at.position);
    piece.angle += piece.spin * step;
    at.quaternion.setFromAxisAngle(axis, piece.angle);
    if (at.position.y > floor) return;
    piece.isFlying = false;
    at.position.y = floor;
    at.quaternion.copy(LYING).multiply(turned.setFromAxisAngle(FACING, piece.angle));
  }
  const shapes: InstancedMesh = showcase.many(showcase.root, places, {
    shape: new PlaneGeometry(...size),
    material,
    colors: pieces.map((_, at) => colorOf(at + firstColor)),
  });

  return {
    shapes,
    fire(from: Vector3, aim: Vector3): void {
      for (const piece of pieces) {
        piece.at.position.copy(from);
        launch(piece.velocity, aim, 4.8 + 3.6 * Math.random(), [3.2, 1.2]);
        piece.axis.randomDirection();
        piece.spin = 4 + 10 * Math.random();
        piece.angle = 6 * Math.random();
        piece.isFlying = true;
      }
    },
    advance(step: number, seconds: number): void {
      const size = Math.min(1, 2 * (SECONDS - seconds));
      let number = 0;
      for (const piece of pieces) {
        if (piece.isFlying) fly(piece, number, step, seconds);
        number++;
        piece.at.scale.setScalar(size);
        piece.at.updateMatrixWorld();
      }
      follow(shapes, places);
    },
  };
}

/** The rest of a ribbon follows its head, and sinks to the floor after it. */
function pull(trail: readonly Vector3[], step: number): void {
  let before: Vector3 | null = null;
  for (const at of trail) {
    if (before) {
      at.y -= 0.8 * step;
      side.copy(at).sub(before);
      if (side.length() > POINT_DISTANCE) at.copy(before).add(side.setLength(POINT_DISTANCE));
    }
    at.y = Math.max(LOWEST, at.y);
    before = at;
  }
}

/** Ribbons that follow their heads. */
function createStreamers(showcase: ShowcaseKit) {
  const keepInside = createBounds(showcase);
  const streamers = Array.from({ length: STREAMERS }, () => ({
    velocity: new Vector3(),
    trail: Array.from({ length: TRAIL }, () => new Vector3()),
    phase: 0,
    isFlying: false,
  }));
  const corners = new BufferAttribute(new Float32Array(3 * 2 * TRAIL * STREAMERS), 3);
  const colors = new BufferAttribute(new Float32Array(3 * 2 * TRAIL * STREAMERS), 3);
  const index: number[] = [];
  for (let corner = 0; corner < corners.count; corner++) {
    const { r, g, b } = colorOf(Math.floor(corner / (2 * TRAIL)));
    colors.setXYZ(corner, r, g, b);
    const isLast = Math.floor(corner / 2) % TRAIL === TRAIL - 1;
    if (corner % 2 === 0 && !isLast)
      index.push(corner, corner + 1, corner + 2, corner + 1, corner + 3, corner + 2);
  }
  const ribbons = new BufferGeometry()
    .setAttribute('position', corners)
    .setAttribute('color', colors)
    .setIndex(index);
  const mesh = new Mesh(showcase.track(ribbons), showcase.unlit({ vertexColors: true, side: DoubleSide }));
  mesh.frustumCulled = false;
  mesh.raycast = () => undefined;
  showcase.root.add(mesh);

  /** The trail at this point, as wide as a ribbon and rippling more towards its end. */
  function draw({ trail, phase }: (typeof streamers)[number], first: number, seconds: number): void {
    let point = 0;
    for (const at of trail) {
      side.copy(at).sub(trail[Math.min(TRAIL - 1, point + 1)] ?? at);
      if (side.length() < 0.0001) side.set(1, 0, 0);
      side.cross(UP).normalize().multiplyScalar(HALF_WIDTH);
      const freedom = (point / TRAIL) * Math.min(1, 10 * (at.y - LOWEST));
      const ripple = 0.014 * freedom * Math.sin(9 * seconds + phase + 0.9 * point);
      const corner = first + 2 * point;
      corners.setXYZ(corner, at.x - side.x, at.y - side.y + ripple, at.z - side.z);
      corners.setXYZ(corner + 1, at.x + side.x, at.y + side.y + ripple, at.z + side.z);
      point++;
    }
  }

  return {
    mesh,
    fire(from: Vector3, aim: Vector3): void {
      for (const streamer of streamers) {
        launch(streamer.velocity, aim, 5 + 3 * Math.random(), [2.6, 1.4]);
        for (const point of streamer.trail) point.copy(from);
        streamer.phase = 6 * Math.random();
        streamer.isFlying = true;
      }
    },
    advance(step: number, seconds: number): void {
      let number = 0;
      for (const streamer of streamers) {
        const [head] = streamer.trail;
        if (streamer.isFlying && head) {
          streamer.velocity.multiplyScalar(Math.exp(-1.2 * step));
          streamer.velocity.y -= 2.6 * step;
          head.addScaledVector(streamer.velocity, step);
          keepInside(head);
          streamer.isFlying = head.y > LOWEST;
        }
        pull(streamer.trail, step);
        draw(streamer, 2 * TRAIL * number, seconds);
        number++;
      }
      corners.needsUpdate = true;
    },
  };
}

/** Everything that one shot throws into the room. It can be fired again when it has vanished. */
export function createConfettiBurst(showcase: ShowcaseKit) {
  const { cachedMaterial, root, standard, surface, track } = showcase;
  const paper = cachedMaterial('confetti', () => surface({ side: DoubleSide, roughness: 0.7 }, 0));
  const foil = cachedMaterial('foil confetti', () =>
    standard('#ffffff', { side: DoubleSide, metalness: 0.9, roughness: 0.22, envMapIntensity: 1.4 }),
  );
  const parts = [createPieces(showcase, PAPER, paper), createPieces(showcase, FOIL, foil)];
  const streamers = createStreamers(showcase);
  const flash = new Sprite(
    track(new SpriteMaterial({ map: showcase.softDot(), color: '#fff6e8', depthWrite: false })),
  );
  flash.raycast = () => undefined;
  root.add(flash);
  const drawn: readonly Object3D[] = [...parts.map(({ shapes }) => shapes), streamers.mesh, flash];
  let seconds = SECONDS;

  function advance(step: number): void {
    seconds += step;
    for (const part of parts) part.advance(step, seconds);
    streamers.advance(step, seconds);
    flash.scale.setScalar(0.12 + 1.1 * seconds);
    flash.material.opacity = 0.85 - 2.2 * seconds;
    for (const part of drawn) part.visible = seconds < SECONDS;
    flash.visible = flash.material.opacity > 0;
  }

  return {
    isOver: () => seconds >= SECONDS,
    fire(from: Vector3, aim: Vector3): void {
      seconds = 0;
      for (const part of [...parts, streamers]) part.fire(from, aim);
      flash.position.copy(from).addScaledVector(aim, 0.1);
      advance(0);
    },
    update(passed: number): void {
      for (let left = passed; left > 0 && seconds < SECONDS; left -= LONGEST_STEP)
        advance(MathUtils.clamp(left, 0, LONGEST_STEP));
    },
  };
}

export type ConfettiBurst = ReturnType<typeof createConfettiBurst>;
