/*
 * Supplies what is particular to backgammon on a 3D board: the fixed woodwork with its click
 * boxes, the checkers and dice for a state, and the flat highlights. `createBoardView` calls
 * `build` once, then asks for pieces and marks again on each redraw, so those are derived afresh
 * from the state and the selection. The `spot` and `kind` given to a piece let the shared code
 * recognise it in the next redraw and animate the difference. Clicks arrive as picks: a point
 * number, 'bar' or 'off'.
 */
import { BoxGeometry, type Group, Mesh, type Object3D, Shape, ShapeGeometry } from 'three';
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { BackgammonState } from '#rules/tablegames/backgammon/backgammonRules.ts';
import type { Piece, Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from '../board/boardColors.ts';
import { type BoardView, createBoardView } from '../board/boardView.ts';
import { createPlate } from '../board/markShapes.ts';
import type { MeshCache } from '../board/meshCache.ts';
import { setPick } from '../board/picking.ts';
import type { PlacedPiece } from '../board/pieceSet.ts';
import type { BoardPick, Mark } from '../board/play.ts';
import { block, flatRing, turned } from '../board/shapes.ts';
import {
  BACKGAMMON_GEOMETRY,
  getBarPosition,
  getCheckerPosition,
  getPointEdge,
  getPointMiddle,
  getPointSide,
  getSideSign,
  getTrayPosition,
} from './backgammonGeometry.ts';
import { type BackgammonSelection, backgammonBoardClick, getBackgammonMarks } from './backgammonPlay.ts';
import { createDie } from './dice.ts';
import { getUsedDice } from './diceRules.ts';

const { surface, pointWidth, pointLength, barX, trayX, trayZ } = BACKGAMMON_GEOMETRY;
/**
 * Wider than a checker, whose radius is 0.045, so that the soft rim of the shadow shows around it.
 */
const FOOT = 0.06;
const PLAYERS = [0, 1] as const;
const POINTS = Array.from({ length: 24 }, (_, point) => point);
/** Player index for the dice, which belong to neither player. */
const NOBODY = 2;

const COLORS = [
  { body: BOARD_COLORS.ivory, groove: '#d8c8a8' },
  { body: BOARD_COLORS.ebony, groove: '#241911' },
] as const;
const CHECKER: readonly Piece<'ball', 'body' | 'groove'>[] = [
  [
    turned([
      [0, 0],
      [0.041, 0],
      [0.045, 0.004],
      [0.045, 0.014],
      [0.041, 0.018],
      [0, 0.018],
    ]),
    'body',
    [0, 0, 0],
  ],
  [flatRing(0.03, 0.003), 'groove', [0, 0.018, 0]],
];
/**
 * Raised by half its height of 0.016, so that the underside is at y 0, from where a piece's
 * position is measured.
 */
const SLAB: typeof CHECKER = [[block([0.09, 0.016, 0.026], 0.005), 'body', [0, 0.008, 0]]];

type Player = (typeof PLAYERS)[number];

/** A `slab` is a checker in the tray, standing on edge. */
const describeChecker = (shape: 'checker' | 'slab', player: Player) => ({
  kind: `${shape} ${player}`,
  player,
  // The figure is cached under the same text as `kind`, so checkers that count as alike also share
  // one geometry.
  make: (cache: MeshCache) =>
    cache.figure(`${shape} ${player}`, {
      parts: shape === 'slab' ? SLAB : CHECKER,
      colors: COLORS[player],
      roughness: 0.4,
    }),
});

type Wood = 'frame' | 'field' | 'tray' | 'even' | 'odd';
/**
 * Colour and roughness. `MeshCache.wood` caches by colour alone, so two entries with the same
 * colour would also get the same roughness.
 */
const WOODS = {
  frame: ['#5a3a22', 0.7],
  field: ['#d9c296', 0.85],
  tray: ['#3b2516', 0.9],
  even: ['#a63a2b', 0.8],
  odd: ['#35524a', 0.8],
} as const;

/** A long triangle with a rounded tip that points away from the nearest player. */
function pointShape(): ShapeGeometry {
  // Leaves 0.004 free on each side, so the triangle is 0.008 narrower than the point's click box.
  const half = pointWidth / 2 - 0.004;
  const shape = new Shape();
  shape.moveTo(-half, 0).lineTo(half, 0);
  shape.quadraticCurveTo(0.012, pointLength * 0.92, 0, pointLength);
  shape.quadraticCurveTo(-0.012, pointLength * 0.92, -half, 0);
  // The outline stands in the xy plane. A quarter turn lays it flat with its face up, and the tip
  // then points to -z.
  return new ShapeGeometry(shape, 8).rotateX(-Math.PI / 2);
}

/**
 * Only the z of the trays is mirrored, so both lie at the same end of the board, one for each
 * player.
 */
const WOODWORK: readonly Piece<'ball', Wood>[] = [
  [block([1.48, 0.026, 1.24], 0.012), 'frame', [0, 0.013, 0]],
  ...PLAYERS.flatMap((player): Piece<'ball', Wood>[] => [
    [block([1.48, 0.05, 0.036], 0.012), 'frame', [0, 0.025, getSideSign(player) * 0.602]],
    [block([0.016, 0.05, 1.24], 0.007), 'frame', [getSideSign(player) * 0.732, 0.025, 0]],
    [block([0.12, 0.004, 0.56], 0.001), 'tray', [trayX, 0.028, getSideSign(player) * trayZ]],
  ]),
  ...[-0.405, 0.265].map(
    (x): Piece<'ball', Wood> => [block([0.59, 0.004, 1.16], 0.001), 'field', [x, 0.028, 0]],
  ),
  [block([0.08, 0.02, 1.2], 0.008), 'frame', [barX, 0.031, 0]],
  ...POINTS.map((point): Piece<'ball', Wood> => {
    const { x, z } = getPointEdge(point);
    // Points on the positive side keep the tip towards -z. The others need half a turn, so that
    // their tips face +z.
    const turn = getPointSide(point) > 0 ? 0 : Math.PI;
    // The top of the field is at 0.028 + 0.004 / 2 = 0.03. The extra 0.0005 keeps the triangles
    // from flickering against it.
    return [pointShape, point % 2 ? 'odd' : 'even', [x, 0.0305, z], undefined, [0, turn, 0]];
  }),
];

function build(cache: MeshCache, board: Group): void {
  const wood = cache.solids('board', WOODWORK, paint => {
    const [color, roughness] = WOODS[paint];
    return cache.wood(color, roughness);
  });
  for (const part of wood) part.receiveShadow = true;
  board.add(...wood);

  // Clicks are detected by invisible boxes.
  const put = (size: Triple, at: Triple, pick: BoardPick) => {
    // The size becomes part of the key, as in 'pick/0.08,0.02,1.2', so the boxes of all points
    // share one geometry.
    const box = new Mesh(
      cache.geometry(`pick/${size}`, () => new BoxGeometry(...size)),
      cache.material(WOODS.frame[0]),
    );
    box.position.set(...at);
    // This only stops the box from being drawn. The raycaster of three ignores `visible`, so rays
    // still hit it.
    box.visible = false;
    setPick(box, pick);
    board.add(box);
  };
  for (const point of POINTS) put([pointWidth, 0.004, pointLength], getPointMiddle(point, surface), point);
  put([0.08, 0.02, 1.2], [barX, 0.032, 0], 'bar');
  // Both trays give the same pick, because a move names 'off' as its target without saying whose
  // tray it is.
  for (const player of PLAYERS)
    put([0.12, 0.006, 0.56], [trayX, surface, getSideSign(player) * trayZ], 'off');
}

/**
 * A count of 0 gives an empty array, so empty points, bars and trays need no special case.
 */
const times = <Made>(count: number, make: (at: number) => Made) =>
  Array.from({ length: count }, (_, at) => make(at));

function placeOnPoints({ points }: BackgammonState, selection: BackgammonSelection | null): PlacedPiece[] {
  return points.flatMap((signed, point) => {
    // The sign tells the owner: -3 means three checkers of player 1. An empty point also takes the
    // second branch, but its count of 0 places nothing.
    const player = signed > 0 ? 0 : 1;
    const count = Math.abs(signed);
    // The spot leaves out the player. If a lone checker on point 5 is replaced by one of the other
    // player, both have the spot '5:0', and only the kind tells them apart.
    return times(count, at => ({
      ...describeChecker('checker', player),
      spot: `${point}:${at}`,
      at: getCheckerPosition(point, at, count),
      pick: point,
      isLifted: selection?.from === point && at === count - 1,
      foot: FOOT,
    }));
  });
}

/**
 * Both players can have checkers on the bar at once and a selection only says 'bar', so the turn
 * decides whose last checker is lifted.
 */
function placeOnBar({ bar, turn }: BackgammonState, selection: BackgammonSelection | null): PlacedPiece[] {
  return PLAYERS.flatMap(player => {
    const count = bar[player] ?? 0;
    return times(count, at => ({
      ...describeChecker('checker', player),
      spot: `bar ${player}:${at}`,
      at: getBarPosition(player, at),
      pick: 'bar',
      isLifted: selection?.from === 'bar' && player === turn && at === count - 1,
      foot: FOOT,
    }));
  });
}

/**
 * A checker that leaves the board changes its kind to a slab. `matchPieces` can then pair the two
 * only by player, and the model is swapped as the piece sets off.
 */
const placeInTrays = ({ off }: BackgammonState): PlacedPiece[] =>
  PLAYERS.flatMap(player =>
    times(off[player] ?? 0, at => ({
      ...describeChecker('slab', player),
      spot: `off ${player}:${at}`,
      at: getTrayPosition(player, at),
      pick: 'off',
    })),
  );

/**
 * The dice lie 0.04 from the middle, at negative z for player 1 and at positive z for player 0 or
 * when it is nobody's turn.
 */
function placeDice({ roll, dice, rolls, turn }: BackgammonState): PlacedPiece[] {
  // For a double such as 3-3, the first die counts as used when two or fewer numbers are left in
  // `dice`, and the second when none are.
  const used = getUsedDice(roll, dice);
  return roll.slice(0, 2).map((value, at) => {
    const isUsed = used[at] ?? false;
    return {
      spot: `die ${rolls}:${at}`,
      kind: `die ${value} ${isUsed}`,
      // The kind includes `isUsed` as well as the value, so using a die replaces its model with a
      // fainter one. With the same kind, the old model would stay.
      make: cache => createDie(cache, value, isUsed),
      player: NOBODY,
      at: [0.18 + at * 0.1, surface, turn === 1 ? -0.04 : 0.04],
      tumbles: true,
    };
  });
}

const pieces = (state: BackgammonState, selection: BackgammonSelection | null): PlacedPiece[] => [
  ...placeOnPoints(state, selection),
  ...placeOnBar(state, selection),
  ...placeInTrays(state),
  ...placeDice(state),
];

type Area = { readonly at: Triple; readonly size: readonly [width: number, depth: number] };

/** Returns the rectangle to highlight for a point, the bar or a tray. */
function getMarkedArea(pick: BoardPick, turn: PlayerIndex | null): Area {
  if (typeof pick === 'number')
    return { at: getPointMiddle(pick, 0.032), size: [pointWidth * 0.96, pointLength] };
  // The bar is higher than the field. Its top is at 0.031 + 0.02 / 2 = 0.041, so a plate at 0.032
  // would be hidden inside it.
  if (pick === 'bar') return { at: [barX, 0.042, 0], size: [0.08, 1.16] };
  // An 'off' pick doesn't tell the trays apart, so the player to move decides. Without a turn, it
  // is the tray of player 0.
  return { at: [trayX, 0.032, getSideSign(turn ?? 0) * trayZ], size: [0.12, 0.56] };
}

function drawMark(
  cache: MeshCache,
  mark: Mark | 'pointed',
  pick: BoardPick,
  { turn }: BackgammonState,
): readonly Object3D[] {
  const area = getMarkedArea(pick, turn);
  // The focus can be on a place that is also marked. Both plates are translucent, so neither hides
  // the other.
  if (mark === 'pointed') return [createPlate(cache, { ...area, color: '#ffffff', opacity: 0.5 })];
  const color = mark === 'selected' ? BOARD_COLORS.select : BOARD_COLORS.target;
  return [createPlate(cache, { ...area, color, opacity: 0.45 })];
}

export const createBackgammonView = (): BoardView =>
  createBoardView<BackgammonState, BackgammonSelection>({
    getState: view => (view.game === 'backgammon' ? view.state : null),
    lampEdge: { y: 0.0515, z: 0.602 },
    build,
    pieces,
    marks: getBackgammonMarks,
    drawMark,
    click: backgammonBoardClick,
  });
