/*
 * Lights the night lounge with a neon moon, two tripod lamps, lamps that hang above three tables,
 * and faint specks in front of two walls. The glow around the lamps is only described here, as
 * lists of halos that the room adds later. Tripods and hanging lamps share their positions with
 * their halos, so these move together. The hanging lamps are returned as a group, so that the room
 * can hide them.
 */
import {
  BufferGeometry,
  Color,
  CubicBezierCurve3,
  CurvePath,
  Float32BufferAttribute,
  type Group,
  Points,
  PointsMaterial,
  TubeGeometry,
  Vector3,
} from 'three';
import { NIGHT_LOUNGE_CARD_TABLE, NIGHT_LOUNGE_SIDE_TABLE } from '#rules/rooms/nightLounge.ts';
import { addLegs } from '../kit/furnishings/legs.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { COFFEE_TABLE } from './tables.ts';

const TRIPODS = [
  [-8.8, 1.1],
  [5.4, -8.8],
] as const;
const SHADE = '#ae7951';
const HANGING = [COFFEE_TABLE, NIGHT_LOUNGE_CARD_TABLE, NIGHT_LOUNGE_SIDE_TABLE];

/**
 * Needs exactly four points: the start, two control points and the end.
 */
const curve = (...points: readonly (readonly [x: number, y: number])[]) => {
  const [a, b, c, d] = points.map(([x, y]) => new Vector3(x, y, 0));
  return new CubicBezierCurve3(a, b, c, d);
};

function hangNeon(kit: RoomKit): void {
  const moon = new CurvePath<Vector3>();
  // The outer arc runs from the upper tip to the lower one, and the inner arc runs back. The
  // second must end where the first starts, because the tube is closed. Halfway down, the arcs are
  // at x = -0.6625 and -0.3625, so the crescent is 0.3 wide there.
  moon.add(curve([0.35, 0.68], [-1, 0.8], [-1, -0.8], [0.35, -0.68]));
  moon.add(curve([0.35, -0.68], [-0.6, -0.5], [-0.6, 0.5], [0.35, 0.68]));
  const tube = kit.track(new TubeGeometry(moon, 64, 0.028, 8, true));
  // The neon's place is written three times: here, in the light below, and in the first of the
  // halos. Move all three together.
  const neon = kit.mesh(tube, kit.material('#ff9cdb', false, true), [-9.84, 3.65, -4.5]);
  neon.rotation.y = Math.PI / 2;
  kit.light([-8.8, 3.4, -4.5], '#ed8ac8', 8, 7);
}

/**
 * The glow is set on the kit's material for the shade's colour, and the cylinders below name only
 * that colour. This relies on the kit handing out the same material each time.
 */
function standTripods(kit: RoomKit): void {
  // Makes the lampshades glow, as if they let some light through.
  Object.assign(kit.material(SHADE), { emissive: new Color('#ff8f45'), emissiveIntensity: 0.55 });
  for (const [x, z] of TRIPODS) {
    const lamp = kit.group(x, z, 0);
    addLegs(kit, lamp, {
      count: 3,
      leg: [0.025, 0.045, 2.3],
      distance: 0.17,
      height: 1.15,
      spread: 0.1,
      color: '#98633d',
    });
    kit.cylinder(0.4, 0.46, 0.28, [0, 2.35, 0], SHADE, lamp);
    kit.cylinder(0.38, 0.38, 0.035, [0, 2.5, 0], '#ffe0ac', lamp, true);
    // The parts above are placed relative to the lamp's group, but the light takes room
    // coordinates, so x and z are needed again.
    kit.light([x, 2.6, z], '#ffd2a0', 16, 10);
  }
}

/** Adds the lamps on the ceiling. They are hidden in the view from above, but their light stays on. */
function hangLamps(kit: RoomKit): Group {
  const hanging = kit.group(0, 0, 0);
  for (const { x, z } of HANGING) {
    kit.cylinder(0.012, 0.012, 0.55, [x, 5.2, z], '#44343c', hanging);
    kit.ellipsoid([x, 4.75, z], [0.32, 0.25, 0.32], '#ffe3b8', hanging, false, true);
  }
  for (const lamp of hanging.children) lamp.castShadow = false;
  // One light above the coffee table serves all three lamps. It isn't put into `hanging`, so
  // hiding the group leaves it on.
  kit.light([COFFEE_TABLE.x, 4.3, COFFEE_TABLE.z], '#ffe0bf', 12, 16);
  return hanging;
}

function sprinkle(kit: RoomKit, root: Group): void {
  const places = Array.from({ length: 160 }, (_, speck) => {
    // Specks stay between 1.3 and 5.3, above the panelling that ends at 1.15 and below the ceiling
    // at 5.5.
    const along = kit.random() * 19.5 - 9.75;
    const height = 1.3 + kit.random() * 4;
    // Odd specks go to the wall at z = -10 and even ones to the wall at x = -10, 80 each, 0.04 in
    // front of the surface.
    return speck % 2 ? [along, height, -9.96] : [-9.96, height, along];
  });
  const shape = kit.track(new BufferGeometry());
  shape.setAttribute('position', new Float32BufferAttribute(places.flat(), 3));
  const specks = new PointsMaterial({ size: 0.022, color: '#d8b27f', transparent: true, opacity: 0.48 });
  root.add(new Points(shape, kit.track(specks)));
}

/** The glow around lamps and neon. */
export const NIGHT_HALOS: readonly Halo[] = [
  { at: [-9.7, 3.65, -4.5], size: 4.6, color: '#ff5fb8', strength: 0.55 },
  ...[-2.7, -0.9, 0.9, 2.7].map(
    (x): Halo => ({ at: [x, 0.95, -9.4], size: 1.7, color: '#8f6bff', strength: 0.3 }),
  ),
  {
    at: [NIGHT_LOUNGE_SIDE_TABLE.x, 1.3, NIGHT_LOUNGE_SIDE_TABLE.z],
    size: 2.6,
    color: '#ffb45e',
    strength: 0.5,
  },
  ...TRIPODS.map(([x, z]): Halo => ({ at: [x, 2.4, z], size: 4.2, color: '#ffb060', strength: 0.5 })),
  ...[-6, -4.5, -3, -1.5, 0, 1.5, 3, 4.5, 6].map(
    (z): Halo => ({ at: [7.5, 0.2, z], size: 1.9, color: '#ff9d55', strength: 0.3 }),
  ),
];

/**
 * Kept apart from the other halos because these belong in the hanging group and have to disappear
 * with it.
 */
export const HANGING_HALOS = HANGING.map(
  ({ x, z }): Halo => ({ at: [x, 4.7, z], size: 3, color: '#ffc07a', strength: 0.45 }),
);

/** Adds all lamps of the room. Returns the group that hangs from the ceiling. */
export function lightNightLounge(kit: RoomKit, root: Group): Group {
  hangNeon(kit);
  standTripods(kit);
  const hanging = hangLamps(kit);
  sprinkle(kit, root);
  return hanging;
}
