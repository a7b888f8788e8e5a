/*
 * Creates a hooded figure whose head is painted as a dark screen, with a glowing picture in place
 * of an ordinary face. The picture is drawn in face coordinates and projected onto the skull, then
 * lifted by tiny distances that decide which colour lies on top. Cyan and pink copies are shifted
 * in opposite directions around the white ones. Hoodie parts share the torso rows, and the leg
 * piping is measured from the joints, so it follows changes in leg length.
 */
import { type Character, character, eachSide, getJoint, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { wrap } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { hoodiePocket } from '../../clothes/tops.ts';
import { hairMesh } from '../../head/hair.ts';
import { hood } from '../../head/hood.ts';
import { headWithNeck, moveOut, onFace, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { dot } from '../../shapes/eggs.ts';
import { barrel, loft, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, type Paint, paint } from '../../shapes/pieces.ts';
import { blend, rope } from '../../shapes/solids.ts';
import { tallBones, tallTorso } from './animeBody.ts';

/** A hoodie around a dark screen. The colours of the face on it are slightly misaligned. */
export function sportTv(): Character {
  const joints = tallBones({ hip: 0.76, neck: 1.2, head: 1.235, shoulder: 1.12 });
  const hoodie = paint('Hoodie', '#5f6cf0');
  const lining = paint('Lining', '#3f48b8');
  const dark = paint('Screen', '#1b1733', { roughness: 0.18 });
  const cyan = paint('Cyan', '#4fe0ff', { glows: true });
  const pink = paint('Magenta', '#ff5fa8', { glows: true });
  const white = paint('Eye', '#ffffff', { glows: true });
  const pants = paint('TrackPants', '#33305e');
  const shoe = paint('Shoe', '#f3effa');
  const sole = paint('Sole', '#ff5fa8');
  const head = skull(1.465, 0.215);
  const torso = tallTorso(0.66, 1.21, 0.205);

  // Thickens from radius 0.03 at the top to 0.08 at the back, giving the hood a point. The wide
  // 0.06 blend below melts it into the hood, where a small one would leave a visible seam.
  const peak = rope([
    [0, 1.69, 0.02, 0.03],
    [0, 1.68, -0.1, 0.05],
    [0, 1.58, -0.2, 0.08],
  ]);
  const raisedHood = blend(0.06, hood(head, { thick: 0.16, wide: 0.84, tall: 0.86, low: -0.04 }), peak);

  // The distance out from the face sets the layering. Equal distances for two colours would make
  // them fight for the same surface where they overlap.
  const lit = (color: Paint, x: number, y: number, out: number, thick: number) =>
    dot(color, moveOut(onFace(head, x, y), out), 0.025, 0.042, thick);
  // The colour shift is not multiplied by the side, so cyan moves the same way on both eyes, like
  // a misprint and not a mirror image. One eye has cyan at 0.285, white at 0.34 and pink at 0.395;
  // the other has them at -0.395, -0.34 and -0.285.
  const eyes = both(s => [
    lit(cyan, s * 0.34 - 0.055, 0.03, 0.002, 0.005),
    lit(pink, s * 0.34 + 0.055, -0.01, 0.002, 0.005),
    lit(white, s * 0.34, 0.01, 0.005, 0.006),
  ]);
  // The second number in a row counts downwards and is subtracted, so the middle hangs lowest: the
  // white smile has its ends at -0.285 and its middle at -0.365. Points are projected one by one,
  // which keeps the line on the curved screen.
  const smile = (color: Paint, x: number, y: number, out: number) =>
    cord(
      color,
      [
        [-0.16, 0],
        [-0.08, 0.06],
        [0, 0.08],
        [0.08, 0.06],
        [0.16, 0],
      ].map(([across = 0, down = 0]) => [...moveOut(onFace(head, x + across, y - down), out).p, 0.0068]),
      { sides: 8 },
    );
  // The width is measured from the middle, so x = -0.42 with w = 0.1 draws a bar from -0.52 to
  // -0.32. The middle point lets the bar bend with the face instead of cutting through it.
  const glitch = (color: Paint, x: number, y: number, w: number) =>
    cord(
      color,
      [-1, 0, 1].map(k => [...moveOut(onFace(head, x + k * w, y), 0.002).p, 0.005]),
      { sides: 8, flat: 0.6 },
    );
  const picture = [
    eyes,
    smile(cyan, -0.035, -0.27, 0.001),
    smile(pink, 0.035, -0.3, 0.001),
    smile(white, 0, -0.285, 0.004),
    glitch(cyan, -0.42, 0.33, 0.1),
    glitch(pink, 0.3, 0.4, 0.14),
    glitch(pink, -0.4, -0.5, 0.1),
    glitch(cyan, 0.42, -0.44, 0.09),
  ];

  const pocket = hoodiePocket(0.04, [0.785, 0.19, 0.11], [0.76, 0.25, 0.06]);
  const rolled = wrap(
    [
      [-0.11, 1.2, 0.04, 0.045],
      [-0.12, 1.21, -0.06, 0.05],
    ],
    { nape: [0, 1.2, -0.12, 0.055], chin: [0, 1.185, 0.1, 0.04] },
  );
  // The strings move forward as they hang, from z 0.14 to 0.163, to stay in front of the chest.
  // The larger last radius makes a thicker end.
  const strings = both(s =>
    cord(s > 0 ? pink : cyan, [
      [s * 0.04, 1.165, 0.14, 0.007],
      [s * 0.045, 1.09, 0.155, 0.007],
      [s * 0.043, 1.03, 0.163, 0.011],
    ]),
  );
  // The piping is split at the knee so that each half can move with its own bone. Both halves use
  // the same knee point, which makes them meet when the leg is straight.
  const piping = eachSide((n, s) => {
    const color = s > 0 ? pink : cyan;
    // With z at 0 the cord runs down the outer side of the leg. The distances 0.084, 0.076 and
    // 0.067 are slightly less than the trouser radii of 0.088, 0.08 and 0.07, so the cord is
    // partly sunk into the cloth. Adjust both sets together.
    const at = (part: string, out: number, up = 0) => {
      const [x, y] = getJoint(joints, n + part);
      return [x + s * out, y + up, 0, 0.011];
    };
    const knee = at('LowerLeg', 0.076);
    return [
      attachTo(`${n}UpperLeg`, cord(color, [at('UpperLeg', 0.084, -0.06), knee], { sides: 8 })),
      attachTo(`${n}LowerLeg`, cord(color, [knee, at('Foot', 0.067, 0.1)], { sides: 8 })),
    ];
  });

  // The chest bands are 0.02 high with gaps of 0.005 between them, so the hoodie shows as thin
  // lines. The arms receive the screen paint where a skin paint would go, so hands and head match.
  return scaleToHeight(
    1.74,
    character(
      'sport-tv',
      joints,
      attachTo('head', headWithNeck(head, dark), hairMesh(hoodie, head, raisedHood, 0.013), picture),
      attachTo(
        'chest',
        loft(hoodie, torso),
        stripe(cyan, torso, 0.9, 0.92),
        stripe(shoe, torso, 0.925, 0.945),
        stripe(pink, torso, 0.95, 0.97),
        overlay(lining, barrel(torso), pocket, 0.004),
        clay(hoodie, rolled, 0.016),
        strings,
      ),
      arms(joints, hoodie, [0.07, 0.068, 0.06], dark, { cuff: lining }),
      trousers(joints, pants, {
        seat: [0.76, 0.15, 0.1, 0.12],
        legs: [0.088, 0.08, 0.07],
        hem: 0.15,
        cuff: dark,
      }),
      piping,
      shoes(joints, shoe, sole, { w: 0.092, l: 0.29, thick: 0.055, toe: cyan }),
    ),
  );
}
