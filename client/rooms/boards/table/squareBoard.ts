import { BoxGeometry, type Group, Mesh, type Object3D } from 'three';
import { columnOf, rowOf } from '#rules/tablegames/squareGrid.ts';
import type { Piece, Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from './boardColors.ts';
import { dot, frame, plate, ring } from './marks.ts';
import type { MeshCache } from './meshCache.ts';
import { setPick } from './picking.ts';
import { block } from './shapes.ts';

/** The width of a square. */
export const CELL = 0.17;
const TOP = 0.045;
const SIDE = 1.48;
const PLATE = 0.98 * CELL;
const DOT = 0.024;
const SMALL_DOT = 0.014;

export const LAMP_EDGE = { y: 0.0412, z: 0.71 } as const;

/** The middle of a square, from the column and the row of the grid; rows grow towards player 0. */
export const cellCentre = (column: number, row: number): Triple => [
  (column - 3.5) * CELL,
  TOP,
  (row - 3.5) * CELL,
];

type Paint = 'border' | 'light' | 'dark';
const ROUGHNESS = { border: 0.7, light: 0.8, dark: 0.8 } as const;

/** The wood of a board for chess and draughts. `squareAt` numbers its squares. */
export function buildBoardGrid(
  cache: MeshCache,
  board: Group,
  squareAt: (column: number, row: number) => number,
): void {
  const tile = block([0.1685, 0.006, 0.1685], 0.0028);
  const tiles = Array.from({ length: 64 }, (_, cell): Piece<'ball', Paint> => {
    const [column, row] = [columnOf(cell), rowOf(cell)];
    const [x, , z] = cellCentre(column, row);
    return [tile, (column + row) % 2 ? 'dark' : 'light', [x, 0.0415, z]];
  });
  const base: Piece<'ball', Paint> = [block([SIDE, 0.04, SIDE], 0.014), 'border', [0, 0.02, 0]];
  const wood = cache.solids('grid', [base, ...tiles], paint =>
    cache.wood(BOARD_COLORS[paint], ROUGHNESS[paint]),
  );
  for (const part of wood) part.receiveShadow = true;
  board.add(...wood);

  // What is clicked are boxes that nobody sees, so that the wood can be drawn at once.
  const box = cache.geometry('square', () => new BoxGeometry(CELL, 0.005, CELL));
  for (let cell = 0; cell < 64; cell++) {
    const [column, row] = [columnOf(cell), rowOf(cell)];
    const square = new Mesh(box, cache.material(BOARD_COLORS.border));
    square.position.set(...cellCentre(column, row));
    square.visible = false;
    setPick(square, squareAt(column, row));
    board.add(square);
  }
}

type Colour = keyof typeof BOARD_COLORS;

/** The marks on squares, each given by its middle. */
export const squareMarks = (cache: MeshCache, marks: Group) => {
  const put = (...made: Object3D[]) => marks.add(...made);
  const raised = ([x, y, z]: Triple, by: number): Triple => [x, y + by, z];
  return {
    filled(at: Triple, color: Colour, opacity: number): void {
      const paint = BOARD_COLORS[color];
      put(
        plate(cache, { size: [PLATE, PLATE], at: raised(at, 0.001), color: paint, opacity }),
        frame(cache, raised(at, 0.0013), PLATE, paint),
      );
    },
    framed: (at: Triple, color: Colour) => put(frame(cache, raised(at, 0.0013), PLATE, BOARD_COLORS[color])),
    goal: (at: Triple) => put(...dot(cache, raised(at, 0.004), DOT)),
    stop: (at: Triple) => put(...dot(cache, raised(at, 0.004), SMALL_DOT)),
    taken: (at: Triple) => put(...ring(cache, raised(at, 0.004), 0.42 * CELL)),
  };
};
