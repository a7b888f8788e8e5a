import { CircleGeometry, Group, Mesh } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { MeshCache } from '../table/meshCache.ts';
import { block } from '../table/shapes.ts';

const SIZE = 0.06;
const USED = 0.45;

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
  const opacity = isUsed ? USED : 1;
  const die = new Group();
  const body = new Mesh(
    cache.geometry('die', block([SIZE, SIZE, SIZE], 0.012)),
    cache.material('#faf6ee', opacity, 0.3),
  );
  body.position.y = SIZE / 2;
  die.add(body);
  const pip = cache.geometry('pip', () => new CircleGeometry(0.0062, 16).translate(0, 0, SIZE / 2 + 0.0004));
  for (const [shown, turn] of sidesAround(value))
    for (const [x, y] of PIPS[shown] ?? []) {
      const side = new Group();
      side.position.y = SIZE / 2;
      side.rotation.set(...turn);
      const mark = new Mesh(pip, cache.mark('#1a1a1a', opacity));
      mark.position.set(x * 0.017, y * 0.017, 0);
      mark.renderOrder = 4;
      side.add(mark);
      die.add(side);
    }
  return die;
}
