import { character, type Joints } from '../body/character.ts';
import { pointed } from '../head/animalEars.ts';
import { clay } from '../shapes/clay.ts';
import { overlay } from '../shapes/cut.ts';
import { egg } from '../shapes/eggs.ts';
import { hoop } from '../shapes/lathe.ts';
import { attachTo, paint } from '../shapes/pieces.ts';
import { above, ball, band, blend, rope, slab, twin } from '../shapes/solids.ts';
import { getLegParents, type Leg, legJoints, legPieces, type Pet, paws } from './legs.ts';

/** A lilac-grey tabby with its tail up, pleased to see you. The client paints its face at positions that fit this head. */
export function cat(): Pet {
  const front: Leg = {
    bones: [
      ['Bone014', 'Bone015', 'Bone016'],
      ['Bone017', 'Bone018', 'Bone019'],
    ],
    points: [
      [0.03, 0.1, 0.055],
      [0.031, 0.06, 0.05],
      [0.031, 0.03, 0.054],
      [0.031, 0.02, 0.056],
    ],
    radii: [0.022, 0.018, 0.0165, 0.0165],
  };
  const back: Leg = {
    bones: [
      ['Bone008', 'Bone009', 'Bone010'],
      ['Bone011', 'Bone012', 'Bone013'],
    ],
    points: [
      [0.032, 0.1, -0.075],
      [0.035, 0.062, -0.06],
      [0.034, 0.032, -0.083],
      [0.034, 0.02, -0.078],
    ],
    radii: [0.03, 0.021, 0.0165, 0.0165],
  };
  const tailBones = ['Bone004', 'Bone005', 'Bone006', 'Bone007'];
  const joints: Joints = {
    Bone: [0, 0.12, -0.05],
    Bone003: [0, 0.165, 0.09],
    Bone004: [0, 0.135, -0.105],
    Bone005: [0, 0.16, -0.148],
    Bone006: [0, 0.205, -0.158],
    Bone007: [0, 0.25, -0.148],
    ...legJoints(front, back),
  };
  const grey = paint('Grey', '#9a95b8');
  const dark = { ...grey, shade: 0.5 };
  const white = paint('White', '#fff4ea');
  const pink = paint('Ears', '#f0a3b0');
  const head = blend(
    0.016,
    ball(0, 0.185, 0.124, 0.04),
    ball(0, 0.19, 0.1, 0.056, 0.047, 0.046),
    twin(ball(0.03, 0.172, 0.112, 0.027, 0.02, 0.026)),
    ball(0, 0.1695, 0.157, 0.0215, 0.0125, 0.0178),
    ball(0, 0.176, 0.163, 0.0075, 0.007, 0.0122),
  );
  const body = blend(
    0.03,
    ball(0, 0.115, 0.04, 0.05, 0.052, 0.055),
    ball(0, 0.112, -0.055, 0.054, 0.052, 0.062),
    rope([
      [0, 0.13, 0.05, 0.036],
      [0, 0.165, 0.085, 0.03],
    ]),
  );
  const tail = rope(
    [
      [0, 0.13, -0.095, 0.014],
      [0, 0.155, -0.145, 0.0145],
      [0, 0.205, -0.1645, 0.0142],
      [0, 0.25, -0.152, 0.014],
      [0, 0.2765, -0.128, 0.0135],
    ],
    6,
  );
  const snout = blend(0.01, ball(0, 0.165, 0.16, 0.026, 0.017, 0.03), ball(0, 0.15, 0.13, 0.03, 0.014, 0.04));
  const foreheadStripes = [-1, 0, 1].map(i => {
    const long = 0.03 - Math.abs(i) * 0.008;
    return overlay(dark, head, slab(i * 0.013, 0.229, 0.115, 0.006, long, 0.05, 0.003), 0.0006, 0.002);
  });
  const backStripes = [0, -0.035, -0.07].map(z =>
    overlay(dark, body, slab(0, 0.16, z, 0.09, 0.05, 0.012, 0.006), 0.0008, 0.004),
  );
  return {
    legs: { front, back },
    boneParents: {
      Bone: null,
      Bone003: 'Bone',
      ...Object.fromEntries(tailBones.map((bone, i) => [bone, tailBones[i - 1] ?? 'Bone'])),
      ...getLegParents('Bone', front, back),
    },
    character: character(
      'cat',
      joints,
      attachTo(
        'Bone003',
        clay(grey, head, 0.0045),
        pointed(grey, pink, { at: [0.032, 0.224, 0.098], long: 0.045, wide: 0.022, lean: 0.22 }),
        overlay(white, head, snout, 0.0006, 0.003),
        foreheadStripes,
        hoop(paint('Collar', '#ff8552'), 0.155, 0.033, 0.033, 0.0055, { z: 0.08, tilt: 0.55 }),
        egg(paint('Bell', '#f5c24a', { roughness: 0.3 }), [0, 0.134, 0.112], [0.0085]),
      ),
      attachTo(
        'Bone',
        clay(grey, body, 0.006),
        overlay(white, body, ball(0, 0.1, 0.09, 0.034, 0.045, 0.04), 0.0008, 0.004),
        backStripes,
      ),
      attachTo(
        tailBones.join('+'),
        clay(grey, tail, 0.005),
        overlay(dark, tail, above(0.253), 0.0006, 0.004),
        overlay(dark, tail, band(0.215, 0.228), 0.0006, 0.003),
        overlay(dark, tail, band(0.18, 0.193), 0.0006, 0.003),
      ),
      legPieces(front, grey),
      legPieces(back, grey),
      paws(front, white, { x: 0.0325, z: 0.062, wide: 0.0185 }),
      paws(back, white, { x: 0.0325, z: -0.072, wide: 0.0185 }),
    ),
  };
}
