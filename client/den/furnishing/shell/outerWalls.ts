import { type Group, MeshBasicMaterial, PlaneGeometry } from 'three';
import type { WallName } from '#contract/places/denLayout.ts';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { FACING_UP } from '#rooms/themes/kit/sheets.ts';
import { withStops } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import { shade } from '../toolkit/colors.ts';
import { type DenSite, TRIM_COLOR, WAINSCOT_COLOR, WALL_HEIGHT } from './site.ts';
import type { Wallpaper } from './wallpaper.ts';

/** Returns the positions of the panels in the lower part of a wall, evenly spaced. */
export function getPanelPositions(length: number): readonly number[] {
  const places: number[] = [];
  for (let at = 0.55 - length / 2; at < length / 2 - 0.3; at += 0.9) places.push(at);
  return places;
}

/**
 * The rotation of each wall about y, and a tiny offset that separates its trim from that of the next
 * wall, to avoid z-fighting.
 */
const WALLS: readonly (readonly [name: WallName, turn: number, offset: number])[] = [
  ['N', 0, 0],
  ['W', Math.PI / 2, 0.0008],
  ['E', -Math.PI / 2, 0.0016],
  ['S', Math.PI, 0.0024],
];

const panelling = (length: number, offset: number): readonly Part[] => [
  ['box', [length, 1, 0.04], [0, 0.5, 0.02], WAINSCOT_COLOR],
  ...getPanelPositions(length).map(
    (x): Part => ['box', [0.7, 0.62, 0.03], [x, 0.5, 0.05], shade(WAINSCOT_COLOR, 0.97)],
  ),
  ['box', [length, 0.06, 0.07], [0, 1.02 + offset, 0.04], TRIM_COLOR, { corner: 0.02 }],
];
const skirting = (length: number, offset: number): Part => [
  'box',
  [length, 0.16, 0.05],
  [0, 0.08 + offset, 0.03],
  shade(WAINSCOT_COLOR, 0.9),
  { corner: 0.01 },
];
const crown = (length: number, offset: number): readonly Part[] => [
  ['box', [length, 0.1, 0.1], [0, 3.37 - offset, 0.05], TRIM_COLOR, { corner: 0.02 }],
  ['box', [length, 0.05, 0.14], [0, 3.3 - offset, 0.07], TRIM_COLOR, { corner: 0.02 }],
];

/** Adds the shadow along the foot of each wall. */
function layWallShades({ half, kit, tools }: DenSite): void {
  const map = tools.painted('wall shade', [16, 64], context => {
    context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 64), [
      [0, 'rgba(0,0,0,.45)'],
      [1, 'rgba(0,0,0,0)'],
    ]);
    context.fillRect(0, 0, 16, 64);
  });
  const material = kit.track(new MeshBasicMaterial({ map, transparent: true, depthWrite: false }));
  const strip = kit.track(new PlaneGeometry(2 * half, 1.4).rotateX(FACING_UP[0]));
  for (const [, turn] of WALLS) {
    const band = kit.mesh(strip, material, place(half - 0.7, turn, 0.015));
    band.rotation.y = turn;
    band.receiveShadow = false;
  }
}

/** Returns the point at the distance `away` from the middle of the room, towards the wall with this rotation. */
const place = (away: number, turn: number, y = 0): Triple => [
  -away * Math.sin(turn),
  y,
  -away * Math.cos(turn),
];

/**
 * Builds the outer walls without windows, and the skirting and crowns of all four. Returns the crowns, which would hide the
 * edge of the room in the view from above.
 */
export function buildOuterWalls(site: DenSite, wallpaper: Wallpaper, glazed: ReadonlySet<WallName>): Group {
  const { half, kit, tools } = site;
  const length = 2 * half;
  const walls = kit.group(0, 0, 0);
  const crowns = kit.keepTogether(kit.group(0, 0, 0));
  for (const [name, turn, offset] of WALLS) {
    const isWhole = name !== 'S' && !glazed.has(name);
    if (isWhole)
      wallpaper.hang({ size: [length, WALL_HEIGHT], at: place(half, turn, WALL_HEIGHT / 2), turn });
    tools.add(tools.addGroup(walls, place(half, turn), [0, turn, 0]), [
      ...(isWhole && wallpaper.hasPanels ? panelling(length, offset) : []),
      skirting(length, offset),
    ]);
    tools.add(tools.addGroup(crowns, place(half, turn), [0, turn, 0]), crown(length, offset));
  }
  layWallShades(site);
  return crowns;
}
