/*
 * Builds a square wooden table with four chairs around it and cards and dice on top. The part
 * lists are plain data, and the item's color reaches only the felt and the chair cushions, while
 * the wood keeps one brown. Cards and dice get a named group of their own, so that they can be
 * found and hidden apart from the table.
 */
import type { Group } from 'three';
import { type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import { getTableDecorName } from '#rooms/themes/kit/tableDecor.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder, PropToolkit } from '../../toolkit/propToolkit.ts';

const WOOD = '#6b4a30';
/** The x and z of each chair, and its rotation about y. */
const CHAIRS = [
  [0, -1.2, 0],
  [0, 1.2, Math.PI],
  [-1.2, 0, Math.PI / 2],
  [1.2, 0, -Math.PI / 2],
] as const;

/**
 * The board's top is at 0.78 and the felt's at 0.785, so the felt shows 5 mm above the wood.
 */
const tableParts = (felt: string): readonly Part[] => [
  ['box', [1.6, 0.06, 1.6], [0, 0.75, 0], WOOD, { corner: 0.02 }],
  ['box', [1.44, 0.012, 1.44], [0, 0.779, 0], felt, { soft: true }],
  ['box', [1.4, 0.09, 1.4], [0, 0.69, 0], shade(WOOD, 0.85), { corner: 0.01 }],
  ...repeatAtCorners((left, front) => [
    'box',
    [0.08, 0.72, 0.08],
    [left * 0.68, 0.36, front * 0.68],
    shade(WOOD, 0.85),
    { corner: 0.015 },
  ]),
];

/**
 * The back is at negative z, so an unturned chair faces positive z. The rotations in CHAIRS rely
 * on this to point each seat at the table.
 */
const chairParts = (felt: string): readonly Part[] => [
  ['box', [0.52, 0.07, 0.5], [0, 0.45, 0.02], WOOD, { corner: 0.02 }],
  ['box', [0.46, 0.04, 0.44], [0, 0.5, 0.03], shade(felt, 1.2), { corner: 0.018, soft: true }],
  ['box', [0.52, 0.6, 0.06], [0, 0.78, -0.22], WOOD, { corner: 0.028 }],
  ...SIDES.flatMap(side =>
    [-0.2, 0.22].map(
      (z): Part => ['box', [0.05, 0.42, 0.05], [side * 0.22, 0.21, z], shade(WOOD, 0.85), { corner: 0.012 }],
    ),
  ),
];

/** Cards and dice, shown until a game starts. */
const decorParts: readonly Part[] = [
  ...[0, 1, 2].map((card): Part => {
    // Each card rises by its own thickness, 0.012, so the cards stack without cutting into each
    // other.
    const at = [-0.18 + 0.012 * card, 0.792 + 0.012 * card, 0.05] as const;
    return ['box', [0.09, 0.012, 0.13], at, card === 2 ? '#f6efe0' : '#c4704a', { turn: [0, 0.2 * card, 0] }];
  }),
  ...(
    [
      [0.22, -0.12, 0.5],
      [0.3, -0.05, -0.3],
    ] as const
  ).map(
    ([x, z, turn]): Part => [
      'box',
      [0.06, 0.06, 0.06],
      [x, 0.815, z],
      '#faf6ee',
      { corner: 0.008, turn: [0, turn, 0] },
    ],
  ),
];

export function gameTable({ add, addGroup, den, keepTogether, wooden }: PropToolkit): PropBuilder {
  // Filtered once per toolkit. The indexOf below compares by identity, so the builder must receive
  // the same item object that den.items holds.
  const tables = den.items.filter(({ type }) => type === 'gameTable');
  return (group: Group, item, color) => {
    add(group, wooden(tableParts(color)));
    const decor = keepTogether(addGroup(group, [0, 0, 0]));
    decor.name = getTableDecorName(tables.indexOf(item));
    add(decor, decorParts);
    for (const [x, z, turn] of CHAIRS)
      add(addGroup(group, [x, 0, z], [0, turn, 0]), wooden(chairParts(color)));
  };
}
