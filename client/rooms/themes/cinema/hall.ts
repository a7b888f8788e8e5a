/*
 * Builds the shell of the cinema, which is the carpeted floor, the walls and the ceiling, and then
 * dresses the side walls with curtains, pilasters, lamps and handrails. weaveCarpet has to run
 * first, because buildHall takes its material. The two also share a convention: the carpet's
 * texture coordinates are measured in room units.
 */
import { Color, type MeshStandardMaterial, RepeatWrapping, SphereGeometry, Vector3 } from 'three';
import {
  CINEMA_ARC_CENTRE,
  CINEMA_FIRST_ARC,
  CINEMA_HALL,
  CINEMA_STAGE,
  CINEMA_TIER_DEPTH,
  cinemaFloorHeight,
} from '#rules/rooms/cinema.ts';
import { fillDisc, strokeLine } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet, FACING_DOWN, FACING_UP } from '../kit/sheets.ts';
import { hangCurtain } from './curtains.ts';

export const GOLD = '#c99a4a';
export const DARK = '#1d0a0b';
const WALL = '#5a1419';

const { PI } = Math;
const { halfWidth, halfDepth, height } = CINEMA_HALL;
const CARPET_TILE = 1.2;
/** The part of the side walls that is covered by curtains, next to the seats. */
const DRAPED = { from: CINEMA_STAGE.frontZ, length: 15 };
const SCONCES = [-8, -3.6, 0.8];

export function weaveCarpet(kit: RoomKit): MeshStandardMaterial {
  const map = kit.canvasTexture(256, paint => {
    paint.fillStyle = '#6a1016';
    paint.fillRect(0, 0, 256, 256);
    for (let fleck = 0; fleck < 2500; fleck++) {
      paint.fillStyle = kit.random() > 0.5 ? '#741319' : '#5f0d13';
      paint.fillRect(256 * kit.random(), 256 * kit.random(), 2, 2);
    }
    // Strokes the diamond twice, so that the narrow line lies in the middle of the wide one. Its
    // corners touch the middles of the tile's edges, where the neighbouring tiles continue it.
    for (const [color, width] of [
      ['#7a171d', 7],
      ['#a8673a', 2.5],
    ] as const) {
      paint.strokeStyle = color;
      paint.lineWidth = width;
      strokeLine(paint, [
        [128, 0],
        [256, 128],
        [128, 256],
        [0, 128],
        [128, 0],
      ]);
    }
    paint.fillStyle = '#b5703c';
    fillDisc(paint, [128, 128], 9);
  });
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.setScalar(1 / CARPET_TILE);
  map.anisotropy = 8;
  return kit.surface({ map, roughness: 1 }, 0.3);
}

/** Builds the floor, the walls and the ceiling, with colliders for people. */
export function buildHall(kit: RoomKit, carpet: MeshStandardMaterial): void {
  const [width, depth] = [2 * halfWidth, 2 * halfDepth];
  const floor = addSheet(kit, { size: [width, depth], material: carpet, at: [0, 0, 0], turn: FACING_UP });
  const uvs = floor.geometry.getAttribute('uv');
  // Stretches the coordinates from the range 0 to 1 into room units, as the repeat in weaveCarpet
  // expects. A floor 12 wide would show 12 / 1.2 = 10 tiles.
  for (let corner = 0; corner < uvs.count; corner++)
    uvs.setXY(corner, uvs.getX(corner) * width, uvs.getY(corner) * depth);

  // Makes the walls glow slightly, as if they reflected the light of the lamps.
  Object.assign(kit.material(WALL), { emissive: new Color('#6a1c1c'), emissiveIntensity: 0.3 });
  const middle = height / 2;
  for (const [length, x, z, turn, color] of [
    [width, 0, -halfDepth, 0, '#1a0709'],
    [width, 0, halfDepth, PI, WALL],
    [depth, -halfWidth, 0, PI / 2, WALL],
    [depth, halfWidth, 0, -PI / 2, WALL],
  ] as const) {
    const material = kit.material(color);
    addSheet(kit, { size: [length, height], material, at: [x, middle, z], turn: [0, turn, 0] });
    // Shifts the collider outwards by half its thickness, so that its inner face is flush with the
    // wall. Math.sign gives 0 on the axis where the wall is centred, which leaves that coordinate
    // alone.
    const outside = [x + 0.15 * Math.sign(x), middle, z + 0.15 * Math.sign(z)] as const;
    kit.collider([length, height, 0.3], outside, turn);
  }
  const ceiling = kit.material('#1c090b');
  addSheet(kit, { size: [width, depth], material: ceiling, at: [0, height, 0], turn: FACING_DOWN });
}

