/*
 * Builds a character with a television set for a head, so no skull, hair or face helper is
 * involved. Case, screen, controls and aerials are placed with fixed coordinates around a centre
 * height of 1.485, and they have to be moved as a group. The body is ordinary by comparison:
 * parka, lining and pockets share the torso rows, and limbs hang from the joints. Parts in
 * different paints are kept as separate pieces, even where they touch.
 */
import { type Character, character, eachSide, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { wrap } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, jacketFront } from '../../clothes/tops.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, carve, rope, slab } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

/** An old television with good taste in parkas. */
export function urbanTv(): Character {
  const joints = tallBones({
    hip: 0.75,
    hipX: 0.085,
    neck: 1.3,
    head: 1.335,
    shoulder: 1.2,
    shoulderX: 0.14,
    arm: [0.19, 0.18],
  });
  const wood = paint('Case', '#ffe9cc');
  const trim = paint('CaseTrim', '#ff8552');
  const glass = paint('Screen', '#2a2048', { roughness: 0.15 });
  const lamp = paint('Eye', '#ffd9a0', { glows: true });
  const metal = paint('Antenna', '#b9b2cb', { roughness: 0.35 });
  const parka = paint('Parka', '#5f8a5c');
  const lining = paint('Lining', '#f2b84a');
  const hoodie = paint('Hoodie', '#4a4378');
  const pants = paint('Cargos', '#6b5f9c');
  const shoe = paint('Shoe', '#fff1e0');
  const sole = paint('Sole', '#ff8552');
  const hand = paint('Gloves', '#ffe9cc');
  const torso = addHem([
    [0.62, 0.205, 0.165],
    [0.65, 0.228, 0.185],
    [0.8, 0.222, 0.18],
    [1.08, 0.192, 0.157],
    [1.2, 0.15, 0.13],
    [1.31, 0.09, 0.085],
  ]);

  // Sizes are full widths, so the case spans x from -0.19 to 0.19 and its front is at z 0.145. The
  // depths chosen for the screen, knobs and loudspeaker depend on that front.
  const box = slab(0, 1.485, 0.015, 0.38, 0.3, 0.26, 0.07);
  // Shifted left so that it spans x from -0.16 to 0.09, which leaves a strip on the right for the
  // controls. It reaches from z 0.08 to 0.18, past the front of the case, so the cut is open and
  // not a closed hollow.
  const opening = slab(-0.035, 1.485, 0.13, 0.25, 0.215, 0.1, 0.05);
  const stand = ball(0, 1.335, 0, 0.07, 0.03, 0.07);
  // The slab starts behind the back of the opening, so no gap shows around the glass. The
  // flattened ball makes it bulge to about z 0.135, still behind the case front at 0.145.
  const tube = blend(
    0.01,
    slab(-0.035, 1.485, 0.085, 0.25, 0.215, 0.08, 0.045),
    ball(-0.035, 1.485, 0.1, 0.1, 0.08, 0.035),
  );
  // The eyes are centred on the screen at x -0.035, but the aerials on the case at x 0. The beads
  // sit just past the aerial ends and cover them.
  const eyesAndAerials = both(s => [
    egg(lamp, [-0.035 + s * 0.055, 1.5, 0.133], [0.014, 0.025, 0.006]),
    cord(metal, [
      [s * 0.02, 1.63, -0.02, 0.008],
      [s * 0.13, 1.745, -0.05, 0.005],
    ]),
    egg(trim, [s * 0.135, 1.75, -0.051], [0.013]),
  ]);
  // The middle point is lower, for the smile, and 0.003 farther forward, to follow the bulge of
  // the glass.
  const smile = cord(
    lamp,
    [
      [-0.07, 1.447, 0.132, 0.0055],
      [-0.035, 1.432, 0.135, 0.0055],
      [0, 1.447, 0.132, 0.0055],
    ],
    { sides: 8 },
  );
  // Knobs start at z 0.13, inside the case, and end at 0.16, so they stand 0.015 proud with no gap
  // behind them.
  const knobs = [1.55, 1.495].map(y =>
    cord(
      trim,
      [
        [0.14, y, 0.13, 0.024],
        [0.14, y, 0.16, 0.021],
      ],
      { blunt: true },
    ),
  );
  // With a radius of 0.005 at z 0.143 the bars are mostly sunk, leaving about 0.003 showing in
  // front of the case.
  const loudspeaker = [1.44, 1.42, 1.4].map(y =>
    cord(
      trim,
      [
        [0.12, y, 0.143, 0.005],
        [0.16, y, 0.143, 0.005],
      ],
      { sides: 6 },
    ),
  );
  // Lies along the top of the case at 1.635 and covers the lower ends of both aerials, which start
  // at x 0.02 and -0.02.
  const socket = rope([
    [-0.05, 1.635, -0.02, 0.022],
    [0.05, 1.635, -0.02, 0.022],
  ]);

  const hoodBehind = wrap(
    [
      [-0.055, 1.235, 0.135, 0.022],
      [-0.115, 1.275, 0.08, 0.04],
      [-0.15, 1.295, -0.05, 0.052],
    ],
    { nape: [0, 1.285, -0.15, 0.064] },
  );
  // The slabs only mark out where the lining colour goes on the parka. They cover z from 0.07 to
  // 0.23, which takes in the front surface and leaves the back alone.
  const pockets = both(s =>
    overlay(lining, barrel(torso), slab(s * 0.13, 0.79, 0.15, 0.095, 0.11, 0.16, 0.02), 0.008, 0.011),
  );
  // The x of 0.168 is fixed and suits a hip at 0.085 with a thigh radius of about 0.09, so it must
  // change with either. Tying the pocket to the upper leg makes it swing with the thigh.
  const cargoPockets = eachSide((n, s) =>
    attachTo(`${n}UpperLeg`, clay(hoodie, slab(s * 0.168, 0.5, 0, 0.03, 0.12, 0.1, 0.014), 0.012)),
  );

  // The opening is carved from the case before the stand is blended on, so the cut cannot touch
  // the stand. The arms get the glove paint where a skin paint would go.
  return scaleToHeight(
    1.76,
    character(
      'urban-tv',
      joints,
      attachTo(
        'head',
        clay(wood, blend(0.01, carve(0.012, box, opening), stand), 0.012),
        clay(glass, tube, 0.012),
        [eyesAndAerials, smile, knobs, loudspeaker],
        clay(trim, socket, 0.01),
      ),
      attachTo(
        'chest',
        loft(parka, torso),
        jacketFront(hoodie, lining, torso, { from: 0.64, to: 1.3, wide: 0.04, neck: 0.075, edge: 0.012 }),
        clay(parka, blend(0.03, hoodBehind), 0.016),
        pockets,
      ),
      arms(joints, parka, [0.074, 0.07, 0.064], hand, { cuff: lining }),
      trousers(joints, pants, {
        seat: [0.75, 0.16, 0.11, 0.125],
        legs: [0.094, 0.09, 0.074],
        hem: 0.15,
        cuff: hoodie,
      }),
      cargoPockets,
      shoes(joints, shoe, sole, { w: 0.095, l: 0.3, thick: 0.055 }),
    ),
  );
}
