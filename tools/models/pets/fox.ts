import { character, scaleToHeight } from '../body/character.ts';
import { pointed } from '../head/animalEars.ts';
import { face, INK } from '../head/face.ts';
import { skull } from '../head/skull.ts';
import { clay } from '../shapes/clay.ts';
import { overlay } from '../shapes/cut.ts';
import { egg } from '../shapes/eggs.ts';
import { attachTo, paint } from '../shapes/pieces.ts';
import { ball, blend, rope, twin } from '../shapes/solids.ts';
import { hound } from './hound.ts';
import { legPieces, type Pet, paws } from './legs.ts';

/** Neat socks, a ruff, and a tail as long as its body. */
export function fox(): Pet {
  const main = paint('Main', '#f08a3e');
  const cream = paint('Cream', '#fff0dc');
  const dark = paint('Socks', '#5a3040');
  const { legs, boneParents, joints } = hound(
    { Back: [0, 0.165, -0.05], Head: [0, 0.19, 0.09], Tail: [0, 0.165, -0.12] },
    {
      front: {
        points: [
          [0.032, 0.13, 0.05],
          [0.033, 0.075, 0.046],
          [0.033, 0.03, 0.052],
        ],
        radii: [0.023, 0.0185, 0.0165],
      },
      back: {
        points: [
          [0.03, 0.155, -0.085],
          [0.034, 0.118, -0.08],
          [0.035, 0.07, -0.097],
          [0.035, 0.03, -0.094],
        ],
        radii: [0.03, 0.027, 0.0185, 0.0165],
      },
    },
  );
  const round = skull(0.225, 0.064, { z: 0.115, wide: 1.12, tall: 0.92 });
  const cheek = rope([
    [0.045, 0.207, 0.12, 0.027],
    [0.087, 0.2, 0.105, 0.006],
  ]);
  const muzzle = rope([
    [0, 0.21, 0.16, 0.026],
    [0, 0.204, 0.206, 0.011],
  ]);
  const head = { ...round, solid: blend(0.028, round.solid, twin(cheek), muzzle) };
  const lowerFace = blend(
    0.014,
    twin(ball(0.048, 0.196, 0.15, 0.044, 0.0235, 0.06)),
    ball(0, 0.19, 0.19, 0.03, 0.016, 0.04),
  );
  const body = blend(
    0.035,
    ball(0, 0.15, 0.045, 0.05, 0.054, 0.055),
    ball(0, 0.148, -0.07, 0.05, 0.05, 0.065),
    rope([
      [0, 0.165, 0.06, 0.037],
      [0, 0.195, 0.09, 0.032],
    ]),
  );
  const ruff = blend(
    0.01,
    ball(0, 0.14, 0.085, 0.036, 0.04, 0.026),
    rope([
      [0, 0.12, 0.1, 0.02],
      [0, 0.098, 0.098, 0.004],
    ]),
    twin(
      rope([
        [0.012, 0.13, 0.1, 0.02],
        [0.024, 0.104, 0.094, 0.004],
      ]),
    ),
  );
  const tail = rope(
    [
      [0, 0.165, -0.125, 0.016],
      [0.02, 0.15, -0.175, 0.03],
      [0.05, 0.155, -0.23, 0.043],
      [0.07, 0.19, -0.27, 0.037],
      [0.075, 0.225, -0.285, 0.006],
    ],
    10,
  );
  const pet = character(
    'fox',
    joints,
    attachTo(
      'Head',
      clay(main, head.solid, 0.006),
      pointed(main, dark, { at: [0.038, 0.272, 0.1], long: 0.062, wide: 0.029, lean: 0.25 }),
      overlay(cream, head.solid, lowerFace, 0.0008, 0.0035),
      egg(paint('Nose', INK, { roughness: 0.25 }), [0, 0.2085, 0.2155], [0.0095, 0.0075, 0.007]),
      face(head, { nose: 0, mouth: 'none', blush: null, x: 0.47, y: 0.08, eye: 1.3, brow: dark, lift: 0.27 }),
    ),
    attachTo('Back', clay(main, body, 0.0075), clay(cream, ruff, 0.0055)),
    attachTo(
      'Tail',
      clay(main, tail, 0.0075),
      overlay(cream, tail, ball(0.076, 0.222, -0.285, 0.045, 0.045, 0.04), 0.001, 0.0045),
    ),
    legPieces(legs.front, main, dark),
    legPieces(legs.back, main, main, dark),
    paws(legs.front, dark, { x: 0.0345, z: 0.058, wide: 0.0195 }),
    paws(legs.back, dark, { x: 0.0345, z: -0.087, wide: 0.0195 }),
  );
  return { legs, boneParents, character: scaleToHeight(0.34, pet) };
}
