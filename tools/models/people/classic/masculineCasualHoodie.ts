import { type Figure, figure } from '../../body/figure.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { curls, hairCap, mane } from '../../head/hair.ts';
import { ears, headOf, tone } from '../../head/skull.ts';
import { clay, coat } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, hoop, loft } from '../../shapes/lathe.ts';
import { both, paint, tag } from '../../shapes/pieces.ts';
import { melt, rope, slab } from '../../shapes/solids.ts';
import { broad, head, masculine } from './shared.ts';

/** Soft curls and a hoodie two sizes too big. */
export function masculineCasualHoodie(): Figure {
  const skin = tone('#7a4c35');
  const hoodie = paint('Hoodie', '#3f9c90');
  const ribbing = { ...hoodie, shade: 0.62 };
  const cream = paint('Cord', '#fff4e2');
  const joggers = paint('Joggers', '#5a5280');
  const torso = broad(0.705, 0.218);
  const rolledHood = [
    [0.12, 1.2, 0.05, 0.042],
    [0.15, 1.21, -0.05, 0.05],
    [0, 1.2, -0.15, 0.062],
    [-0.15, 1.21, -0.05, 0.05],
    [-0.12, 1.2, 0.05, 0.042],
    [0, 1.19, 0.1, 0.036],
    [0.12, 1.2, 0.05, 0.042],
  ];
  const pocket = melt(
    0.05,
    slab(0, 0.85, 0.2, 0.2, 0.13, 0.2, 0.03),
    slab(0, 0.82, 0.2, 0.27, 0.07, 0.2, 0.03),
  );
  return figure(
    'masculine-casual-hoodie',
    masculine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(
        paint('Hair', '#1d1519'),
        head,
        melt(
          0.014,
          hairCap(head, { thick: 0.06, front: 0.52 }),
          ...curls(head, { front: 0.55, n: 70, r: 0.235 }),
        ),
      ),
      face(head, { skin, brow: paint('Eyebrows', '#17100f'), mouth: 'open' }),
    ),
    tag(
      'chest',
      loft(hoodie, torso),
      clay(hoodie, rope(rolledHood), 0.018),
      coat(ribbing, barrel(torso), pocket, 0.003, 0.012),
      hoop(ribbing, 0.717, 0.192, 0.142, 0.024, { tall: 1.4 }),
      both(s =>
        cord(cream, [
          [s * 0.045, 1.17, 0.138, 0.007],
          [s * 0.05, 1.1, 0.158, 0.007],
          [s * 0.047, 1.04 + s * 0.012, 0.166, 0.011],
        ]),
      ),
    ),
    arms(masculine, hoodie, [0.072, 0.07, 0.062], skin, { cuff: ribbing }),
    tag('hips', egg(joggers, [0, 0.87, 0], [0.18, 0.13, 0.135])),
    legs(masculine, joggers, [0.092, 0.096, 0.072], {
      hem: 0.14,
      cuff: { ...joggers, shade: 0.62 },
      fold: 0.04,
    }),
    shoes(masculine, paint('Shoe', '#ff8552'), paint('Sole', '#fff4e2'), {
      w: 0.092,
      l: 0.3,
      shaft: 0.15,
      r: 0.068,
    }),
  );
}
