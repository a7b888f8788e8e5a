/*
 * Turns the filled slots of a table top or shelf board into small things standing in a row. Each
 * filled slot gets its colours resolved and a group of its own at its place, and the builder for
 * its kind then draws around that group's origin, so builders need not know where they stand. A
 * name plate is added last when the slot has a label, except on a card, which prints the label
 * itself.
 */
import type { Group } from 'three';
import type { ItemSlot, ShelfPropId } from '#contract/places/denLayout.ts';
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import {
  SHELF_PROPS,
  type SlotContents,
  type Tabletop,
  trophyProps,
} from '#rules/den/furniture/shelfProps.ts';
import { centerText } from '#scene/painting.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { mixColors } from '../../toolkit/colors.ts';
import type { PropToolkit } from '../../toolkit/propToolkit.ts';
import { gradedCard } from './gradedCard.ts';
import type { SmallThing } from './smallThing.ts';
import { medal, plaque, starTrophy, trophy } from './trophies.ts';

/**
 * Makes a builder from a function that merely lists parts, by adding them straight to the frame.
 * Things that need a leaning group or a cached material are written as methods instead.
 */
const rows =
  (parts: (colors: SmallThing) => readonly Part[]) =>
  (thing: SmallThing): void => {
    thing.tools.add(thing.frame, parts(thing));
  };

/** A mug of coffee, centred on a point. */
export const mugParts = ([x, y, z]: Triple, color: string): readonly Part[] => [
  ['cylinder', [0.045, 0.04, 0.1], [x, y, z], color],
  ['cylinder', [0.039, 0.039, 0.004], [x, y + 0.0495, z], '#5a3420'],
  ['ring', [0.025, 0.008], [x + 0.05, y, z], color],
];

/**
 * The `Record` type makes a missing builder a compile error. Heights count from the surface the
 * thing stands on, so a part is raised by half its height to rest there: the tall book is 0.24
 * high and centred at 0.12.
 */
const BUILDERS: Readonly<Record<ShelfPropId, (thing: SmallThing) => void>> = {
  book: rows(({ color, light }) => [
    ['box', [0.05, 0.24, 0.17], [-0.02, 0.12, 0], color, { corner: 0.005 }],
    ['box', [0.052, 0.02, 0.172], [-0.02, 0.18, 0], light],
    ['box', [0.045, 0.2, 0.16], [0.045, 0.1, 0], light, { corner: 0.005, turn: [0, 0, 0.15] }],
  ]),
  bookStack: rows(({ color, light }) =>
    [0.2, 0.185, 0.17, 0.155].flatMap((width, at): Part[] => {
      // Books are 0.045 thick and 0.047 apart, which leaves a thin gap. The centres are at 0.025,
      // 0.072, 0.119 and 0.166, and odd books are pushed 0.01 to the right to make the pile
      // uneven.
      const place = [(at % 2) * 0.01, 0.025 + 0.047 * at, 0] as const;
      // The pages are 0.01 narrower than the cover but shifted by 0.008, so they stick out 0.003
      // on the right and stay hidden inside the cover on the left.
      return [
        ['box', [width, 0.045, 0.15], place, at % 2 ? light : color, { corner: 0.005 }],
        ['box', [width - 0.01, 0.032, 0.144], [place[0] + 0.008, place[1], 0], '#f3e9d2'],
      ];
    }),
  ),
  // The case leans back in a group of its own. Its front is at z 0.01 and the light panel reaches
  // 0.013, so the panel stands out a little.
  gameCase({ tools, frame, color, light }) {
    tools.add(tools.addGroup(frame, [0, 0, -0.02], [-0.12, 0, 0]), [
      ['box', [0.14, 0.19, 0.02], [0, 0.1, 0], color, { corner: 0.005 }],
      ['box', [0.11, 0.13, 0.004], [0, 0.1, 0.011], light],
    ]);
  },
  disc: rows(({ color }) => [
    ['box', [0.05, 0.02, 0.06], [0, 0.01, 0], '#3a2a20', { corner: 0.004 }],
    ['cylinder', [0.065, 0.065, 0.006], [0, 0.075, -0.005], color, { turn: FACING_FRONT }],
    ['cylinder', [0.012, 0.012, 0.008], [0, 0.075, -0.005], '#1d1d22', { turn: FACING_FRONT }],
  ]),
  controller: rows(({ color, light }) => [
    ['ellipsoid', [0.08, 0.03, 0.05], [0, 0.04, 0], color],
    ...SIDES.map((side): Part => ['ellipsoid', [0.03, 0.028, 0.045], [side * 0.06, 0.035, 0.03], color]),
    ['ellipsoid', [0.012, 0.008, 0.012], [-0.03, 0.07, -0.005], light],
    ['ellipsoid', [0.012, 0.008, 0.012], [0.03, 0.07, -0.005], '#c84b3c'],
  ]),
  trophy,
  starTrophy,
  medal,
  plaque,
  card: gradedCard,
  figurine: rows(({ color, light }) => [
    ['cylinder', [0.04, 0.045, 0.02], [0, 0.01, 0], '#2a1d16'],
    ['ellipsoid', [0.035, 0.06, 0.03], [0, 0.08, 0], color],
    ...SIDES.map(
      (side): Part => [
        'ellipsoid',
        [0.012, 0.032, 0.012],
        [side * 0.036, 0.085, 0.008],
        color,
        { turn: [0, 0, side * 0.4] },
      ],
    ),
    ['ellipsoid', [0.03, 0.03, 0.03], [0, 0.16, 0], light],
    ...SIDES.map(
      (side): Part => ['ellipsoid', [0.004, 0.006, 0.003], [side * 0.011, 0.163, 0.028], '#2a1a20'],
    ),
  ]),
  plant: rows(({ color, light }) => [
    ['cylinder', [0.05, 0.04, 0.08], [0, 0.04, 0], '#b8673f'],
    ...[0, 1, 2, 3].map((leaf): Part => {
      // Steps of 1.7 radians spread four leaves around the pot, at 0, 1.7, 3.4 and 5.1 of the 6.28
      // in a full turn, while each leaf sits 0.012 higher than the one before.
      const angle = 1.7 * leaf;
      const at = [0.03 * Math.cos(angle), 0.11 + 0.012 * leaf, 0.03 * Math.sin(angle)] as const;
      return ['ellipsoid', [0.045, 0.03, 0.045], at, leaf % 2 ? color : light];
    }),
  ]),
  candle: rows(({ color }) => [
    ['cylinder', [0.035, 0.035, 0.12], [0, 0.06, 0], color],
    ['ellipsoid', [0.012, 0.025, 0.012], [0, 0.14, 0], '#ffb347', { glow: true }],
  ]),
  cards: rows(({ color, light }) =>
    [0, 1, 2].map(card => [
      'box',
      [0.09, 0.012, 0.13],
      [0.01 * card, 0.007 + 0.013 * card, 0],
      card === 2 ? light : color,
      { turn: [0, 0.2 * card, 0] },
    ]),
  ),
  crystal({ tools, frame, color }) {
    // The key contains the colour because the material depends on it. Both crystals of the pair
    // use the same material.
    const glowing = tools.cachedMaterial(`crystal ${color}`, () =>
      tools.surface({ color, roughness: 0.2, emissive: color, emissiveIntensity: 0.6 }, 0),
    );
    tools.add(frame, [
      ['cylinder', [0.04, 0.05, 0.02], [0, 0.01, 0], '#2a1d16'],
      ['ellipsoid', [0.035, 0.08, 0.035], [0, 0.1, 0], glowing],
      ['ellipsoid', [0.018, 0.045, 0.018], [0.035, 0.06, 0.012], glowing, { turn: [0, 0, -0.5] }],
    ]);
  },
  // The record stands in front of the sleeve and off its centre. Its label is 0.008 thick against
  // 0.006 for the disc, so it shows 0.001 proud of the surface instead of sharing a plane with it.
  vinyl({ tools, frame, color, light }) {
    tools.add(tools.addGroup(frame, [0, 0, -0.05], [-0.08, 0, 0]), [
      ['box', [0.24, 0.24, 0.015], [0, 0.12, 0], light],
      ['cylinder', [0.1, 0.1, 0.006], [0.03, 0.11, 0.02], '#17141c', { turn: FACING_FRONT }],
      ['cylinder', [0.035, 0.035, 0.008], [0.03, 0.11, 0.02], color, { turn: FACING_FRONT }],
    ]);
  },
  mug: rows(({ color }) => mugParts([0, 0.05, 0], color)),
};

