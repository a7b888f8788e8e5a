/*
 * Assembles a formally dressed figure from paints, torso rows and hair solids, and returns it as a
 * Character. One torso profile feeds both the blazer and its front opening, so the two keep the
 * same shape. The hair is split over two joints: cap and fringe stay on the head, while the bun
 * goes to the tiedHair joint that feminineJoints adds.
 */
import { type Character, character } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { collar, jacketFront } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, bun, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone } from '../../head/skull.ts';
import { cord } from '../../shapes/cord.ts';
import { egg } from '../../shapes/eggs.ts';
import { loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { blend } from '../../shapes/solids.ts';
import { feminineJoints, gold, head, narrowTorso } from './classicBody.ts';

/** A low bun and a swept fringe, a blazer, and wide trousers that fold well when she sits. */
export function feminineFormal(): Character {
  const skin = skinTone('#f0c3a2');
  const hair = paint('Red', '#b5482e');
  const blazer = paint('Blazer', '#2f7a70');
  const blouse = paint('Blouse', '#fff1e0');
  const cloth = paint('Trousers', '#3a5f78');
  const torso = narrowTorso(0.765, 0.195);
  // Three locks leave the same root at -0.5 and fan out to one side. For [0.45, 0.22] the path
  // runs through 0.2 and 0.7 and ends at 1.05, with the radius going from 0.176 to 0.22, back to
  // 0.176, then to 0.1.
  const sweep = [
    [0.1, 0.2],
    [0.45, 0.22],
    [0.82, 0.2],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [-0.5, 1.15, 1, r * 0.8],
      [a - 0.25, 0.82, 1.07, r],
      [a + 0.25, 0.5, 1.08, r * 0.8],
      [a + 0.6, 0.14, 1.04, 0.1],
    ),
  );
  // The comb lines get yaw Math.PI and nearly the pitch of the bun, so a bun that moves needs new
  // values here too.
  const cap = addCombLines(head, hairCap(head, { front: 0.46 }), { yaw: Math.PI, pitch: 0.15, n: 13 });
  // The blazer opens only above y 0.98. Below that, a thin cord draws the closed edge down to
  // 0.775, just above the hem at 0.765, and its z follows the belly out to 0.163 and back in. The
  // opening and the cord must keep meeting at 0.98.
  return character(
    'feminine-formal',
    feminineJoints,
    attachTo(
      'head',
      headWithNeck(head, skin),
      ears(head, skin),
      // Blended softly, so that no gap opens where the locks part.
      hairMesh(hair, head, blend(0.03, cap, ...sweep)),
      both(s => egg(blouse, [s * head.R * 1.07, head.y - 0.085, 0.03], [0.018])),
      face(head, { skin, brow: hair, lash: hair, mouth: 'small' }),
    ),
    attachTo('tiedHair', bun(hair, [0, 1.555, -0.335], 0.12, { yaw: Math.PI, pitch: 0.1 })),
    attachTo(
      'chest',
      loft(blazer, torso),
      jacketFront(blouse, blazer, torso, { from: 0.98, to: 1.22, wide: 0.006, neck: 0.06 }),
      cord(blazer, [
        [0, 0.98, 0.156, 0.007],
        [0, 0.86, 0.163, 0.007],
        [0, 0.775, 0.14, 0.006],
      ]),
      collar(blazer, 1.225, 0.118, 0.032, 0.2),
      [0.95, 0.895].map(y => egg(gold('Gold'), [0.022, y, 0.158], [0.015, 0.015, 0.01])),
    ),
    arms(feminineJoints, blazer, [0.07, 0.064, 0.058], skin, { cuff: blouse }),
    trousers(feminineJoints, cloth, {
      seat: [0.96, 0.17, 0.09, 0.125],
      legs: [0.088, 0.114, 0.134],
      hem: 0.075,
    }),
    shoes(feminineJoints, paint('Shoe', '#8a4632'), paint('Sole', '#5a2c24'), {
      w: 0.075,
      l: 0.27,
      thick: 0.04,
    }),
  );
}
