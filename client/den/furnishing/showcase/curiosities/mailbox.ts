/*
 * Builds a motionless mailbox on a post, with letters in its slot, a painted plaque and a flag at
 * its side. The builder puts the body and front details in the item's group, and the flag in a
 * group of its own. The item's colour is used for the body, while the other colours are fixed.
 */
import type { Part } from '#rooms/themes/kit/parts.ts';
import { lathe, type Profile } from '#scene/lathe.ts';
import { type Context, centerText } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import { arch, archFace, puck } from '../shapes.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

/**
 * Pairs of radius and height. Raised by the 0.035 of the foot, the top at 0.93 meets the underside
 * of the steel plate at 0.965.
 */
const POST: Profile = [
  [0.05, 0],
  [0.045, 0.1],
  [0.038, 0.3],
  [0.036, 0.7],
  [0.045, 0.85],
  [0.05, 0.9],
  [0.04, 0.93],
  [0, 0.93],
];
const RED = '#d8362b';
const PAPER = '#fffdf4';

/**
 * The canvas is four times as wide as it is high, like the plane of 0.16 by 0.04 that carries it,
 * so the letters aren't stretched.
 */
function paintPlaque(context: Context): void {
  context.fillStyle = '#c9a24b';
  context.fillRect(0, 0, 256, 64);
  centerText(context, '800 36px Georgia, serif');
  context.fillStyle = '#2a1c08';
  // The last argument squeezes the text to at most 236 pixels if the font turns out wider, which
  // keeps it off the edges.
  context.fillText('GUESTBOOK', 128, 34, 236);
}

/** The mailbox where visitors write in the den's guestbook. */
export function mailbox(showcase: ShowcaseKit): PropBuilder {
  const { add, addGroup, painted, physical, surface, wood } = showcase;

  return (group, _item, color) => {
    const [brass, steel] = [showcase.brass(), showcase.steel()];
    const paint = physical(color, {
      roughness: 0.35,
      clearcoat: 0.8,
      clearcoatRoughness: 0.25,
      envMapIntensity: 0.3,
    });
    const plaque = surface({ map: painted('guestbook', [256, 64], paintPlaque), roughness: 0.4 }, 0);
    // The details on the front are told apart by tiny steps in z: the slot's face is at 0.239 and
    // the letters are centred at 0.243 and 0.247. Placing them at equal depth would make them
    // flicker or disappear into each other.
    add(group, [
      ['box', [0.2, 0.035, 0.2], [0, 0.0175, 0], wood('#4a3320', { gloss: 0.7 }), { corner: 0.012 }],
      ['shape', lathe(POST, 24), [0, 0.035, 0], wood('#6b4a2c', { gloss: 0.7 })],
      ['box', [0.22, 0.03, 0.5], [0, 0.98, 0], steel, { corner: 0.01 }],
      ['shape', arch([0.28, 0.3, 0.46], 0.03), [0, 0.995, 0], paint],
      ['shape', archFace(0.24, 0.26), [0, 1.01, 0.236], paint],
      ['box', [0.2, 0.012, 0.01], [0, 1.2, 0.234], '#0a0a0a'],
      ...[1.06, 1.15].map((y): Part => ['shape', puck(0.008, 0.05, 12), [-0.115, y, 0.238], brass]),
      ['box', [0.04, 0.02, 0.014], [0.09, 1.12, 0.24], brass, { corner: 0.005 }],
      ['plane', [0.16, 0.04], [0, 1.05, 0.2385], plaque],
      // Letters that stick out of the slot.
      ...SIDES.map(
        (side): Part => [
          'box',
          [0.085, 0.055, 0.002],
          [0.01 + side * 0.03, 1.222, 0.245 + side * 0.002],
          PAPER,
          { turn: [0.35, 0, -side * 0.1] },
        ],
      ),
    ]);
    // The group's origin is the flag's hinge, just outside the body, whose half width is 0.14. The
    // arm stands upright from it and the flag points to the front.
    add(addGroup(group, [0.15, 1.05, 0]), [
      ['shape', puck(0.014, 0.024, 14), [0, 0, 0], steel, { turn: [0, 0, Math.PI / 2] }],
      ['box', [0.012, 0.2, 0.016], [0.006, 0.09, 0], RED, { corner: 0.004 }],
      ['box', [0.012, 0.06, 0.1], [0.006, 0.17, 0.046], RED, { corner: 0.004 }],
    ]);
  };
}
