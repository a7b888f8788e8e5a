/*
 * Builds the walls that stand inside the room and returns them as two groups, bodies and
 * dressings, along with the doors. Every wall first becomes a plan whose x runs along the wall,
 * and its parts are placed in a frame turned to match. Colliders are the exception: they are given
 * in room coordinates. A wall with a door becomes two jambs and a header, while a solid one is
 * lengthened into the walls it meets, then papered and trimmed. A wall's index in the den's list
 * must stay intact, because its neighbours are looked up through it.
 */
import type { Group } from 'three';
import type { DenWall } from '#contract/places/denLayout.ts';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { isStyledDoor } from '#rules/den/room/walls.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../toolkit/colors.ts';
import { buildDoor, DOOR_HEIGHT, type InteriorDoor } from './door.ts';
import { getPanelPositions } from './outerWalls.ts';
import { type DenSite, TRIM_COLOR, WAINSCOT_COLOR, WALL_HEIGHT } from './site.ts';
import { getSlideSide, getWallEnds, planWall, type WallPlan } from './wallPlan.ts';
import type { Wallpaper } from './wallpaper.ts';

/**
 * The faces lie 0.07 from the middle of the wall, and the depths of paper and trim below build on
 * that.
 */
const THICKNESS = 0.14;
const JAMB = 0.1;
/** How far a wall extends into another wall that it meets. */
const INTO_WALL = 0.088;

/** Returns the depth of a wall at its foot, including the skirting on both sides. */
const footDepth = (hasPanels: boolean) => (hasPanels ? 0.26 : 0.17);
const headerColor = (color: string) => shade(color, 1.12);

/**
 * `length` includes both jambs, so a doorway of 1.2 leaves 1.0 clear between them. The header
 * fills the height from the door to the top of the wall.
 */
const doorwayParts = (length: number, color: string): readonly Part[] => [
  ...SIDES.map(
    (side): Part => [
      'box',
      [JAMB, WALL_HEIGHT, 0.17],
      [side * (length / 2 - JAMB / 2), WALL_HEIGHT / 2, 0],
      TRIM_COLOR,
      { corner: 0.008 },
    ],
  ),
  [
    'box',
    [length - 2 * JAMB, WALL_HEIGHT - DOOR_HEIGHT, THICKNESS],
    [0, (WALL_HEIGHT + DOOR_HEIGHT) / 2, 0],
    headerColor(color),
    { corner: 0.004 },
  ],
  ['box', [length, 0.08, 0.19], [0, DOOR_HEIGHT, 0], TRIM_COLOR, { corner: 0.008 }],
  ['box', [length, 0.07, 0.18], [0, 3.365, 0], TRIM_COLOR, { corner: 0.008 }],
];

type Dressing = {
  readonly length: number;
  /** Distance along the wall from its middle to the middle of the trim. */
  readonly middle: number;
  readonly hasPanels: boolean;
  /** A tiny offset that separates this wall's rails from those of other walls, to avoid z-fighting. */
  readonly offset: number;
};

/** Returns the trim of a solid wall: panels, rails, skirting and crown. */
function dressingParts({ length, middle, hasPanels, offset }: Dressing): readonly Part[] {
  // Each layer reaches further out than the last: the wainscot starts at the wall's face and ends
  // at 0.10, the raised panels end at 0.12 and the rail at 0.125. The skirting reaches 0.13, so it
  // covers them all at the foot.
  const panels = SIDES.flatMap((side): Part[] => [
    ['box', [length, 1, 0.03], [middle, 0.5, side * 0.085], WAINSCOT_COLOR],
    ...getPanelPositions(length).map((at): Part => {
      const color = shade(WAINSCOT_COLOR, 0.97);
      return ['box', [0.7, 0.62, 0.03], [middle + at, 0.5, side * 0.105], color, { corner: 0.02 }];
    }),
    ['box', [length, 0.06, 0.07], [middle, 1.02 + offset, side * 0.09], TRIM_COLOR, { corner: 0.01 }],
  ]);
  // The crown moves down by the offset while rail and skirting move up. Its top would be level
  // with the wall at 3.4, so moving it up would make it stick out.
  return [
    ...(hasPanels ? panels : []),
    ['box', [length, 0.16, footDepth(hasPanels)], [middle, 0.08 + offset, 0], TRIM_COLOR, { corner: 0.008 }],
    ['box', [length, 0.07, 0.18], [middle, 3.365 - offset, 0], TRIM_COLOR, { corner: 0.008 }],
  ];
}

