/** Positions of the pips for each number, in steps from the middle of the side. */
export const PIPS: Readonly<Record<number, readonly (readonly [x: number, y: number])[]>> = {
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

export function getUsedDice(roll: readonly number[], left: readonly number[]): readonly [boolean, boolean] {
  const [first = 0, second = 0] = roll;
  if (first === second) return [left.length <= 2, left.length === 0];
  return [!left.includes(first), !left.includes(second)];
}
