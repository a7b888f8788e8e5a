/*
 * Makes a casually dressed figure and returns it as a Character. The torso rows are computed once
 * and used for both the sweater and its stripes, and the locks of the quiff are merged with the
 * combed cap before they become a mesh. The final call gathers the pieces under their joints.
 */
import { type Character, character } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone } from '../../head/skull.ts';
import { hoop, loft, stripe } from '../../shapes/lathe.ts';
import { attachTo, paint } from '../../shapes/pieces.ts';
import { blend } from '../../shapes/solids.ts';
import { broadTorso, head, masculineJoints } from './classicBody.ts';

/** The friendly default: a quiff, a striped sweater, rolled-up jeans. */
export function masculineCasual2(): Character {
  const skin = skinTone('#e9b48f');
  const hair = paint('Hair', '#4a2f2a');
  const sweater = paint('Sweater', '#ff8552');
  const ribbing = paint('Ribbing', '#f6e7d2');
  const jeans = paint('Jeans', '#4a5590');
  const torso = broadTorso(0.715, 0.22);
  // Unlike a fringe with one common root, these locks run side by side. Each starts at a - 0.5 and
  // ends at a + 0.38, so [0.1, 0.3] goes from -0.4 to 0.48 while its radius swells from 0.21 to
  // 0.3 and then tapers to 0.05.
  const quiff = [
    [-0.62, 0.2],
    [-0.28, 0.27],
    [0.1, 0.3],
    [0.5, 0.24],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [a - 0.5, 1.25, 0.98, r * 0.7],
      [a - 0.1, 0.85, 1.06, r],
      [a + 0.2, 0.58, 1.09, r * 0.7],
      [a + 0.38, 0.42, 1.04, 0.05],
    ),
  );
  // The stripes follow the torso rows by themselves, but the hoops have fixed sizes. At y 0.725
  // the sweater is 0.19 + 0.03 * 10 / 35, about 0.199 wide from the middle, which is why the lower
  // hoop has 0.2. Change it together with the hem or width of the torso.
  return character(
    'masculine-casual-2',
    masculineJoints,
    attachTo(
      'head',
      headWithNeck(head, skin),
      ears(head, skin),
      hairMesh(hair, head, blend(0.01, addCombLines(head, hairCap(head)), ...quiff)),
      face(head, { skin, brow: paint('Eyebrows', '#3b2620') }),
    ),
    attachTo(
      'chest',
      loft(sweater, torso),
      stripe(ribbing, torso, 0.955, 0.985),
      stripe(ribbing, torso, 1.005, 1.017),
      hoop(ribbing, 1.235, 0.1, 0.094, 0.032),
      hoop(ribbing, 0.725, 0.2, 0.148, 0.022, { tall: 1.3 }),
    ),
    arms(masculineJoints, sweater, [0.066, 0.063, 0.057], skin, { cuff: ribbing }),
    trousers(masculineJoints, jeans, {
      seat: [0.87, 0.18, 0.13, 0.135],
      legs: [0.092, 0.094, 0.094],
      isStraight: true,
      hem: 0.135,
      cuff: paint('Fold', '#8f9bd0'),
    }),
    shoes(masculineJoints, paint('Shoe', '#f3effa'), paint('Sole', '#e8b04a'), { w: 0.092, l: 0.3 }),
  );
}
