import { type Figure, figure, sized } from '../../body/figure.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { headOf, skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { clay } from '../../shapes/clay.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, reach, stripe } from '../../shapes/lathe.ts';
import { both, paint, tag } from '../../shapes/pieces.ts';
import { ball, melt, pressed, rope } from '../../shapes/solids.ts';
import { shortBones, shortTorso } from './short.ts';

const { cos, sin } = Math;

/** An axolotl who practises magic: frilled gills, a small hat, stars she sewed on herself. */
export function ajoMajo(): Figure {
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
  const frill = (s: number) =>
    [
      [0.42, 1.08, 0.17],
      [0.47, 0.94, 0.2],
      [0.42, 0.8, 0.16],
    ].flatMap(([x = 0, y = 0, l = 0], i) => {
      const slope = [1, 0.12, -0.5][i] ?? 0;
      const [dx, dy] = [cos(slope), sin(slope)];
      const tip = (t: number): [number, number, number] => [
        s * (x - 0.13 + dx * l * t),
        y - 0.02 + dy * l * t + 0.04 * t * t,
        -0.03 - 0.05 * t,
      ];
      return [
        clay(
          gill,
          melt(
            0.01,
            rope([
              [...tip(0), 0.03],
              [...tip(0.6), 0.026],
              [...tip(1), 0.014],
            ]),
            ...[0.25, 0.45, 0.65, 0.85].flatMap(t =>
              [-1, 1].map(u => {
                const p = tip(t);
                return rope([
                  [...p, 0.017],
                  [p[0] + s * (dx * 0.035 - dy * u * 0.05), p[1] + dy * 0.035 + dx * u * 0.05, p[2], 0.013],
                ]);
              }),
            ),
          ),
          0.008,
        ),
      ];
    });
  const brim = pressed(ball(0, 1.15, -0.02, 0.24, 0.2, 0.23), 1.15, 1.185, 0.016);
  const cone = rope([
    [0, 1.2, -0.02, 0.13],
    [0.01, 1.27, -0.03, 0.075],
    [0.05, 1.325, -0.04, 0.03],
    [0.09, 1.315, -0.04, 0.018],
  ]);
  return sized(
    1.35,
    figure(
      'ajo-majo',
      joints,
      tag('head', headOf(head, skin), both(frill)),
      tag(
        'head',
        clay(night, melt(0.02, brim, cone), 0.013),
        hoop(ribbon, 1.2, 0.118, 0.118, 0.016, { z: -0.02, tall: 1.3 }),
        egg(gold, [0, 1.205, 0.115], [0.03, 0.03, 0.014]),
        face(head, { skin: gill, x: 0.5, y: -0.06, eye: 1.05, mouth: 'cat', nose: 0, blush: '#f0306a' }),
      ),
      tag(
        'chest',
        loft(dress, torso, { folds: [10, 0.035, 0.6] }),
        both(s =>
          blade(
            ribbon,
            [
              [s * 0.01, 0.65, 0.09],
              [s * 0.07, 0.625, 0.1],
              [s * 0.135, 0.635, 0.04],
            ],
            0.048,
            { face: [0, 0.5, 1], thick: 0.2 },
          ),
        ),
        egg(gold, [0, 0.62, 0.118], [0.022, 0.022, 0.014]),
        stripe(ribbon, torso, 0.215, 0.232),
        [
          [-0.08, 0.33, 0.02],
          [0.09, 0.42, 0.016],
          [0.05, 0.28, 0.013],
          [-0.06, 0.47, 0.012],
        ].map(([x = 0, y = 0, r = 0]) =>
          [0, 1, 2, 3, 4].map(i =>
            egg(
              gold,
              [x + sin(i * 1.2566) * r * 0.55, y + cos(i * 1.2566) * r * 0.55, reach(torso, x, y) + 0.002],
              [r * 0.42, r * 0.75, 0.006],
              [0, 0, -i * 1.2566],
              12,
            ),
          ),
        ),
      ),
      arms(joints, dress, [0.055, 0.058, 0.066], skin, { hand: 0.044, cuff: ribbon }),
      legs(joints, skin, [0.066, 0.062, 0.058], { hem: 0.07 }),
      shoes(joints, boot, gold, { w: 0.076, l: 0.2, thick: 0.028, shaft: 0.13, r: 0.068 }),
    ),
  );
}