function addHandrail(kit: RoomKit, side: -1 | 1): void {
  const x = side * (halfWidth - 0.3);
  // Finds the z at which the round edge of a step crosses the rail's x. The edges are arcs around
  // CINEMA_ARC_CENTRE, so z follows from Pythagoras. The radius must not be smaller than the
  // rail's distance from the middle, or the root is NaN.
  const getStepEdge = (step: number) => {
    const radius = CINEMA_FIRST_ARC + CINEMA_TIER_DEPTH * step;
    return CINEMA_ARC_CENTRE.z + Math.sqrt(radius ** 2 - x ** 2);
  };
  const from = new Vector3(x, 0.95, getStepEdge(0) - 0.4);
  const to = new Vector3(x, 0.95 + 1.8, getStepEdge(6));
  const length = from.distanceTo(to);
  const middle = from.clone().lerp(to, 0.5);
  const rail = kit.cylinder(0.035, 0.035, length, [middle.x, middle.y, middle.z], GOLD);
  // A cylinder stands along y, and a quarter turn would lay it level along z. Subtracting the
  // slope raises its far end: if the rise were half the length, asin would give 30 degrees and the
  // turn would be 60.
  rail.rotation.x = PI / 2 - Math.asin((to.y - from.y) / length);
  for (let baluster = 0; baluster < 5; baluster++) {
    const top = from.clone().lerp(to, 0.04 + (baluster / 4) * 0.92);
    // The balusters differ in length, because each reaches from the rail down to the floor height
    // at its own place.
    const floor = cinemaFloorHeight(top.x, top.z);
    kit.cylinder(0.025, 0.025, top.y - floor, [x, (top.y + floor) / 2, top.z], GOLD);
  }
}

/** Adds velvet, gold and lamps next to the seats. Returns the halos of the lamps. */
export function dressSideWalls(kit: RoomKit, velvet: MeshStandardMaterial): Halo[] {
  // A quarter of a sphere: the lower half, and of that only the side with positive z. The heading
  // turns this side away from the wall.
  const bowl = kit.track(new SphereGeometry(0.36, 20, 8, 0, PI, PI / 2, PI / 2));
  const shine = kit.material('#f6e6cc', false, true);
  const halos: Halo[] = [];
  const middle = DRAPED.from + DRAPED.length / 2;
  for (const side of SIDES) {
    const heading = (-side * PI) / 2;
    const wall = side * halfWidth;
    hangCurtain(kit, velvet, {
      at: [wall - side * 0.1, height / 2, middle],
      size: [DRAPED.length, height],
      heading,
    });
    // Dividing by 6 puts the seven pilasters at both ends of the curtain and every 2.5 between
    // them.
    for (let pilaster = 0; pilaster < 7; pilaster++) {
      const z = DRAPED.from + (pilaster / 6) * DRAPED.length;
      kit.box([0.24, height, 0.3], [wall - side * 0.12, height / 2, z], '#2a0a0d', 0.03);
    }
    for (const y of [3.2, 6.6])
      kit.box([0.08, 0.07, DRAPED.length], [wall - side * 0.26, y, middle], GOLD, 0.02);
    for (const z of SCONCES) {
      const lamp = kit.mesh(bowl, shine, [wall - side * 0.24, 4.85, z]);
      lamp.rotation.y = heading;
      kit.box([0.2, 0.08, 0.26], [wall - side * 0.3, 4.46, z], GOLD, 0.03);
      kit.light([wall - side * 0.8, 4.9, z], '#ffb98a', 4.5, 7, 1.6);
      halos.push(
        { at: [wall - side * 0.45, 4.8, z], size: 3.6, color: '#ff8a4a', strength: 0.5 },
        { at: [wall - side * 0.45, 5.6, z], size: 5, color: '#ff6a3a', strength: 0.2 },
      );
    }
    addHandrail(kit, side);
  }
  return halos;
}