export function buildInteriorWalls(site: DenSite, wallpaper: Wallpaper) {
  const { den, half, kit, tools } = site;
  const all = den.walls ?? [];
  const walls = kit.keepTogether(kit.group(0, 0, 0));
  const dressings = kit.keepTogether(kit.group(0, 0, 0));
  const doors: InteriorDoor[] = [];
  const frameIn = (parent: Group, { x, z, turn }: WallPlan) =>
    tools.addGroup(parent, [x, 0, z], [0, turn, 0]);
  // Turns a distance along the wall into a point in the room. With a turn of a quarter circle,
  // going 1 along the wall lowers z by 1, which matches the order of the plan's ends: south first,
  // then north.
  function block(plan: WallPlan, along: number, length: number, thickness: number): void {
    const [x, z] = [plan.x + Math.cos(plan.turn) * along, plan.z - Math.sin(plan.turn) * along];
    kit.collider([length, WALL_HEIGHT, thickness], [x, WALL_HEIGHT / 2, z], plan.turn);
  }

  function openDoorway(wall: DenWall, index: number, color: string): void {
    const plan = planWall(wall);
    const frame = frameIn(walls, plan);
    tools.add(frame, doorwayParts(plan.length, color));
    // Only the jambs block the way, so the opening itself stays passable.
    for (const side of SIDES) block(plan, side * (plan.length / 2 - JAMB / 2), JAMB, 0.17);
    if (!isStyledDoor(wall)) return;
    const width = plan.length - 2 * JAMB;
    doors.push(
      buildDoor(site, { frame, plan, wall, index, width, color, side: getSlideSide(all, index, half) }),
    );
  }

  function buildSolidWall(wall: DenWall, index: number, color: string): void {
    const plan = planWall(wall);
    const ends = getWallEnds(all, index, half);
    // A wall of length 3 that is joined only on its right becomes 3.088 long with its middle at
    // 0.044, which leaves the free left end exactly at -1.5.
    const [left, right] = ends.map(end => (end === 'joined' ? INTO_WALL : 0));
    const length = plan.length + (left ?? 0) + (right ?? 0);
    const middle = ((right ?? 0) - (left ?? 0)) / 2;
    // Runs from 0.0007 to 0.0042 and repeats after six walls.
    const offset = ((index % 6) + 1) * 0.0007;
    tools.add(frameIn(walls, plan), [
      [
        'box',
        [length, WALL_HEIGHT, THICKNESS],
        [middle, WALL_HEIGHT / 2, 0],
        headerColor(color),
        { corner: 0.004 },
      ],
    ]);
    const dressing = frameIn(dressings, plan);
    // A wall with its own colour shows its painted body instead of paper. The paper hangs 0.0005
    // in front of each face, and the piece on the negative side is turned round to face outwards.
    if (wall.color == null)
      for (const side of SIDES)
        wallpaper.hang({
          size: [length, WALL_HEIGHT],
          at: [middle, WALL_HEIGHT / 2, side * 0.0705],
          turn: side < 0 ? Math.PI : 0,
          parent: dressing,
        });
    tools.add(dressing, dressingParts({ length, middle, hasPanels: wallpaper.hasPanels, offset }));
    const capDepth = footDepth(wallpaper.hasPanels) + 0.024;
    // Covers each end that doesn't run into another wall. The cap reaches 0.004 past the end and
    // 0.012 past the skirting on both sides, which hides the cut ends of the trim.
    ends.forEach((end, at) => {
      if (end === 'joined') return;
      const x = (at ? 1 : -1) * (plan.length / 2 - 0.048);
      tools.add(dressing, [
        ['box', [0.104, 3.398, capDepth], [x, WALL_HEIGHT / 2, 0], TRIM_COLOR, { corner: 0.008 }],
      ]);
    });
    block(plan, middle, length, THICKNESS);
  }

  all.forEach((wall, index) => {
    const color = wall.color ?? den.wall;
    if (wall.door) openDoorway(wall, index, color);
    else buildSolidWall(wall, index, color);
  });
  return { walls, dressings, doors };
}
