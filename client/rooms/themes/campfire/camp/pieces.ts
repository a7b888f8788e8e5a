/*
 * Provides the building blocks for the camp and keeps track of its lights. Builders call these
 * functions with world positions, and most of them look up the ground height, add parts to a group
 * and place a shadow or collider. Each lantern's glass is remembered in a list shared by the whole
 * set. `show` reads that list and the light strings at the end, so it must run after the last
 * piece has been added.
 */
import { Group, type Material, type Mesh, NearestFilter, PlaneGeometry, Vector3 } from 'three';
import { campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { createStringLights } from '../../kit/furnishings/stringLights.ts';
import type { Halo } from '../../kit/halos.ts';
import { createPartBuilder, LYING_ACROSS, type Part } from '../../kit/parts.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { FACING_UP } from '../../kit/sheets.ts';

export const WOOD = '#8a5a36';
export const DARK_WOOD = '#5b3a24';
export const IRON = '#2b2622';
export const LIGHT_WOOD = '#d9a56e';
const LAMPLIGHT = '#ffd88f';

type Log = {
  readonly x: number;
  readonly z: number;
  /** The height of the log's centre. */
  readonly y: number;
  /**
   * In radians. At 0 the log lies along the x axis.
   */
  readonly heading: number;
  readonly length: number;
  readonly radius?: number;
};
type Blanket = {
  readonly x: number;
  readonly z: number;
  readonly size: readonly [width: number, depth: number];
  /**
   * The first colour fills the cloth and the second paints the squares.
   */
  readonly colors: readonly [string, string];
};

/** Creates the pieces that several places of the camp use: lanterns, logs, poufs, poles, and the lights between them. */
export function createCampPieces(kit: RoomKit, bark: Material) {
  const add = createPartBuilder(kit);
  const lights = createStringLights(kit, { name: 'campfire-bulbs', colors: ['#ffe2a8'] });
  // The glowing glass of the lanterns, collected for the halos that `show` returns.
  const lanterns: Mesh[] = [];

  // Returns a group standing on the ground at this point, including on the hill. Parts added to it
  // use heights above the ground.
  const place = (x: number, z: number, heading = 0): Group =>
    kit.group(x, z, heading, campfireEarthHeight(x, z));
  /** Adds a contact shadow at the height of the ground, which may be on the hill. */
  function shadow(x: number, z: number, width: number, depth = width, heading = 0): void {
    // Adds the ground height to the one the kit has already set, instead of replacing it.
    kit.contactShadow(x, z, width, depth, heading).position.y += campfireEarthHeight(x, z);
  }
  const cushion = (size: Triple, at: Triple, color: string): Part => [
    'ellipsoid',
    size,
    at,
    color,
    { soft: true },
  ];

  // `at` is relative to `parent` and marks the base of the lantern, so it moves and turns with the
  // parent.
  function lantern(parent: Group, at: Triple, scale = 1): void {
    const lamp = new Group();
    lamp.position.set(...at);
    lamp.scale.setScalar(scale);
    parent.add(lamp);
    // The glass is picked by its place as the second part. Reordering the parts would put the halo
    // on another mesh.
    const [, glass] = add(lamp, [
      ['cylinder', [0.1, 0.11, 0.04], [0, 0.02, 0], IRON],
      ['box', [0.13, 0.2, 0.13], [0, 0.14, 0], LAMPLIGHT, { corner: 0.03, glow: true }],
      ['cylinder', [0.03, 0.11, 0.06], [0, 0.27, 0], IRON],
      ['ring', [0.04, 0.008], [0, 0.32, 0], IRON],
    ]);
    if (glass) lanterns.push(glass);
  }
  function logBench({ x, y, z, heading, length, radius = 0.27 }: Log): void {
    // Uses `y` as given, unlike `place`, so callers on the hill add its height themselves. This
    // also lets logs be stacked. The shadow below still lies on the ground.
    const log = kit.group(x, z, heading, y);
    add(log, [
      ['cylinder', [radius, 1.06 * radius, length], [0, 0, 0], bark, { turn: LYING_ACROSS }],
      ...SIDES.flatMap((side): Part[] => [
        [
          'cylinder',
          [0.93 * radius, 0.93 * radius, 0.02],
          [side * (length / 2), 0, 0],
          '#e2b583',
          { turn: LYING_ACROSS },
        ],
        [
          'ring',
          [0.5 * radius, 0.012],
          [side * (length / 2 + 0.012), 0, 0],
          '#b98257',
          { turn: [0, Math.PI / 2, 0] },
        ],
      ]),
    ]);
    shadow(x, z, length + 0.4, 0.9, heading);
  }

  return {
    kit,
    add,
    lights,
    place,
    shadow,
    lantern,
    logBench,
    // Stands at y 0 without looking up the ground height. The `YXZ` order applies the lean along
    // the heading, and a negative lean tips the top towards the group's back. The collider stays
    // upright.
    pole(x: number, z: number, height: number, lean = 0, heading = 0): void {
      const pole = kit.cylinder(0.05, 0.075, height, [x, height / 2, z], WOOD);
      pole.rotation.set(lean, heading, 0, 'YXZ');
      kit.collider([0.3, 3, 0.3], [x, 1.5, z]);
    },
    /** Adds a post with a lantern that hangs over the trail behind the post. */
    lampPost(x: number, z: number, heading: number): void {
      const post = place(x, z, heading);
      add(post, [
        ['cylinder', [0.05, 0.075, 2.4], [0, 1.2, 0], WOOD],
        ['box', [0.06, 0.06, 0.5], [0, 2.32, -0.22], WOOD, { corner: 0.02 }],
      ]);
      // The lantern hangs below the arm at 2.32, close to the arm's outer end at z -0.47.
      lantern(post, [0, 1.92, -0.4], 1.2);
      kit.collider([0.3, 2, 0.3], [x, 1, z]);
    },
    stool(x: number, z: number): void {
      add(place(x, z), [
        ['cylinder', [0.31, 0.26, 0.4], [0, 0.2, 0], WOOD],
        ['cylinder', [0.3, 0.3, 0.06], [0, 0.42, 0], LIGHT_WOOD],
      ]);
      shadow(x, z, 0.9);
    },
    pouf(x: number, z: number, color: string): void {
      add(place(x, z), [
        ['cylinder', [0.36, 0.38, 0.26], [0, 0.13, 0], color, { soft: true }],
        cushion([0.38, 0.12, 0.38], [0, 0.26, 0], color),
      ]);
      shadow(x, z, 1);
    },
    blanket({ x, z, size, colors }: Blanket): void {
      const map = kit.canvasTexture(128, paint => {
        paint.fillStyle = colors[0];
        paint.fillRect(0, 0, 128, 128);
        paint.fillStyle = colors[1];
        // Paints 8 by 8 squares of 16 pixels. Square 1 is in column 1 and row 0, an odd sum, so it
        // is painted. Square 9 is in column 1 and row 1 and keeps the background.
        for (let square = 0; square < 64; square++) {
          const [column, row] = [square % 8, Math.floor(square / 8)];
          if ((column + row) % 2) paint.fillRect(16 * column, 16 * row, 16, 16);
        }
      });
      // Keeps the edges of the squares sharp when the small texture is enlarged.
      map.magFilter = NearestFilter;
      const cloth = kit.surface({ map, roughness: 1 }, 1);
      // The cloth is flat and takes the ground height at its centre. The extra 0.045 keeps it
      // above level ground.
      const at: Triple = [x, campfireEarthHeight(x, z) + 0.045, z];
      kit.mesh(kit.track(new PlaneGeometry(...size)), cloth, at).rotation.set(...FACING_UP);
    },
    /** Adds the wires and bulbs, and returns the halos of all lights. Call this after building the camp. */
    show(parent: Group): Halo[] {
      parent.updateMatrixWorld(true);
      const around = lanterns.map((lamp): Halo => {
        // A lantern's own position is relative to its parent, which may be turned or raised, so
        // the halo needs the world position.
        const { x, y, z } = lamp.getWorldPosition(new Vector3());
        return { at: [x, y, z], size: 2.2, color: '#ff9c48', strength: 0.5 };
      });
      return [...lights.show(parent), ...around];
    },
  };
}

/**
 * Derived from the function, so a new piece becomes available to the builders without a second
 * declaration.
 */
export type CampPieces = ReturnType<typeof createCampPieces>;
