import { CircleGeometry, Group } from 'three';
import type { Piece, Triple } from '#scene/pieces.ts';
import type { MeshCache } from '../board/meshCache.ts';
import { block } from '../board/shapes.ts';

const SIZE = 0.06;
const USED = 0.45;
const PIP_STEP = 0.017;
const COLORS = { body: '#faf6ee', pip: '#1a1a1a' } as const;

/** Where the pips of each number lie, in steps from the middle. */
const PIPS: Readonly<Record<number, readonly (readonly [x: number, y: number])[]>> = {
  1: [[0, 0]],
  2: [
    [-1, -1],
    [1, 1],
  ],
  3: [
    [-1, -1],
    [0, 0],
    [1, 1],
  ],
  4: [
    [-1, -1],
    [1, -1],
    [-1, 1],
    [1, 1],
  ],
  5: [
    [-1, -1],
    [1, -1],
    [0, 0],
    [-1, 1],
    [1, 1],
  ],
  6: [
    [-1, -1],
    [1, -1],
    [-1, 0],
    [1, 0],
    [-1, 1],
    [1, 1],
  ],
};

/** The sides that are seen around the top: opposite ones make seven. */
const sidesAround = (top: number): readonly (readonly [value: number, turn: Triple])[] => {
  const [front = 1, right = 1] = [1, 2, 3].filter(value => value !== top && value !== 7 - top);
  return [
    [top, [-Math.PI / 2, 0, 0]],
    [front, [0, 0, 0]],
    [7 - front, [0, Math.PI, 0]],
    [right, [0, Math.PI / 2, 0]],
    [7 - right, [0, -Math.PI / 2, 0]],
  ];
};

/** Which of the two dice that are shown have been played. */
export function usedDice(roll: readonly number[], left: readonly number[]): readonly [boolean, boolean] {
  const [first = 0, second = 0] = roll;
  if (first === second) return [left.length <= 2, left.length === 0];
  return [!left.includes(first), !left.includes(second)];
}

/** A die that shows a number; it stands on its lower side. */
export function dieMesh(cache: MeshCache, value: number, isUsed: boolean): Group {
  const middle: Triple = [0, SIZE / 2, 0];
  const pips = sidesAround(value).flatMap(([shown, turn]) =>
    (PIPS[shown] ?? []).map(([x, y]): Piece<'ball', 'body' | 'pip'> => {
      const pip = () =>
        new CircleGeometry(0.0062, 16).translate(x * PIP_STEP, y * PIP_STEP, SIZE / 2 + 0.0004);
      return [pip, 'pip', middle, undefined, turn];
    }),
  );
  const parts: typeof pips = [[block([SIZE, SIZE, SIZE], 0.012), 'body', middle], ...pips];
  const die = new Group();
  die.add(
    ...cache.solids(`die ${value}`, parts, paint =>
      cache.material(COLORS[paint], isUsed ? USED : 1, paint === 'pip' ? 0.6 : 0.3),
    ),
  );
  return die;
}
