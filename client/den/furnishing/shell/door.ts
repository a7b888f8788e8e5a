/*
 * Builds the doors between rooms: hinged, double, glass, sliding or curtain. buildDoor lets
 * makeDoor choose by the wall's style and receives the leaves with a pose function that moves
 * them. It then adds a blocker unless the door is a curtain, and closes the door. Poses set
 * absolute positions from the given opening, so they can be called in any order and as often as
 * needed.
 */
import { BoxGeometry, DoubleSide, type Group, Mesh } from 'three';
import type { DenWall } from '#contract/places/denLayout.ts';
import { FACING_FRONT, LYING_ACROSS, type Part } from '#rooms/themes/kit/parts.ts';
import { DOOR_COLORS } from '#rules/den/room/walls.ts';
import { SIDES } from '#scene/pieces.ts';
import { BRASS_COLOR, shade } from '../toolkit/colors.ts';
import { curtainGeometry, ROD_COLOR } from './curtain.ts';
import type { DenSite } from './site.ts';
import type { WallPlan } from './wallPlan.ts';

export const DOOR_HEIGHT = 2.15;
/**
 * Leaves 3 cm free below the lintel.
 */
const LEAF_HEIGHT = DOOR_HEIGHT - 0.03;
/** How far a hinged door opens, in radians. */
const SWING = 1.3;

/** Shows a door partly open: 0 is closed, 1 is open. Hinged doors swing in the given direction. */
type Pose = (open: number, direction: -1 | 1) => void;

/**
 * What the rest of the den needs to move a door, click it and be stopped by it.
 */
export type InteriorDoor = {
  /** The index of its doorway among the den's walls. */
  readonly index: number;
  readonly plan: WallPlan;
  readonly pose: Pose;
  /** The moving parts, which also receive clicks. */
  readonly leaves: readonly Group[];
  /** Blocks the way while the door is closed; null for curtains, which never do. */
  readonly blocker: Mesh | null;
};

type Doorway = {
  /** The wall's group, with x along the wall. */
  readonly frame: Group;
  readonly plan: WallPlan;
  readonly wall: DenWall;
  readonly index: number;
  readonly width: number;
  /** The colour of the wall. */
  readonly color: string;
  /** The direction in which a sliding door opens. */
  readonly side: -1 | 1;
};

/**
 * One knob on each face, 10 cm from the free edge, since the hinge is at x 0.
 */
const knobs = (width: number): readonly Part[] =>
  SIDES.map(face => [
    'cylinder',
    [0.025, 0.025, 0.07],
    [width - 0.1, 1, face * 0.04],
    BRASS_COLOR,
    { turn: FACING_FRONT },
  ]);

/** A leaf that extends from its hinge along x. */
function woodenLeaf(width: number, color: string): readonly Part[] {
  // The minimum keeps the panel's width positive on very narrow leaves, such as halves of a double
  // door: a leaf of 0.2 would otherwise give -0.02.
  const panelWidth = Math.max(0.1, width - 0.22);
  return [
    ['box', [width, LEAF_HEIGHT, 0.045], [width / 2, LEAF_HEIGHT / 2, 0], color, { corner: 0.008 }],
    ...SIDES.flatMap(face =>
      [0.27, 0.73].map(
        (up): Part => [
          'box',
          [panelWidth, 0.36 * LEAF_HEIGHT, 0.02],
          [width / 2, up * LEAF_HEIGHT, face * 0.02],
          shade(color, 1.14),
          { corner: 0.006 },
        ],
      ),
    ),
    ...knobs(width),
  ];
}

function glassLeaf({ tools }: DenSite, width: number, color: string): readonly Part[] {
  // Width, height, x and y of the bottom and top rails and the two uprights.
  const bars = [
    [width, 0.06, width / 2, 0.03],
    [width, 0.06, width / 2, LEAF_HEIGHT - 0.03],
    [0.06, LEAF_HEIGHT, 0.03, LEAF_HEIGHT / 2],
    [0.06, LEAF_HEIGHT, width - 0.03, LEAF_HEIGHT / 2],
  ] as const;
  // The pane ends 5 cm from each edge and the bars are 6 cm wide, so it reaches 1 cm into them.
  return [
    ...bars.map(([w, h, x, y]): Part => ['box', [w, h, 0.05], [x, y, 0], color, { corner: 0.005 }]),
    [
      'box',
      [width - 0.1, LEAF_HEIGHT - 0.1, 0.012],
      [width / 2, LEAF_HEIGHT / 2, 0],
      tools.clearGlassMaterial,
    ],
    ...knobs(width),
  ];
}

type Door = Pick<InteriorDoor, 'leaves' | 'pose'>;

/** Builds a door with one leaf, or with two that open like a gate. */
function hingedDoor(
  { kit, tools }: DenSite,
  { frame, width }: Doorway,
  leaf: readonly Part[],
  sides: readonly (-1 | 1)[],
): Door {
  // Side 1 hinges at the left end and side -1 at the right. All leaves share one part list, which
  // runs along positive x.
  const leaves = sides.map(side => {
    const pivot = kit.keepTogether(tools.addGroup(frame, [(-side * width) / 2, 0, 0]), true);
    // A scale of -1 mirrors the leaf, so that it reaches from the right hinge back to the middle.
    pivot.scale.x = side;
    tools.add(pivot, leaf);
    return pivot;
  });
  return {
    leaves,
    pose(open, direction) {
      leaves.forEach((pivot, at) => {
        // The side's sign makes both leaves of a double door swing the same way. With direction 1
        // and open 1, the left leaf turns by -1.3 and the right by 1.3, and both move towards
        // positive z.
        pivot.rotation.y = -SWING * (sides[at] ?? 1) * direction * open;
      });
    },
  };
}

