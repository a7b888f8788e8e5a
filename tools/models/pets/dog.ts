import { character, scaleToHeight } from '../body/character.ts';
import { face, INK } from '../head/face.ts';
import { skull } from '../head/skull.ts';
import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { overlay } from '../shapes/cut.ts';
import { egg } from '../shapes/eggs.ts';
import { hoop } from '../shapes/lathe.ts';
import { attachTo, both, paint } from '../shapes/pieces.ts';
import { ball, blend, grow, rope, twin } from '../shapes/solids.ts';
import { hound } from './hound.ts';
import { legPieces, type Pet, paws } from './legs.ts';

/** Big ears, a patch over one eye, and a tongue that always sticks out a little. */
export function dog(): Pet {
  const main = paint('Main', '#e0a05a');
  const cream = paint('Cream', '#fff0dc');
  const brown = paint('Ears', '#9a5a34');
  const { legs, boneParents, joints } = hound(
    { Back: [0, 0.17, -0.05], Head: [0, 0.215, 0.09], Tail: [0, 0.19, -0.13] },
    {
      front: {
        points: [
          [0.04, 0.14, 0.06],
          [0.042, 0.085, 0.056],
          [0.042, 0.035, 0.064],
        ],
        radii: [0.029, 0.024, 0.0215],
      },
      back: {
        points: [
          [0.036, 0.155, -0.085],
          [0.041, 0.12, -0.085],
          [0.043, 0.075, -0.097],
          [0.043, 0.035, -0.095],
        ],
        radii: [0.03, 0.03, 0.0245, 0.0215],
      },
    },
  );
  const round = skull(0.262, 0.079, { z: 0.115, wide: 1.06 });
  const head = {
    ...round,
    solid: blend(
      0.03,
      round.solid,
      ball(0, 0.236, 0.185, 0.042, 0.033, 0.045),
      twin(ball(0.04, 0.232, 0.14, 0.036, 0.03, 0.04)),
    ),
  };
  const body = blend(
    0.04,
    ball(0, 0.16, 0.05, 0.062, 0.066, 0.066),
    ball(0, 0.155, -0.075, 0.062, 0.06, 0.075),
    rope([
      [0, 0.18, 0.06, 0.045],
      [0, 0.225, 0.09, 0.04],
    ]),
  );
  const tail = rope([
    [0, 0.19, -0.135, 0.019],
    [0, 0.235, -0.168, 0.021],
    [0.005, 0.275, -0.15, 0.018],
    [0.008, 0.285, -0.122, 0.01],
  ]);
  const blaze = blend(0.02, ball(0, 0.232, 0.205, 0.046, 0.036, 0.05), ball(0, 0.29, 0.2, 0.014, 0.05, 0.06));
  const ear = (s: number) =>
    rope([
      [s * 0.062, 0.32, 0.108, 0.02],
      [s * 0.094, 0.3, 0.112, 0.026],
      [s * 0.105, 0.255, 0.118, 0.03],
      [s * 0.1, 0.215, 0.124, 0.02],
    ]);
  const smile = [
    [-0.018, 0.223, 0.218, 0.0018],
    [0, 0.219, 0.2275, 0.002],
    [0.018, 0.223, 0.218, 0.0018],
  ];
  const pet = character(
    'dog',
    joints,
    attachTo(
      'Head',
      clay(main, head.solid, 0.0075),
      overlay(cream, head.solid, blaze, 0.001, 0.005),
      overlay(brown, head.solid, ball(0.036, 0.268, 0.18, 0.027, 0.03, 0.03), 0.001, 0.005),
      both(s => clay(brown, ear(s), 0.0065)),
      egg(paint('Nose', INK, { roughness: 0.25 }), [0, 0.254, 0.228], [0.016, 0.0115, 0.011]),
      cord(paint('Mouth', '#7a3a30'), smile, { sides: 8 }),
      egg(paint('Tongue', '#f5848f'), [0.004, 0.213, 0.221], [0.0105, 0.012, 0.005], [0.3]),
      face(head, {
        nose: 0,
        mouth: 'none',
        blush: null,
        x: 0.43,
        y: 0.1,
        eye: 1.25,
        brow: brown,
        lift: 0.27,
        // The face is slightly raised, because one eye is on the patch.
        on: grow(0.001, head.solid),
      }),
    ),
    attachTo(
      'Back',
      clay(main, body, 0.009),
      overlay(cream, body, ball(0, 0.14, 0.11, 0.045, 0.07, 0.05), 0.001, 0.006),
      hoop(paint('Collar', '#3f9c90'), 0.2, 0.048, 0.046, 0.0085, { z: 0.078, tilt: 0.5 }),
      egg(paint('Tag', '#f5c24a', { roughness: 0.3 }), [0, 0.171, 0.13], [0.012, 0.013, 0.005]),
    ),
    attachTo(
      'Tail',
      clay(main, tail, 0.0065),
      overlay(cream, tail, ball(0.008, 0.287, -0.122, 0.03), 0.001, 0.005),
    ),
    legPieces(legs.front, main),
    legPieces(legs.back, main),
    both(s =>
      attachTo(
        s === 1 ? 'BackUpperLegL' : 'BackUpperLegR',
        egg(main, [s * 0.037, 0.137, -0.083], [0.037, 0.05, 0.049], [-0.2]),
      ),
    ),
    paws(legs.front, cream, { x: 0.043, z: 0.07, wide: 0.0265 }),
    paws(legs.back, cream, { x: 0.043, z: -0.09, wide: 0.0265 }),
  );
  return { legs, boneParents, character: scaleToHeight(0.35, pet) };
}
