/*
 * Creates a figure in an oversized hoodie and returns it as a Character. The rolled hood, pocket,
 * strings and curls are prepared as separate shapes, then joined to the body in the final call.
 * Hoodie and pocket are both derived from the same torso rows, so a change of fit reaches both of
 * them.
 */
import { type Character, character } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { wrap } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { hoodiePocket } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { curls, hairCap, hairMesh } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { barrel, hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { blend } from '../../shapes/solids.ts';
import { broadTorso, head, masculineJoints } from './classicBody.ts';

/** Soft curls, and a hoodie that is two sizes too big. */
export function masculineCasualHoodie(): Character {
  const skin = skinTone('#7a4c35');
  const hoodie = paint('Hoodie', '#3f9c90');
  // Copying the hoodie paint and changing only its shade keeps the two related: a new hoodie
  // colour carries over to the ribbing without a second edit.
  const ribbing = { ...hoodie, shade: 0.62 };
  const cream = paint('Cord', '#fff4e2');
  const joggers = paint('Joggers', '#5a5280');
  const torso = broadTorso(0.705, 0.218);
  // The two listed points have positive x, while nape and chin lie on the middle line, behind and
  // in front of the neck.
  const rolledHood = wrap(
    [
      [0.12, 1.2, 0.05, 0.042],
      [0.15, 1.21, -0.05, 0.05],
    ],
    { nape: [0, 1.2, -0.15, 0.062], chin: [0, 1.19, 0.1, 0.036] },
  );
  const pocket = hoodiePocket(0.05, [0.85, 0.2, 0.13], [0.82, 0.27, 0.07]);
  // The term s * 0.012 makes the strings hang unevenly, with ends at y 1.052 and 1.028. Their z
  // grows from 0.138 to 0.166 to stay in front of the chest, and the thicker last point forms a
  // knot.
  const strings = both(s =>
    cord(cream, [
      [s * 0.045, 1.17, 0.138, 0.007],
      [s * 0.05, 1.1, 0.158, 0.007],
      [s * 0.047, 1.04 + s * 0.012, 0.166, 0.011],
    ]),
  );
  const cap = hairCap(head, { thick: 0.06, front: 0.52 });
  // The curls are blended with a cap underneath, so that hair and not skin shows between them.
  const afro = blend(0.014, cap, ...curls(head, { front: 0.55, n: 70, r: 0.235 }));
  return character(
    'masculine-casual-hoodie',
    masculineJoints,
    attachTo(
      'head',
      headWithNeck(head, skin),
      ears(head, skin),
      hairMesh(paint('Hair', '#1d1519'), head, afro),
      face(head, { skin, brow: paint('Eyebrows', '#17100f'), mouth: 'open' }),
    ),
    attachTo(
      'chest',
      loft(hoodie, torso),
      clay(hoodie, rolledHood, 0.018),
      overlay(ribbing, barrel(torso), pocket, 0.003, 0.012),
      hoop(ribbing, 0.717, 0.192, 0.142, 0.024, { tall: 1.4 }),
      strings,
    ),
    arms(masculineJoints, hoodie, [0.072, 0.07, 0.062], skin, { cuff: ribbing }),
    trousers(masculineJoints, joggers, {
      seat: [0.87, 0.18, 0.13, 0.135],
      legs: [0.092, 0.084, 0.072],
      isStraight: true,
      hem: 0.14,
      cuff: { ...joggers, shade: 0.62 },
      fold: 0.04,
    }),
    shoes(masculineJoints, paint('Shoe', '#ff8552'), paint('Sole', '#fff4e2'), {
      w: 0.092,
      l: 0.3,
      shaft: 0.15,
      r: 0.068,
    }),
  );
}
