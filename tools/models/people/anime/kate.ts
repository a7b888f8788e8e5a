/*
 * Builds one character from typed-in numbers and returns it scaled to its final height. Joints,
 * paints, the skull and the torso rows come first, because the later pieces are measured from
 * them. Hair, freckles, ears and face take their places from the same skull, while the coat, its
 * open front and the shirt stripes share the same torso rows, so a change to either moves what
 * depends on it. The last expression ties the head and chest pieces to named joints and adds the
 * limbs.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { wrap } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, collar, jacketFront, shrinkRings } from '../../clothes/tops.ts';
import { face, INK } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, onFace, onHead, skinTone, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { overlay } from '../../shapes/cut.ts';
import { dot } from '../../shapes/eggs.ts';
import { barrel, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { blend, rope, solid } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

const { abs, max } = Math;

/** Always just back from the harbour: copper hair swept to one side, a yellow raincoat, a striped shirt. */
export function kate(): Character {
  const joints = tallBones();
  const skin = skinTone('#f3cbb0');
  const hair = paint('Hair', '#d9703a');
  const rain = paint('Raincoat', '#ffc94a');
  const edge = paint('RaincoatEdges', '#e8a52e');
  const tee = paint('Shirt', '#fff8ec');
  const navy = paint('Navy', '#35508a');
  const jeans = paint('Jeans', '#6d8cc4');
  const boot = paint('Boots', '#35508a');
  const sole = paint('Sole', '#fff1e0');
  const freckle = paint('Freckles', '#cf8a62');
  const head = skull(1.425, 0.232);
  const torso = addHem([
    [0.6, 0.2, 0.16],
    [0.63, 0.215, 0.175],
    [0.78, 0.19, 0.158],
    [1.0, 0.165, 0.138],
    [1.1, 0.13, 0.112],
    [1.18, 0.085, 0.08],
  ]);

  // Three strands start on the skull and fall past the shoulder, with the last number of a row as
  // the radius. The top two rows follow the head's position and size, but the four hanging rows
  // are fixed coordinates and must be moved by hand if the head moves. The index shifts the
  // strands backwards as they go: the tips lie at z 0.14, 0.09 and 0.04.
  const waves = [0.6, 0.95, 1.35].map((a, i) =>
    rope([
      [...onHead(head, a, 0.8), 0.2 * head.R],
      [...onHead(head, a + 0.2, 0.2, 1.1), 0.24 * head.R],
      [0.25 + i * 0.01, 1.28, 0.05 - i * 0.07, 0.07],
      [0.2 + i * 0.03, 1.16, 0.1 - i * 0.07, 0.066],
      [0.235 + i * 0.01, 1.04, 0.12 - i * 0.06, 0.052],
      [0.19 + i * 0.02, 0.94, 0.14 - i * 0.05, 0.014],
    ]),
  );
  // The locks share one root at 0.65, off to the side, and that makes the sweep. With a = -0.75 a
  // lock runs through 0.65, -0.33, -0.75 and -1.15, and its width shrinks from 0.2 to 0.05 at the
  // tip.
  const fringe = [
    [-0.75, 0.2],
    [-0.3, 0.26],
    [0.2, 0.26],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [0.65, 1.1, 1, r * 0.8],
      [a + 0.42, 0.86, 1.07, r],
      [a, 0.52, 1.08, r * 0.8],
      [a - 0.4, 0.12, 1.05, 0.05],
    ),
  );
  // Comb lines are worked into the cap before the fringe and waves are blended on, so they are
  // shaped by the cap alone.
  const cap = addCombLines(head, hairCap(head, { front: 0.46 }));
  const freckles = both(s =>
    [
      [0.3, -0.2],
      [0.4, -0.24],
      [0.5, -0.19],
    ].map(([x = 0, y = 0]) => dot(freckle, onFace(head, s * x, y), 0.004, 0.004, 0.002)),
  );

  // Stripes are 0.022 high and 0.07 apart, which leaves 0.048 of plain shirt between them. The
  // highest ends at 1.032, below the 1.17 where the jacket opening stops.
  const stripes = [0.66, 0.73, 0.8, 0.87, 0.94, 1.01].map(y => {
    // The function is negative inside the stripe. Halfway up at x = 0 it gives -0.011, and at x =
    // 0.05 it gives 0.007, which is outside. It ignores depth, so only the box mentions it,
    // starting at z 0.02 to mean the front of the body. The half-width of 0.043 stays under the
    // 0.05 given to the jacket front.
    const across = solid([-0.1, y, 0.02, 0.1, y + 0.022, 9], (px, py) =>
      max(y - py, py - y - 0.022, abs(px) - 0.043),
    );
    // The negative amount makes the rings grow instead of shrink, so the stripes lie on a barrel
    // slightly larger than the torso.
    return overlay(navy, barrel(shrinkRings(torso, -0.0045)), across, 0.004, 0.006);
  });
  const hoodBehind = wrap([[-0.1, 1.15, -0.06, 0.045]], { nape: [0, 1.13, -0.14, 0.06] });

  return scaleToHeight(
    1.68,
    character(
      'kate',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        ears(head, skin),
        hairMesh(hair, head, blend(0.012, cap, ...fringe, ...waves)),
        face(head, { skin, brow: hair, lash: paint('Lashes', INK) }),
        freckles,
      ),
      attachTo(
        'chest',
        loft(rain, torso),
        jacketFront(tee, edge, torso, { from: 0.62, to: 1.17, wide: 0.05, neck: 0.075, edge: 0.01 }),
        stripes,
        collar(rain, 1.18, 0.118, 0.036, 0.09),
        clay(rain, hoodBehind, 0.016),
      ),
      arms(joints, rain, [0.062, 0.06, 0.062], skin, { cuff: edge }),
      trousers(joints, jeans, { seat: [0.74, 0.145, 0.1, 0.115], legs: [0.08, 0.072, 0.064], hem: 0.24 }),
      shoes(joints, boot, sole, { w: 0.085, l: 0.26, thick: 0.035, shaft: 0.3, r: 0.08 }),
    ),
  );
}
