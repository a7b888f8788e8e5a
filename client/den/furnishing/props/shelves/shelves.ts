/*
 * Builds a bookcase with random books, a display case with its owner's things or random ornaments,
 * and a wall shelf with fixed contents, and passes on the trophy case. The two open cases share
 * one routine, which adds the boards and then calls back with the floor height of each level, so
 * the code that fills a shelf need not know how the boards are spaced.
 */
import type { Group } from 'three';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { itemSlots } from '#rules/den/furniture/itemFields.ts';
import { SIDES } from '#scene/pieces.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { buildShelfProps } from './shelfProps.ts';
import { trophyCase } from './trophyCase.ts';

const BOOK_COLORS = ['#8c3b2f', '#2f5a4a', '#c4964a', '#3b4a72', '#6e3d5c', '#d9c7a3', '#4d6b3a'];
const VASE_COLORS = ['#d6b25a', '#9fb7c9', '#c46a5a'];
const BOX_COLORS = ['#3b4a72', '#7a3b2f', '#d9c7a3'];
/** Positions of the three things on a board. */
const PLACES = [-0.38, 0, 0.38];

/**
 * The board must stay the first entry, because `wallShelf` splits it off to pass it alone through
 * `wooden`.
 */
const wallShelfParts = (color: string): readonly Part[] => [
  ['box', [1.2, 0.04, 0.25], [0, 1.85, 0], color, { corner: 0.01 }],
  ...SIDES.map((side): Part => ['box', [0.03, 0.14, 0.2], [side * 0.45, 1.78, -0.02], '#2a2018']),
  ...['#a8553a', '#2f5a52', '#d9a441', '#efe1c6', '#6e3d5c'].map((book, at): Part => {
    // The board's upper face is at 1.87. Adding half the book's own height makes tall and short
    // books stand on it alike.
    const height = at % 2 ? 0.24 : 0.2;
    return ['box', [0.04, height, 0.16], [-0.5 + 0.045 * at, 1.87 + height / 2, 0], book, { corner: 0.006 }];
  }),
  ['cylinder', [0.06, 0.045, 0.1], [0.05, 1.92, 0], '#c4704a'],
  ...[0, 1, 2, 3, 4].map((leaf): Part => {
    // Five steps of 1.26 radians make about one full turn, so the leaves form a ring.
    const angle = 1.26 * leaf;
    const at = [0.05 + 0.05 * Math.sin(angle), 1.99 + 0.012 * leaf, 0.05 * Math.cos(angle)] as const;
    return [
      'ellipsoid',
      [0.05, 0.028, 0.045],
      at,
      leaf % 2 ? '#6a9a58' : '#4f7d4a',
      { turn: [0.4, angle, 0] },
    ];
  }),
  ['box', [0.18, 0.22, 0.02], [0.38, 1.98, -0.08], '#d9a441', { corner: 0.006, turn: [-0.12, 0, 0] }],
  ['box', [0.13, 0.17, 0.01], [0.38, 1.98, -0.067], '#7fb2d8', { turn: [-0.12, 0, 0] }],
];

export const shelves: PropFamily = tools => {
  const { add, random, wooden } = tools;
  // The grey fallback covers an index outside the list, which the type of an indexed read may
  // include.
  const anyOf = (colors: readonly string[]) => colors[Math.floor(random() * colors.length)] ?? '#cccccc';

  function shelveBooks(group: Group, floor: number): void {
    const books: Part[] = [];
    // `x` is the left edge of the next book. The last one starts before 0.55 and is at most 0.1
    // wide, so it ends before 0.65, where the board ends.
    for (let x = -0.6; x < 0.55; ) {
      // Sizes are in steps, so that books of the same size share their geometry.
      const width = 0.05 + 0.01 * Math.floor(6 * random());
      // Heights run from 0.22 to 0.36. In the bookcase the boards are 0.404 apart and 0.04 thick,
      // which leaves 0.364, so the tallest book just fits. Check this when changing either size.
      const height = 0.22 + 0.02 * Math.floor(8 * random());
      // About one book in eight is left out. `x` still moves on, which leaves a gap as wide as
      // that book.
      if (random() > 0.12)
        books.push([
          'box',
          [width, height, 0.26],
          [x + width / 2, floor + height / 2, 0],
          anyOf(BOOK_COLORS),
          { corner: 0.008 },
        ]);
      x += width + 0.006;
    }
    add(group, books);
  }
  function ornament(x: number, floor: number): readonly Part[] {
    if (random() <= 0.5)
      return [['box', [0.14, 0.18, 0.1], [x, floor + 0.09, 0], anyOf(BOX_COLORS), { corner: 0.01 }]];
    const color = anyOf(VASE_COLORS);
    return [
      ['ellipsoid', [0.07, 0.1, 0.07], [x, floor + 0.1, 0], color],
      ['cylinder', [0.035, 0.022, 0.05], [x, floor + 0.21, 0], color],
    ];
  }
  /** Builds a case with open shelves. `fill` puts things on each shelf, starting with the lowest. */
  function buildCase(
    group: Group,
    color: string,
    { height, spaces }: { height: number; spaces: number },
    fill: (floor: number, level: number) => void,
  ): void {
    // Gives the centre of a board, from 0.04 for the lowest to `height - 0.04` for the top one.
    // With a height of 2.1 and 5 spaces, the boards are at 0.04, 0.444 and so on up to 2.06.
    const getBoardHeight = (board: number) => 0.04 + (board * (height - 0.08)) / spaces;
    add(
      group,
      wooden([
        ['box', [1.4, height, 0.06], [0, height / 2, -0.17], color, { corner: 0.01 }],
        ...SIDES.map(
          (side): Part => [
            'box',
            [0.06, height, 0.4],
            [side * 0.67, height / 2, 0],
            color,
            { corner: 0.012 },
          ],
        ),
        ...Array.from(
          { length: spaces + 1 },
          (_, board): Part => [
            'box',
            [1.3, 0.04, 0.38],
            [0, getBoardHeight(board), 0],
            color,
            { corner: 0.008 },
          ],
        ),
      ]),
    );
    // Half the board's thickness is added to reach its upper face. There is one more board than
    // there are spaces, so the top board is not filled.
    for (let level = 0; level < spaces; level++) fill(getBoardHeight(level) + 0.02, level);
  }

  return {
    bookshelf: (group, _item, color) =>
      buildCase(group, color, { height: 2.1, spaces: 5 }, floor => shelveBooks(group, floor)),
    displayShelf(group, item, color) {
      buildCase(group, color, { height: 1.7, spaces: 4 }, (floor, level) => {
        // Slots are numbered from the lowest shelf up, three to a shelf, so level 1 starts at slot
        // 3.
        const own = itemSlots(item).slice(level * PLACES.length);
        // The field itself is tested, so a case whose owner has emptied it stays empty, and
        // ornaments appear only where no slots were ever set.
        if (item.slots) buildShelfProps(tools, group, own, { x: PLACES, height: floor });
        else
          add(
            group,
            PLACES.flatMap(x => ornament(x, floor)),
          );
      });
    },
    trophyCase: trophyCase(tools),
    wallShelf(group, _item, color) {
      // The type allows an empty list, hence the check on `board` below.
      const [board, ...rest] = wallShelfParts(color);
      add(group, [...wooden(board ? [board] : []), ...rest]);
    },
  };
};
