/*
 * Builds a small axolotl figure with a hat, gills and a starry dress, and returns it scaled to a
 * height of 1.35. Gills and stars are generated by small functions from short rows of numbers,
 * while the hat is put together from fixed solids. The torso rows shape the dress and also tell
 * how far forward each star must sit. Scaling comes last, so the measurements here are in the
 * unscaled size of the short skeleton.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { leafCollar } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { headWithNeck, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, reach, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, fiveAround, paint } from '../../shapes/pieces.ts';
import { ball, blend, extrudeOutline, type Row, rope } from '../../shapes/solids.ts';
import { shortBones, shortTorso } from './cuteBody.ts';

const { sin, cos } = Math;

/** An axolotl who practises magic: frilled gills, a small hat, and stars she sewed on herself. */
export function ajoMajo(): Character {
  const joints = shortBones({ neck: 0.65, head: 0.67 });
  const skin = paint('Skin', '#ffb3c6', { roughness: 0.6 });
  const gill = paint('Gills', '#f0618a');
  const night = paint('Hat', '#3b3a86');
  const ribbon = paint('HatBand', '#8fe0d2');
  const gold = paint('Star', '#ffd35c', { roughness: 0.35 });
  const dress = paint('Dress', '#4d4aa3');
  const boot = paint('Boots', '#2e2c66');
  const head = skull(0.94, 0.285, { wide: 1.2, tall: 0.9 });
  const torso = shortTorso(0.17, 0.2);

  /**
   * Creates a gill on one side, from the position of its base, its length and its slope: a stem with
   * short branches up and down.
   */
  const frill = (s: number, [x = 0, y = 0, long = 0, slope = 0]: Row) => {
    const [dx, dy] = [cos(slope), sin(slope)];
    // T runs from 0 at the base to 1 at the tip. The base lies 0.13 inward from the given x, and
    // the t * t term bends the tip upwards. For [0.47, 0.94, 0.2, 0.12] on the positive side, the
    // stem goes from about (0.34, 0.92) to (0.54, 0.98).
    const at = (t: number): [number, number, number] => [
      s * (x - 0.13 + dx * long * t),
      y - 0.02 + dy * long * t + 0.04 * t * t,
      -0.03 - 0.05 * t,
    ];
    const stem = rope([
      [...at(0), 0.03],
      [...at(0.6), 0.026],
      [...at(1), 0.014],
    ]);
    const branch = (t: number, up: number) => {
      const [px, py, pz] = at(t);
      // The branch goes 0.035 along the stem and 0.05 at a right angle to it, using (-dy, dx) as
      // the perpendicular. The sign of up picks the side, and s mirrors the result together with
      // the stem.
      return rope([
        [px, py, pz, 0.017],
        [px + s * (dx * 0.035 - dy * up * 0.05), py + dy * 0.035 + dx * up * 0.05, pz, 0.013],
      ]);
    };
    const branches = [0.25, 0.45, 0.65, 0.85].flatMap(t => [branch(t, -1), branch(t, 1)]);
    return clay(gill, blend(0.01, stem, ...branches), 0.008);
  };
  const gills = both(s =>
    [
      [0.42, 1.08, 0.17, 1],
      [0.47, 0.94, 0.2, 0.12],
      [0.42, 0.8, 0.16, -0.5],
    ].map(place => frill(s, place)),
  );

  const brim = extrudeOutline(ball(0, 1.15, -0.02, 0.24, 0.2, 0.23), 1.15, 1.185, 0.016);
  // The cone starts inside the brim, as its lowest radius of 0.13 reaches below y 1.185. Its last
  // point is lower than the one before, so the tip droops sideways.
  const cone = rope([
    [0, 1.2, -0.02, 0.13],
    [0.01, 1.27, -0.03, 0.075],
    [0.05, 1.325, -0.04, 0.03],
    [0.09, 1.315, -0.04, 0.018],
  ]);
  const hat = [
    clay(night, blend(0.02, brim, cone), 0.013),
    hoop(ribbon, 1.2, 0.118, 0.118, 0.016, { z: -0.02, tall: 1.3 }),
    egg(gold, [0, 1.205, 0.115], [0.03, 0.03, 0.014]),
  ];

  const leaves = [
    [0.01, 0.65, 0.09],
    [0.07, 0.625, 0.1],
    [0.135, 0.635, 0.04],
  ];
  // Five eggs form a star, turned by -angle so that their long axes point outwards. With r = 0.02
  // an egg is centred 0.011 from the middle and has a half length of 0.015, so the eggs overlap in
  // the middle and the points reach 0.026. The depth is taken once at the centre of the star,
  // which keeps its five points in one plane.
  const stars = [
    [-0.08, 0.33, 0.02],
    [0.09, 0.42, 0.016],
    [0.05, 0.28, 0.013],
    [-0.06, 0.47, 0.012],
  ].map(([x = 0, y = 0, r = 0]) =>
    fiveAround(angle =>
      egg(
        gold,
        [x + sin(angle) * r * 0.55, y + cos(angle) * r * 0.55, reach(torso, x, y) + 0.002],
        [r * 0.42, r * 0.75, 0.006],
        [0, 0, -angle],
        12,
      ),
    ),
  );

  return scaleToHeight(
    1.35,
    character(
      'ajo-majo',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        [gills, hat],
        face(head, { skin: gill, x: 0.5, y: -0.06, eye: 1.05, mouth: 'cat', nose: 0, blush: '#f0306a' }),
      ),
      attachTo(
        'chest',
        loft(dress, torso, { folds: [10, 0.035, 0.6] }),
        leafCollar(ribbon, leaves, 0.048),
        egg(gold, [0, 0.62, 0.118], [0.022, 0.022, 0.014]),
        stripe(ribbon, torso, 0.215, 0.232),
        stars,
      ),
      arms(joints, dress, [0.055, 0.058, 0.066], skin, { hand: 0.044, cuff: ribbon }),
      legs(joints, skin, [0.066, 0.062, 0.058], { hem: 0.07 }),
      shoes(joints, boot, gold, { w: 0.076, l: 0.2, thick: 0.028, shaft: 0.13, r: 0.068 }),
    ),
  );
}
