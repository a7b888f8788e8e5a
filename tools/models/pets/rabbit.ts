/*
 * Builds a rabbit from solids and leg measures, and returns it with its bone parents and legs. The
 * solids for head, body and ears are each used twice, once for the fur and once under a coloured
 * overlay, so a change of shape reaches both. The two leg records likewise feed the joints, the
 * leg pieces, the paws and the parents.
 */
import { character, scaleToHeight } from '../body/character.ts';
import { face } from '../head/face.ts';
import { skull } from '../head/skull.ts';
import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { overlay } from '../shapes/cut.ts';
import { egg } from '../shapes/eggs.ts';
import { hoop } from '../shapes/lathe.ts';
import { attachTo, both, paint } from '../shapes/pieces.ts';
import { ball, blend, rope, type Solid, squeeze, twin } from '../shapes/solids.ts';
import { getLegParents, type Leg, legJoints, legPieces, type Pet, paws, withRightBones } from './legs.ts';

/** Small and round, with a scarf. */
export function rabbit(): Pet {
  const front: Leg = {
    bones: withRightBones(['FrontUpLeg_L', 'FrontLeg_L', 'FrontPaw_L']),
    points: [
      [0.021, 0.06, 0.035],
      [0.021, 0.038, 0.036],
      [0.021, 0.018, 0.042],
      [0.021, 0.012, 0.05],
    ],
    radii: [0.015, 0.0125, 0.0115, 0.0105],
  };
  // Bone i runs from point i to the next, so four bones need five points and five radii. The side
  // letter must be an L at the end or before a digit: BackLeg_L001 becomes BackLeg_R001. Without a
  // match the right bone would keep the left name and replace its joint.
  const back: Leg = {
    bones: withRightBones(['BackUpLeg_L', 'BackLeg_L', 'BackLeg_L001', 'BackPaw_L']),
    points: [
      [0.036, 0.058, -0.045],
      [0.042, 0.042, -0.018],
      [0.042, 0.026, -0.05],
      [0.042, 0.013, -0.04],
      [0.042, 0.011, -0.018],
    ],
    radii: [0.029, 0.021, 0.0145, 0.0125, 0.011],
  };
  const fur = paint('Fur', '#d9c0a8');
  const light = paint('White', '#fff6ea');
  const pink = paint('Pink', '#f5a3a8');
  const scarf = paint('Scarf', '#d85f78');
  const round = skull(0.117, 0.046, { z: 0.052, wide: 1.08 });
  const head = {
    ...round,
    solid: blend(0.018, round.solid, twin(ball(0.019, 0.103, 0.075, 0.023, 0.017, 0.02))),
  };
  const body = blend(
    0.03,
    ball(0, 0.062, -0.032, 0.052, 0.052, 0.056),
    ball(0, 0.062, 0.025, 0.038, 0.038, 0.035),
  );
  const ear = (s: number): Solid =>
    squeeze(
      0.55,
      0.04,
      rope([
        [s * 0.018, 0.148, 0.04, 0.014],
        [s * 0.026, 0.185, 0.034, 0.0175],
        [s * 0.033, 0.222, 0.03, 0.0125],
        [s * 0.035, 0.234, 0.029, 0.006],
      ]),
    );
  // Runs about 0.02 further forward than the ear itself, so that the pink lies on its front.
  const inEar = (s: number) =>
    rope([
      [s * 0.019, 0.16, 0.06, 0.006],
      [s * 0.027, 0.19, 0.056, 0.0095],
      [s * 0.032, 0.218, 0.05, 0.006],
    ]);
  const blaze = blend(0.01, ball(0, 0.1, 0.1, 0.028, 0.016, 0.03), ball(0, 0.125, 0.1, 0.0065, 0.02, 0.03));
  const scarfEnd = [
    [0.018, 0.076, 0.068, 0.0075],
    [0.026, 0.058, 0.074, 0.0085],
  ];
  // Five balls stand evenly in a ring, as 1.257 is about a fifth of a full turn; the first is at
  // the top, at height 0.081.
  const tufts = [0, 1, 2, 3, 4].map(i =>
    ball(Math.sin(i * 1.257) * 0.011, 0.07 + Math.cos(i * 1.257) * 0.011, -0.1, 0.011),
  );
  // Dips to 0.1015 on either side of a middle at 0.105, like a flat w. It replaces the mouth of
  // the face, which is set to none.
  const smile = [
    [-0.006, 0.104, 0.0985, 0.0009],
    [-0.003, 0.1015, 0.0995, 0.0009],
    [0, 0.105, 0.1, 0.0009],
    [0.003, 0.1015, 0.0995, 0.0009],
    [0.006, 0.104, 0.0985, 0.0009],
  ];
  const pet = character(
    'rabbit',
    { Hips: [0, 0.07, -0.03], Head: [0, 0.09, 0.035], ...legJoints(front, back) },
    attachTo(
      'Head',
      clay(fur, head.solid, 0.0045),
      both(s => [clay(fur, ear(s), 0.0038), overlay(pink, ear(s), inEar(s), 0.0006, 0.0025)]),
      overlay(light, head.solid, blaze, 0.0006, 0.003),
      egg(pink, [0, 0.1115, 0.1005], [0.0048, 0.0036, 0.003]),
      face(head, { nose: 0, x: 0.5, y: 0.04, eye: 1.25, mouth: 'none' }),
      cord(paint('Mouth', '#8a4a44'), smile, { sides: 6 }),
    ),
    attachTo(
      'Hips',
      clay(fur, body, 0.0055),
      overlay(light, body, ball(0, 0.05, 0.05, 0.026, 0.03, 0.03), 0.0006, 0.004),
      clay(light, blend(0.004, ball(0, 0.07, -0.094, 0.02), ...tufts), 0.004),
      hoop(scarf, 0.085, 0.031, 0.03, 0.0085, { z: 0.038, tilt: 0.35 }),
      cord(scarf, scarfEnd, { flat: 0.6, blunt: true }),
    ),
    legPieces(front, fur),
    legPieces(back, fur),
    paws(front, light, { x: 0.0215, z: 0.049, wide: 0.0125, long: 1.4 }),
    paws(back, light, { x: 0.042, z: -0.014, wide: 0.0145, long: 2 }),
  );
  // Scaling comes last, when pieces and joints are together in one character and share the same
  // measures.
  return {
    legs: { front, back },
    boneParents: { Hips: null, Head: 'Hips', ...getLegParents('Hips', front, back) },
    character: scaleToHeight(0.24, pet),
  };
}
