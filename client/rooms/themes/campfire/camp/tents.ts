/*
 * Builds the tent camp around the chair circle: three tents, a low table with a lantern, five
 * folding chairs and a washing line. Tent positions are offsets from the circle's middle, and each
 * tent is turned towards it. The chairs take their positions and headings from the shared seat
 * list instead, so they follow the seats if those move. Shadows and colliders are separate from
 * the groups and need the same position, heading and scale.
 */
import { ExtrudeGeometry, Shape } from 'three';
import { CAMPFIRE_CHAIR_CIRCLE, CAMPFIRE_SEATS, campfireSeatHeading } from '#rules/rooms/campfire.ts';
import { type FloorPoint, getHeadingTo } from '#rules/rooms/floor.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import { FACING_FRONT, type Part } from '../../kit/parts.ts';
import { type CampPieces, DARK_WOOD, IRON, LIGHT_WOOD, WOOD } from './pieces.ts';

const { PI } = Math;
const CHAIRS = ['#2a4f9c', '#c23b3b', '#3a6a3a', '#d17a2a', '#30343f'] as const;

/**
 * The base is centred on x = 0 at y = 0 and the tip is at `height`, so a tent made from it stands
 * on the ground.
 */
function triangle(width: number, height: number): Shape {
  return new Shape()
    .moveTo(-width / 2, 0)
    .lineTo(width / 2, 0)
    .lineTo(0, height)
    .closePath();
}

type Tent = FloorPoint & { readonly heading: number; readonly color: string; readonly scale?: number };

function placeCampTent({ kit, add, place, shadow }: CampPieces, tent: Tent): void {
  const { x, z, heading, color, scale = 1 } = tent;
  const group = place(x, z, heading);
  // Scales only what is in the group. The widths of the collider and the shadow below are
  // multiplied by `scale` separately.
  group.scale.setScalar(scale);
  const cloth = kit.surface({ color, emissive: color, emissiveIntensity: 0.16, roughness: 0.98 }, 1);
  const edge = { bevelThickness: 0.03, bevelSize: 0.03, bevelSegments: 2 };
  // The extrusion runs from z = 0 to 2.24, so the offset of -1.12 below centres it. The bevel adds
  // 0.03, which puts the front at 1.15. The door reaches 1.16 and therefore stays visible in front
  // of the cloth.
  const body = new ExtrudeGeometry(triangle(2.24, 1.5), { depth: 2.24, steps: 4, ...edge });
  const door = new ExtrudeGeometry(triangle(0.9, 1), { depth: 0.02, bevelEnabled: false });
  add(group, [
    ['shape', body, [0, 0.02, -1.12], cloth],
    ['shape', door, [0, 0.03, 1.14], '#3a1c18'],
    ...SIDES.map((end): Part => ['cylinder', [0.03, 0.035, 1.66], [0, 0.83, end * 1.2], LIGHT_WOOD]),
    ['cylinder', [0.03, 0.03, 2.6], [0, 1.6, 0], LIGHT_WOOD, { turn: FACING_FRONT }],
    ...SIDES.map(
      (side): Part => [
        'cylinder',
        [0.02, 0.025, 0.24],
        [side * 1.45, 0.08, 1.3],
        LIGHT_WOOD,
        { turn: [0, 0, side * 0.5] },
      ],
    ),
  ]);
  kit.collider([2.3 * scale, 1.4, 2.3 * scale], [x, 0.7, z], heading);
  shadow(x, z, 3.2 * scale, 3 * scale, heading);
}

/**
 * The back is at negative z, so a person in the chair faces +z. The two legs on each side have
 * opposite tilts and cross in an X.
 */
const campChair = (color: string): Part[] => [
  ['box', [0.56, 0.05, 0.5], [0, 0.45, 0], color, { corner: 0.02, soft: true }],
  ['box', [0.56, 0.5, 0.05], [0, 0.74, -0.29], color, { corner: 0.02, soft: true, turn: [-0.2, 0, 0] }],
  ...mirrorList((side): Part[] => [
    ['cylinder', [0.015, 0.015, 0.68], [side * 0.28, 0.26, 0], IRON, { turn: [0.82, 0, 0] }],
    ['cylinder', [0.015, 0.015, 0.68], [side * 0.28, 0.26, 0], IRON, { turn: [-0.82, 0, 0] }],
    ['cylinder', [0.015, 0.015, 0.62], [side * 0.28, 0.74, -0.3], IRON, { turn: [-0.2, 0, 0] }],
  ]),
];

export function buildTentCamp(camp: CampPieces): void {
  const { kit, add, place, shadow, lantern, pole, lights } = camp;
  const middle = CAMPFIRE_CHAIR_CIRCLE;
  for (const [dx, dz, color, scale] of [
    [-3.2, -2.4, '#2f8a5e', 1],
    [0.2, -3.6, '#d6922f', 0.9],
    [3.4, -2.2, '#d9542c', 1.1],
  ] as const) {
    // The heading is computed from the tent's own spot, so the door on its +z side faces the
    // middle.
    const spot = { x: middle.x + dx, z: middle.z + dz };
    placeCampTent(camp, { ...spot, heading: getHeadingTo(spot, middle), color, scale });
  }
  const table = place(middle.x, middle.z);
  add(table, [
    ['box', [0.9, 0.06, 0.6], [0, 0.42, 0], WOOD, { corner: 0.02 }],
    ...SIDES.map(
      (side): Part => ['box', [0.06, 0.4, 0.5], [side * 0.36, 0.2, 0], DARK_WOOD, { corner: 0.02 }],
    ),
  ]);
  lantern(table, [0, 0.45, 0]);
  kit.collider([0.9, 0.5, 0.6], [middle.x, 0.25, middle.z]);

  for (const [at, color] of CHAIRS.entries()) {
    // Chairs continue where the stools stop: the five colours belong to seats 18 to 22, in this
    // order.
    const seat = 18 + at;
    const [x, z] = CAMPFIRE_SEATS[seat] ?? [0, 0];
    add(place(x, z, campfireSeatHeading(seat)), campChair(color));
    shadow(x, z, 0.9);
  }

  const lineX = middle.x - 5.5;
  const ends = SIDES.map(side => middle.z + side * 1.6);
  for (const z of ends) pole(lineX, z, 1.9);
  lights.rope([lineX, 1.8, ends[0] ?? 0], [lineX, 1.8, ends[1] ?? 0]);
  // The quarter turn makes the group's x axis run along the rope. The towels are 0.8 high and
  // centred at 1.4, so their top edges meet the rope at 1.8.
  add(
    place(lineX, middle.z, PI / 2),
    ['#e4e0d0', '#2f8a8a', '#d9692c'].map(
      (color, towel): Part => [
        'box',
        [0.7, 0.8, 0.02],
        [(towel - 1) * 0.95, 1.4, 0],
        color,
        { corner: 0.008, soft: true },
      ],
    ),
  );
}
