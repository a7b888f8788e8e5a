/*
 * Builds the fixed surroundings of a room that is 24 m wide, 20 m deep and 5.5 m high, from the
 * floor to the lights. Most of the layout stands in tables that the functions loop over. What may
 * be needed after building, such as the ceiling, the hanging group and the halos, is returned.
 */
import { Color, type Group, type Mesh, type MeshStandardMaterial } from 'three';
import { SIDES } from '#scene/pieces.ts';
import { layFlatRing } from '../kit/furnishings/flatRing.ts';
import { createStringLights } from '../kit/furnishings/stringLights.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet, FACING_DOWN, FACING_UP } from '../kit/sheets.ts';

const { PI } = Math;
const HEIGHT = 5.5;
const PLASTER = '#f7e4d2';
const PANEL = 1.2;

/**
 * Width, x, z and heading of each wall. The headings turn the fronts into the room, so positive
 * distances within a wall's group lead inwards.
 */
const WALLS = [
  [24, 0, -10, 0],
  [24, 0, 10, PI],
  [20, -12, 0, PI / 2],
  [20, 12, 0, -PI / 2],
] as const;
/** The trims along the walls: height, depth, height of the centre, distance from the wall, and colour. */
const TRIMS = [
  [1.25, 0.08, 0.625, 0.04, '#c9692f'],
  [0.08, 0.15, 1.27, 0.075, '#8d3f17'],
  [0.13, 0.13, 0.065, 0.065, '#7a3514'],
] as const;
/**
 * Centre x and z, the two radii, the colour and the border colour.
 */
const RUGS = [
  [0, -5, 3.3, 2.3, '#e2693f', '#c8532f'],
  [-8, 6.4, 2.9, 2, '#3fae9e', '#2f9282'],
  [-9.2, -6.9, 2.1, 1.5, '#6b4aa6', '#4a3278'],
] as const;
const CEILING_LAMPS = [
  [-5, -4.5],
  [5, -2],
  [-5, 4.5],
  [5, 5.5],
] as const;

/** Builds the floor, the ceiling, and walls with wooden panels in their lower part. */
export function buildShell(kit: RoomKit): { boards: MeshStandardMaterial; ceiling: Mesh } {
  // The top of this slab is at -0.16 + 0.12 = -0.04, which keeps it from flickering through the
  // boards at 0.
  kit.box([24.4, 0.24, 20.4], [0, -0.16, 0], '#4a2a1a');
  const boards = kit.surface({ color: '#ffa86f', roughness: 0.72 }, 0);
  addSheet(kit, { size: [24, 20], material: boards, at: [0, 0, 0], turn: FACING_UP });

  const plaster = kit.material(PLASTER);
  Object.assign(plaster, { emissive: new Color('#3a2112'), emissiveIntensity: 0.12 });
  for (const [width, x, z, heading] of WALLS) {
    const wall = kit.group(x, z, heading);
    addSheet(kit, { size: [width, HEIGHT], material: plaster, at: [0, HEIGHT / 2, 0], parent: wall });
    for (const [height, depth, y, inset, color] of TRIMS)
      kit.box([width, height, depth], [0, y, inset], color, 0, wall);
    // Subtracting 1 keeps the last panel on the wall: a 20 m wall gets 16 panels, centred from -9
    // to 9, and a 17th would be at 10.2, past the end at 10.
    for (let panel = 0; panel < width / PANEL - 1; panel++)
      kit.box([0.98, 0.86, 0.03], [-width / 2 + 1 + PANEL * panel, 0.67, 0.09], '#d67c40', 0.014, wall);
    kit.collider([width, HEIGHT, 0.2], [x, HEIGHT / 2, z], heading);
  }
  const paint = kit.surface({ color: '#f3e2d0', emissive: '#a06a48', emissiveIntensity: 0.2 });
  const ceiling = addSheet(kit, { size: [24, 20], material: paint, at: [0, HEIGHT, 0], turn: FACING_DOWN });
  return { boards, ceiling };
}

/**
 * Stacks three flat layers per rug, at slightly different heights so that they don't flicker: a
 * border 0.1 m larger than the rug, the rug itself, and a ring at 86% of its size.
 */
export function layRugs(kit: RoomKit): void {
  for (const [x, z, wide, deep, color, border] of RUGS) {
    layFlatRing(kit, {
      x,
      z,
      y: 0.014,
      radii: [wide + 0.1, deep + 0.1],
      material: kit.material(border, true),
    });
    layFlatRing(kit, { x, z, y: 0.02, radii: [wide, deep], material: kit.material(color, true) });
    layFlatRing(kit, {
      x,
      z,
      y: 0.022,
      radii: [0.86 * wide, 0.86 * deep],
      hole: 0.95,
      material: kit.material(border, true),
    });
  }
}

/** Adds the lamps on the ceiling. The returned group is hidden in the view from above, but the light stays on. */
export function hangCeilingLights(kit: RoomKit): { hanging: Group; halos: Halo[] } {
  const hanging = kit.group(0, 0, 0);
  for (const [x, z] of CEILING_LAMPS) {
    kit.cylinder(0.55, 0.5, 0.06, [x, 5.47, z], '#d8cbb9', hanging);
    kit.cylinder(0.44, 0.44, 0.02, [x, 5.43, z], '#fff3df', hanging, true);
    // The light isn't given the group, so hiding the lamps doesn't switch it off.
    kit.light([x, 5, z], '#ffe2c0', 14, 15);
  }
  for (const side of SIDES) {
    kit.box([23.7, 0.035, 0.035], [0, 5.38, side * 9.92], '#ffd9a8', 0, hanging, false, true);
    // The box is longest along x, so it takes a quarter turn to run along the side wall.
    kit.box([19.7, 0.035, 0.035], [side * 11.92, 5.38, 0], '#ffd9a8', 0, hanging, false, true).rotation.y =
      PI / 2;
  }
  // This reaches only the children present now, so it must come after the last lamp and strip.
  for (const part of hanging.children) part.castShadow = false;
  return {
    hanging,
    halos: CEILING_LAMPS.map(([x, z]) => ({ at: [x, 5.3, z], size: 3, color: '#ffd9a4', strength: 0.14 })),
  };
}

export function hangPartyLights(kit: RoomKit, root: Group): Halo[] {
  const lights = createStringLights(kit, {
    name: 'party-bulbs',
    colors: ['#ffd27a', '#ff9a8a', '#8fe0d0', '#ffe9c0'],
    radius: 0.055,
  });
  const corners = [
    [4.2, 4.3, -9.8],
    [8, 4.3, -9.8],
    [11.8, 4.3, -9.7],
    [11.8, 4.3, -5],
    [11.8, 4.3, -0.3],
    [11.8, 4.3, 4.4],
  ] as const;
  // The first corner is cut off, so `at` is the index of the corner before `to`: six corners give
  // five strings.
  for (const [at, to] of corners.slice(1).entries()) {
    const from = corners[at];
    if (from) lights.hang({ from, to, sag: 0.27, spacing: 0.42 });
  }
  return lights.show(root);
}
