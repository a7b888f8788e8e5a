/*
 * Puts together a figure with two hair colours, a cropped jacket, a skirt and high boots, and
 * returns it as a Character. Solids for the fringe and rows for the jacket and skirt are made
 * first, then turned into meshes inside the final call. Hair of different colours goes into
 * separate meshes, while locks of one colour are blended into a single one. Skirt and jacket are
 * separate pieces on hips and chest, so they can move apart when the body bends.
 */
import { type Character, character } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, collar, jacketFront } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, bun, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone } from '../../head/skull.ts';
import { hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { blend } from '../../shapes/solids.ts';
import { earring, feminineJoints, gold, head, narrowTorso, studs } from './classicBody.ts';

/** Two pink buns, a cropped jacket, a short skirt, and boots to stomp in. */
export function femininePunk(): Character {
  const skin = skinTone('#9a6244');
  const pink = paint('Pink', '#ff7fb0');
  const brown = paint('Hair_Brown', '#3a2030');
  const jacket = paint('Jacket', '#7a5fc0');
  const tee = paint('Tee', '#fff1d6');
  const tights = paint('Tights', '#3f3562');
  const torso = narrowTorso(0.885, 0.185);
  // The four locks share a root at 0.55 and sweep across the forehead, ending at a - 0.08, which
  // is -0.83 for the first and 0.44 for the last. The radius shrinks to 0.05 at the tip, so that
  // the fringe ends in points.
  const fringe = [
    [-0.75, 0.16],
    [-0.35, 0.22],
    [0.1, 0.24],
    [0.52, 0.18],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [0.55, 1.2, 1, r * 0.7],
      [a + 0.25, 0.8, 1.06, r],
      [a + 0.05, 0.5, 1.08, r * 0.75],
      [a - 0.08, 0.28, 1.03, 0.05],
    ),
  );
  // The skirt fits inside all longer tops and only flares below them.
  const skirt = addHem([
    [0.715, 0.186, 0.15],
    [0.735, 0.195, 0.158],
    [0.785, 0.183, 0.141],
    [0.88, 0.173, 0.134],
    [0.98, 0.145, 0.117],
  ]);
  // Several overlaps hide the joins. The skirt starts at y 0.98, above the jacket hem at 0.885,
  // and the tights end at 0.12, far below the top of the 0.33 boot shafts. The two studs listed
  // become four, because studs mirrors them, but earring makes a single one, on the side of
  // positive x.
  return character(
    'feminine-punk',
    feminineJoints,
    attachTo(
      'head',
      headWithNeck(head, skin),
      ears(head, skin),
      hairMesh(brown, head, addCombLines(head, hairCap(head, { thick: 0.05 }))),
      hairMesh(pink, head, blend(0.01, ...fringe)),
      // The buns are behind the position of headbands.
      both(s => bun(pink, [s * 0.2, 1.735, -0.15], 0.105, { yaw: s * 1.3, pitch: 0.9 })),
      earring(),
      face(head, { skin, brow: brown, lash: brown, mouth: 'side' }),
    ),
    attachTo(
      'chest',
      loft(jacket, torso),
      jacketFront(tee, jacket, torso, { from: 0.89, to: 1.22, wide: 0.045 }),
      hoop(tights, 1.235, 0.09, 0.084, 0.02),
      collar(jacket, 1.23, 0.122),
      studs([
        [0.132, 1.24, 0.1],
        [0.155, 1.25, 0.035],
      ]),
    ),
    arms(feminineJoints, jacket, [0.072, 0.07, 0.062], skin, { cuff: gold('Studs') }),
    attachTo('hips', loft(paint('Skirt', '#e0506a'), skirt, { folds: [11, 0.05, 0.8] })),
    legs(feminineJoints, tights, [0.082, 0.074, 0.064], { hem: 0.12 }),
    shoes(feminineJoints, paint('Boots', '#4b4378'), paint('Sole', '#ff7fb0'), {
      w: 0.096,
      l: 0.295,
      thick: 0.075,
      shaft: 0.33,
      r: 0.108,
    }),
  );
}
