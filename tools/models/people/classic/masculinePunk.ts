/*
 * Models a figure with a mohawk, a studded jacket and boots, and returns it as a Character. The
 * crest is computed from a row of angles, and the other shapes are mostly fixed measurements on
 * the shared masculine skeleton. A thin dark cap and the bright crest are separate meshes on the
 * same head, because their paints differ.
 */
import { type Character, character } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { collar, jacketFront } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone } from '../../head/skull.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, paint } from '../../shapes/pieces.ts';
import { blend } from '../../shapes/solids.ts';
import { broadTorso, earring, gold, head, masculineJoints, studs } from './classicBody.ts';

/** A coral-red mohawk, gold studs, a patched knee, and a kind half-smile. */
export function masculinePunk(): Character {
  const skin = skinTone('#f1c7a6');
  const jacket = paint('Jacket', '#4b4378');
  const tee = paint('Tee', '#f6e7d2');
  const cloth = paint('Trousers', '#7465a8');
  const torso = broadTorso(0.74, 0.21);
  // The angles p run along the middle line, from the forehead at 0.5 over the crown near 1.57 to
  // the back of the head at 2.5. The tips follow a parabola that peaks between the third and
  // fourth lock: 1.1825 at i = 0, 1.2185 at i = 2 and 3, and 1.0985 at i = 7.
  const crest = [0.5, 0.78, 1.06, 1.34, 1.62, 1.9, 2.2, 2.5].map((p, i) =>
    lock(
      head,
      [0, p, 0.9, 0.22],
      [0, p + 0.03, 1.2, 0.19],
      [0, p + 0.1, 1.22 - (i - 2.5) ** 2 * 0.006, 0.08],
    ),
  );
  // The patch is bound to the upper leg, so it follows the thigh and not the shin when the knee
  // bends. Trousers end at y 0.13, inside boots with a shaft of 0.27, and their last two leg sizes
  // stay below the 0.08 that classicBody sets for narrow legs.
  return character(
    'masculine-punk',
    masculineJoints,
    attachTo(
      'head',
      headWithNeck(head, skin),
      ears(head, skin),
      hairMesh(paint('Red_Dark', '#7d2b45'), head, hairCap(head, { thick: 0.022, front: 0.5 })),
      hairMesh(paint('Red', '#f0485c'), head, blend(0.02, ...crest)),
      earring(),
      face(head, { skin, brow: paint('Eyebrows', '#7d2b45'), mouth: 'side', tilt: -0.02 }),
    ),
    attachTo(
      'chest',
      loft(jacket, torso),
      jacketFront(tee, jacket, torso, { from: 0.742, to: 1.22, wide: 0.05 }),
      hoop(tee, 1.235, 0.094, 0.088, 0.024),
      collar(jacket, 1.235, 0.125),
      studs([
        [0.135, 1.245, 0.1],
        [0.158, 1.255, 0.035],
      ]),
    ),
    arms(masculineJoints, jacket, [0.07, 0.066, 0.06], skin, { cuff: gold('Studs') }),
    trousers(masculineJoints, cloth, {
      seat: [0.87, 0.18, 0.13, 0.135],
      legs: [0.09, 0.079, 0.066],
      hem: 0.13,
    }),
    attachTo(
      'leftUpperLeg',
      egg(paint('Patch', '#ff8552'), [0.1, 0.56, 0.087], [0.045, 0.05, 0.014], [-0.06]),
    ),
    shoes(masculineJoints, paint('Boots', '#3a3358'), paint('Sole', '#f2c14e'), {
      w: 0.098,
      l: 0.305,
      thick: 0.06,
      shaft: 0.27,
      r: 0.108,
    }),
  );
}
