/*
 * Draws the 8 × 8 board that chess and draughts share and turns marks into objects on its squares.
 * Cells are laid out by column and row around the origin, and `squareAt` gives each cell the
 * square number of the game in question. What is seen and what is clicked are separate: the wood
 * comes from the cache as merged solids, and 64 hidden boxes carry the picks.
 */
import { BoxGeometry, type Group, Mesh, type Object3D } from 'three';
import { getColumn, getRow } from '#rules/tablegames/squareGrid.ts';
import type { Piece, Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from './boardColors.ts';
import { createDot, createFrame, createPlate, createRing } from './markShapes.ts';
import type { MeshCache } from './meshCache.ts';
import { setPick } from './picking.ts';
import type { Mark } from './play.ts';
import { block } from './shapes.ts';

/** Width of a square, in metres. */
export const CELL = 0.17;
/**
 * Marks and pieces are placed at this height. The tiles end at 0.0415 + 0.003 = 0.0445, so it lies
 * just above them.
 */
const TOP = 0.045;
/**
 * The squares take 8 × 0.17 = 1.36, which leaves a border of 0.06 on every side. `LAMP_EDGE.z`
 * (0.71) is the middle of that border, so a change here or to `CELL` must move it too.
 */
const SIDE = 1.48;
const PLATE = 0.98 * CELL;
const DOT = 0.024;
const SMALL_DOT = 0.014;

export const LAMP_EDGE = { y: 0.0412, z: 0.71 } as const;

/** Returns the middle of a square. Rows are counted towards player 0. */
export const getCellCentre = (column: number, row: number): Triple => [
  (column - 3.5) * CELL,
  TOP,
  (row - 3.5) * CELL,
];

type Paint = 'border' | 'light' | 'dark';
const ROUGHNESS = { border: 0.7, light: 0.8, dark: 0.8 } as const;

/** Builds a wooden board with 8 × 8 squares. `squareAt` returns the number of a square. */
export function buildBoardGrid(
  cache: MeshCache,
  board: Group,
  squareAt: (column: number, row: number) => number,
): void {
  // Slightly smaller than a cell, so that a thin gap of the base shows between the squares.
  const tile = block([0.1685, 0.006, 0.1685], 0.0028);
  const tiles = Array.from({ length: 64 }, (_, cell): Piece<'ball', Paint> => {
    const [column, row] = [getColumn(cell), getRow(cell)];
    const [x, , z] = getCellCentre(column, row);
    // An even sum is light, so the corner at column 7, row 7, on the right of player 0, is light.
    return [tile, (column + row) % 2 ? 'dark' : 'light', [x, 0.0415, z]];
  });
  const base: Piece<'ball', Paint> = [block([SIDE, 0.04, SIDE], 0.014), 'border', [0, 0.02, 0]];
  const wood = cache.solids('grid', [base, ...tiles], paint =>
    cache.wood(BOARD_COLORS[paint], ROUGHNESS[paint]),
  );
  for (const part of wood) part.receiveShadow = true;
  board.add(...wood);

  // Clicks are detected by invisible boxes, so that all squares can be drawn as one mesh.
  const box = cache.geometry('square', () => new BoxGeometry(CELL, 0.005, CELL));
  for (let cell = 0; cell < 64; cell++) {
    const [column, row] = [getColumn(cell), getRow(cell)];
    const square = new Mesh(box, cache.material(BOARD_COLORS.border));
    square.position.set(...getCellCentre(column, row));
    // A hidden mesh is not drawn, but raycasting in three does not test `visible`.
    square.visible = false;
    setPick(square, squareAt(column, row));
    board.add(square);
  }
}

const FILLED = {
  last: { color: BOARD_COLORS.last, opacity: 0.4 },
  check: { color: BOARD_COLORS.check, opacity: 0.6 },
  selected: { color: BOARD_COLORS.select, opacity: 0.6 },
} as const;

/**
 * Each kind of mark has its own small height above the square, so that marks on the same square
 * don't flicker through each other. The results are new objects at the given centre. `choice`
 * gives none, because it belongs to the promotion pieces and not to a square.
 */
export function squareMark(cache: MeshCache, mark: Mark | 'pointed', [x, y, z]: Triple): readonly Object3D[] {
  const above: Triple = [x, y + 0.004, z];
  switch (mark) {
    case 'last':
    case 'check':
    case 'selected': {
      const { color, opacity } = FILLED[mark];
      return [
        createPlate(cache, { size: [PLATE, PLATE], at: [x, y + 0.001, z], color, opacity }),
        createFrame(cache, [x, y + 0.0013, z], PLATE, color),
      ];
    }
    case 'pointed':
      // The dark frame is wider and lies lower, so it outlines the white one.
      return [
        createFrame(cache, [x, y + 0.0016, z], 1.12 * CELL, '#241a14'),
        createFrame(cache, [x, y + 0.002, z], CELL, '#ffffff'),
      ];
    case 'goal':
      return createDot(cache, above, DOT);
    case 'stop':
      return createDot(cache, above, SMALL_DOT);
    case 'capture':
      return createRing(cache, above, 0.42 * CELL);
    case 'choice':
      return [];
  }
}
