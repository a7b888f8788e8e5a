/*
 * Builds platforms from four parts, each one geometry with one material, made once per kit.
 * `create` wraps the parts in new meshes and scales them to the wanted radius, so platforms own no
 * geometry or material themselves. The kit's `dispose` frees what they all share.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  TorusGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { lathe } from '#scene/lathe.ts';

/**
 * Pairs of distance from the axis and height, from the underside to the top. The widest point is
 * 1, so scaling by a radius gives that radius; the top is at height 0, where feet stand.
 */
const PROFILE = [
  [0, -0.13],
  [0.88, -0.13],
  [0.98, -0.11],
  [1, -0.075],
  [0.98, -0.04],
  [0.93, -0.012],
  [0.89, 0],
  [0, 0],
] as const;

type Ring = {
  readonly radius: number;
  readonly tube: number;
  readonly height: number;
  /** Start and length of the arc, in half turns: an `arc` of 2 is a full circle. */
  readonly from?: number;
  readonly arc?: number;
};

/**
 * A torus is created upright, so it is first laid flat. The turn by `from` is negative because the
 * arc then runs from x towards z. Short arcs keep at least 8 segments: an `arc` of 0.32 gives 8, a
 * full circle 48.
 */
function ring({ radius, tube, height, from = 0, arc = 2 }: Ring): BufferGeometry {
  const segments = Math.max(8, Math.ceil(24 * arc));
  const lying = new TorusGeometry(radius, tube, 4, segments, Math.PI * arc).rotateX(Math.PI / 2);
  return lying.rotateY(-Math.PI * from).translate(0, height, 0);
}

const QUARTERS = [0, 1, 2, 3];
/**
 * Repeats an arc in each quarter. `start` is in radians, unlike `from`: for quarter 1 and 0.12,
 * `from` is 0.5 + 0.038 half turns.
 */
const arcs = (shape: Ring, start: number) =>
  QUARTERS.map(quarter => ring({ ...shape, from: quarter / 2 + start / Math.PI }));

/** A bar on top of the platform, pointing outwards. */
const bar = (length: number, distance: number, angle: number) =>
  new BoxGeometry(length, 0.004, 0.012).translate(distance, 0.003, 0).rotateY(-angle);

/**
 * Takes over the pieces: they are copied into one geometry and disposed, so don't use them
 * afterwards.
 */
function merged(pieces: BufferGeometry[]): BufferGeometry {
  const whole = mergeGeometries(pieces);
  for (const piece of pieces) piece.dispose();
  return whole;
}

/** Creates the round platforms under characters. Platforms of every radius share the same geometries. */
export function createPlatformKit(color = '#30384e') {
  const parts = [
    {
      material: new MeshStandardMaterial({ color, roughness: 0.48, metalness: 0.35 }),
      geometry: lathe(PROFILE, 48),
    },
    {
      material: new MeshStandardMaterial({ color: '#817caa', roughness: 0.3, metalness: 0.65 }),
      geometry: merged([
        ring({ radius: 0.94, tube: 0.012, height: -0.025 }),
        ring({ radius: 0.985, tube: 0.009, height: -0.095 }),
      ]),
    },
    {
      material: new MeshBasicMaterial({ color: '#867fbb' }),
      geometry: merged([
        ring({ radius: 0.79, tube: 0.004, height: 0.003 }),
        ...arcs({ radius: 0.84, tube: 0.009, height: 0.004, arc: 0.32 }, 0.12),
        ...[...QUARTERS, 4, 5, 6, 7].map(tick => bar(tick % 2 ? 0.035 : 0.06, 0.71, (tick * Math.PI) / 4)),
      ]),
    },
    {
      material: new MeshBasicMaterial({ color: '#b3b0ff' }),
      geometry: merged([
        ...arcs({ radius: 0.993, tube: 0.012, height: -0.063, arc: 0.27 }, 0.22),
        ...QUARTERS.map(quarter =>
          new BoxGeometry(0.025, 0.004, 0.025)
            .rotateY(Math.PI / 4)
            .translate(0.79, 0.006, 0)
            .rotateY((-quarter * Math.PI) / 2),
        ),
      ]),
    },
  ];
  return {
    create(radius: number): Group {
      const platform = new Group();
      platform.name = 'character-platform';
      platform.add(...parts.map(({ geometry, material }) => new Mesh(geometry, material)));
      // The height isn't scaled, so platforms of every radius are equally thick.
      platform.scale.set(radius, 1, radius);
      return platform;
    },
    // Call this once no platform is drawn any more, as they all use these parts.
    dispose(): void {
      for (const { geometry, material } of parts) {
        geometry.dispose();
        material.dispose();
      }
    },
  };
}
