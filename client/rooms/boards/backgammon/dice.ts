/*
 * Builds a die with a given number on top, from a rounded cube and a flat circle for each pip. The
 * pips of each visible side are laid out facing +z and then turned about the middle of the cube.
 * The bottom gets no pips.
 */
import { CircleGeometry, Group } from 'three';
import type { Piece, Triple } from '#scene/pieces.ts';
import type { MeshCache } from '../board/meshCache.ts';
import { block } from '../board/shapes.ts';
import { PIPS } from './diceRules.ts';

const SIZE = 0.06;
const USED = 0.45;
const PIP_STEP = 0.017;
const COLORS = { body: '#faf6ee', pip: '#1a1a1a' } as const;

/** Returns the numbers on the visible sides of a die, and the rotation of each side. Opposite sides add up to seven. */
const getVisibleSides = (top: number): readonly (readonly [value: number, turn: Triple])[] => {
  // Each pair of opposite sides has one number below 4, so two remain. With 5 on top, 2 is
  // dropped: 1 is in front, 3 on the right.
  const [front = 1, right = 1] = [1, 2, 3].filter(value => value !== top && value !== 7 - top);
  return [
    [top, [-Math.PI / 2, 0, 0]],
    [front, [0, 0, 0]],
    [7 - front, [0, Math.PI, 0]],
    [right, [0, Math.PI / 2, 0]],
    [7 - right, [0, -Math.PI / 2, 0]],
  ];
};

export function createDie(cache: MeshCache, value: number, isUsed: boolean): Group {
  const middle: Triple = [0, SIZE / 2, 0];
  const pips = getVisibleSides(value).flatMap(([shown, turn]) =>
    (PIPS[shown] ?? []).map(([x, y]): Piece<'ball', 'body' | 'pip'> => {
      // The extra 0.0004 keeps the circles just outside the cube, where its surface can't hide
      // them.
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