function slidingDoor({ kit, tools }: DenSite, { frame, width, side }: Doorway, color: string): Door {
  // The panel is 3 cm wider than the opening at each side, so no gap shows when it is closed.
  const [panelWidth, height] = [width + 0.06, DOOR_HEIGHT - 0.05];
  const batten = shade(color, 0.8);
  // The rail covers both end positions. For width 1 and side 1 it runs from -0.65 to 1.65, while
  // the panel's edges lie between -0.53 and 1.55.
  tools.add(frame, [
    [
      'box',
      [2 * width + 0.3, 0.05, 0.05],
      [(side * width) / 2, DOOR_HEIGHT + 0.1, 0.15],
      '#2a2f36',
      { corner: 0.005 },
    ],
  ]);
  const panel = kit.keepTogether(tools.addGroup(frame, [0, 0, 0]), true);
  // The handle is near the edge that faces away from the opening direction.
  tools.add(
    panel,
    tools.wooden([
      ['box', [panelWidth, height, 0.04], [0, height / 2 + 0.02, 0.15], color, { corner: 0.008 }],
      ['box', [width, 0.09, 0.02], [0, 0.35, 0.17], batten, { corner: 0.004 }],
      ['box', [width, 0.09, 0.02], [0, DOOR_HEIGHT - 0.4, 0.17], batten, { corner: 0.004 }],
      ['box', [0.03, 0.3, 0.03], [-side * (panelWidth / 2 - 0.1), 1, 0.19], '#c9ced4', { corner: 0.004 }],
    ]),
  );
  return {
    leaves: [panel],
    // A sliding door takes no notice of the direction.
    pose(open) {
      panel.position.x = side * (width + 0.02) * open;
    },
  };
}

function curtainDoor({ kit, tools }: DenSite, { frame, width }: Doorway, color: string): Door {
  const cloth = tools.cachedMaterial(`curtain ${color}`, () =>
    kit.surface({ color, roughness: 1, side: DoubleSide }, 1),
  );
  // Each cloth is 3 cm wider than half the opening, so the closed pair overlaps in the middle.
  const [clothWidth, height] = [width / 2 + 0.03, DOOR_HEIGHT - 0.08];
  // The height is the same for all curtains, so the width alone identifies the shape.
  const shape = tools.cachedGeometry(`curtain ${width}`, () => curtainGeometry(clothWidth, height));
  tools.add(frame, [
    [
      'cylinder',
      [0.015, 0.015, width + 0.1],
      [0, DOOR_HEIGHT - 0.04, 0.05],
      ROD_COLOR,
      { turn: LYING_ACROSS },
    ],
  ]);
  // SIDES only sets the number of cloths here. Their places come from their index in pose.
  const leaves = SIDES.map(() => {
    const panel = kit.keepTogether(tools.addGroup(frame, [0, height / 2 + 0.02, 0.05]), true);
    kit.mesh(shape, cloth, [0, 0, 0], panel);
    return panel;
  });
  return {
    leaves,
    pose(open) {
      // A fully open cloth shrinks to 0.32 of its width.
      const gathered = 1 - 0.68 * open;
      leaves.forEach((panel, at) => {
        panel.scale.x = gathered;
        // Moves the centre as the cloth shrinks, so that the outer edge stays at the side of the
        // opening. For width 1 and open 1, the cloth is about 0.17 wide, centred at 0.415 and ends
        // at 0.5.
        panel.position.x = (at ? 1 : -1) * (width / 2 - (clothWidth * gathered) / 2);
      });
    },
  };
}

/**
 * The wall's doorColor wins over the style's default. A curtain derives its default from the
 * wall's colour instead, and any style not listed becomes a single wooden door.
 */
function makeDoor(site: DenSite, doorway: Doorway): Door {
  const { wall, width, color } = doorway;
  switch (wall.style) {
    case 'glass':
      return hingedDoor(site, doorway, glassLeaf(site, width, wall.doorColor ?? DOOR_COLORS.glass), [1]);
    case 'double':
      return hingedDoor(
        site,
        doorway,
        site.tools.wooden(woodenLeaf(width / 2, wall.doorColor ?? DOOR_COLORS.double)),
        [1, -1],
      );
    case 'sliding':
      return slidingDoor(site, doorway, wall.doorColor ?? DOOR_COLORS.sliding);
    case 'curtain':
      return curtainDoor(site, doorway, wall.doorColor ?? shade(color, 1.5));
    default:
      return hingedDoor(
        site,
        doorway,
        site.tools.wooden(woodenLeaf(width, wall.doorColor ?? DOOR_COLORS.wood)),
        [1],
      );
  }
}

export function buildDoor(site: DenSite, doorway: Doorway): InteriorDoor {
  const { wall, index, plan, width } = doorway;
  const door = makeDoor(site, doorway);
  let blocker: Mesh | null = null;
  if (wall.style !== 'curtain') {
    blocker = new Mesh(site.kit.track(new BoxGeometry(width, DOOR_HEIGHT, 0.12)));
    // Placed by the plan's position and turn, not relative to the doorway's frame, so it must not
    // become a child of that frame.
    blocker.position.set(plan.x, DOOR_HEIGHT / 2, plan.z);
    blocker.rotation.y = plan.turn;
  }
  // Needed for curtains above all: both cloths are created in the middle and only get their places
  // from the first pose.
  door.pose(0, 1);
  return { ...door, index, plan, blocker };
}