/**
 * The canvas is four times as wide as it is high, and so are both plates (0.13 by 0.0325 and 0.2
 * by 0.05), which keeps the letters in proportion. Text wider than 240 pixels is squeezed to fit.
 * Trophies get the smaller plate, closer to their foot.
 */
function addNamePlate({ tools, frame, slot }: SmallThing, label: string): void {
  const map = tools.painted(`name ${label}`, [256, 64], context => {
    context.fillStyle = '#d6b25a';
    context.fillRect(0, 0, 256, 64);
    centerText(context, 'bold 30px sans-serif');
    context.fillStyle = '#2a2018';
    context.fillText(label, 128, 34, 240);
  });
  const brass = tools.surface({ map, roughness: 0.5, metalness: 0.3 }, 0);
  // Tips the plate back so that it can be read from above.
  const style = { turn: [-0.5, 0, 0] } as const;
  tools.add(frame, [
    trophyProps.includes(slot.prop)
      ? ['plane', [0.13, 0.0325], [0, 0.012, 0.11], brass, style]
      : ['plane', [0.2, 0.05], [0, 0.03, 0.17], brass, style],
  ]);
}

function buildShelfProp(tools: PropToolkit, parent: Group, slot: ItemSlot, at: Triple): void {
  const { prop, label } = slot;
  // The owner's colour wins, then the usual colour of the thing, then grey.
  const color = slot.color ?? SHELF_PROPS[prop]?.color ?? '#cccccc';
  const light = mixColors(color, '#ffffff', 0.35);
  const thing = { tools, frame: tools.addGroup(parent, at), color, light, slot };
  // The own-property test passes over an unknown id that arrives at run time, including a name
  // such as `toString` that a plain lookup would find on the prototype. The group and any name
  // plate are still added.
  if (Object.hasOwn(BUILDERS, prop)) BUILDERS[prop](thing);
  if (label && prop !== 'card') addNamePlate(thing, label);
}

/** Adds the small things that owners put on a table or on one board of a shelf, each in its slot. */
export const buildShelfProps = (
  tools: PropToolkit,
  parent: Group,
  slots: SlotContents,
  { x, height }: Pick<Tabletop, 'x' | 'height'>,
): void =>
  x.forEach((place, at) => {
    // Empty or missing slots leave their place bare. Slots beyond the number of places are not
    // read, so callers may pass a longer list that merely starts at the right slot.
    const slot = slots[at];
    if (slot) buildShelfProp(tools, parent, slot, [place, height, 0]);
  });
