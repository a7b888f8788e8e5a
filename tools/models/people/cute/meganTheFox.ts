/*
 * Builds the complete model of a fox in a coat. Cheeks and muzzle are merged into the skull first,
 * because fur, cream face, smile and features are all laid on the resulting solid. One list of
 * tail points makes both the tail's joints and its fur, so the two stay aligned. The coat's trim
 * and toggles take their depth from the torso rings, while the scarf has coordinates of its own.
 * Everything is attached to joints by name and scaled at the end.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, legs, seat } from '../../clothes/limbs.ts';
import { scarf } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { pointed } from '../../head/animalEars.ts';
import { face, faceLine, INK } from '../../head/face.ts';
import { neck, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, reach, seam } from '../../shapes/lathe.ts';
import { attachTo, paint } from '../../shapes/pieces.ts';
import { ball, blend, grow, rope, solid, twin } from '../../shapes/solids.ts';
import { shortBones, shortTorso, withTail } from './cuteBody.ts';

const { abs, max } = Math;

/** The scout of the group: a coat with toggles, a knotted scarf, and a tail as warm as a blanket. */
export function meganTheFox(): Character {
  // Rows are x, y, z and radius, from the root behind the hips to the tip. The ball that colours
  // the tip is placed separately and must be moved by hand when this changes.
  const path = [
    [0, 0.27, -0.14, 0.05],
    [-0.12, 0.22, -0.26, 0.085],
    [-0.3, 0.27, -0.34, 0.13],
    [-0.42, 0.46, -0.33, 0.135],
    [-0.43, 0.66, -0.28, 0.085],
    [-0.38, 0.79, -0.25, 0.015],
  ];
  const joints = withTail(shortBones(), path);
  const fur = paint('Fur', '#f08a3e');
  const cream = paint('Cream', '#fff0dc');
  const dark = paint('Socks', '#5a3040');
  const jacket = paint('Coat', '#2f7f7a');
  const trim = paint('CoatTrim', '#fff0dc');
  const knit = paint('Scarf', '#f5c24a');
  const wood = paint('Toggles', '#8a5636');
  const torso = shortTorso(0.19, 0.2);

  const round = skull(1.0, 0.315, { wide: 1.06 });
  const cheek = rope([
    [0.2, 0.92, 0.04, 0.12],
    [0.34, 0.89, 0.03, 0.045],
    [0.4, 0.9, 0.02, 0.012],
  ]);
  const muzzle = rope([
    [0, 0.945, 0.2, 0.11],
    [0, 0.925, 0.33, 0.058],
    [0, 0.93, 0.385, 0.036],
  ]);
  // Only the solid is replaced. The other fields of the head still describe the plain round skull.
  const head = { ...round, solid: blend(0.09, round.solid, twin(cheek), muzzle) };
  // Grown by the same 0.004 as the cream overlay, so the smile and the face lie on the cream and
  // not under it. Keep the two numbers equal.
  const faceSurface = grow(0.004, head.solid);
  // A point is inside where the result is negative, so max keeps what is both below the line and
  // in front of z 0.03. The line is at 0.925 near the middle, rises to 0.965 at x 0.3, and dips to
  // 0.88 at x 0, which leaves a notch of fur under the nose.
  const lowerFace = solid([-0.5, 0.6, 0, 0.5, 1.05, 0.6], (x, y, z) =>
    max(y - 0.925 - 0.16 * max(0, abs(x) - 0.05) + 1.5 * max(0, 0.03 - abs(x)), 0.03 - z),
  );
  // Takes the place of the nose that face is told to leave out with nose 0, as the smile does for
  // the mouth.
  const nose = egg(paint('Nose', INK, { roughness: 0.3 }), [0, 0.955, 0.418], [0.034, 0.026, 0.022]);
  const smile = faceLine(
    dark,
    head,
    [
      [-0.1, -0.3, 0.014],
      [-0.05, -0.345, 0.017],
      [0, -0.32, 0.016],
      [0.05, -0.345, 0.017],
      [0.1, -0.3, 0.014],
    ],
    { on: faceSurface },
  );
  const forelock = rope([
    [0.02, 1.28, 0.1, 0.04],
    [0.04, 1.24, 0.24, 0.03],
    [0.08, 1.17, 0.29, 0.008],
  ]);

  // The last row repeats the first to close the loop around the neck. Change both together, or a
  // gap opens.
  const knotted = rope([
    [-0.1, 0.67, 0.05, 0.036],
    [-0.09, 0.68, -0.06, 0.036],
    [0.09, 0.68, -0.06, 0.036],
    [0.1, 0.67, 0.05, 0.036],
    [0.02, 0.645, 0.115, 0.038],
    [-0.1, 0.67, 0.05, 0.036],
  ]);
  const end = [
    [0.03, 0.64, 0.12, 0.03],
    [0.075, 0.56, 0.145, 0.034],
    [0.09, 0.5, 0.16, 0.03],
  ];
  const opening = seam(trim, torso, [
    [0, 0.5, 0.005],
    [0, 0.35, 0.006],
    [0, 0.215, 0.005],
  ]);
  // The depth is measured once, at the middle of the coat, and used for both ends, so each toggle
  // is a straight bar and doesn't bend around the chest.
  const toggles = [0.45, 0.36, 0.27].map(y =>
    cord(
      wood,
      [-0.034, 0.034].map(x => [x, y, reach(torso, 0, y) + 0.006, 0.0135]),
    ),
  );
  const tail = rope(path, 10);
  // Reaches down to about y 0.59, so the cream covers the last two points of the path. Only the
  // part shared with the tail gets coloured.
  const tip = ball(-0.41, 0.76, -0.26, 0.16, 0.17, 0.16);

  return scaleToHeight(
    1.4,
    character(
      'megan-the-fox',
      joints,
      attachTo(
        'head',
        clay(fur, head.solid, 0.02),
        neck(head, fur),
        pointed(fur, dark, { at: [0.21, 1.215, -0.01], long: 0.17, wide: 0.105, lean: 0.42 }),
        overlay(cream, head.solid, lowerFace, 0.004, 0.016),
        [nose, smile],
        clay(fur, twin(forelock), 0.01),
        face(head, { nose: 0, x: 0.42, y: -0.02, mouth: 'none', brow: dark, on: faceSurface }),
      ),
      attachTo(
        'chest',
        loft(jacket, torso),
        scarf(knit, knotted, end, 0.013),
        [opening, toggles],
        hoop(trim, 0.2, 0.182, 0.152, 0.024),
      ),
      arms(joints, jacket, [0.06, 0.06, 0.062], dark, { hand: 0.046, cuff: trim }),
      seat(dark, 0.25, 0.14, 0.1, 0.12),
      attachTo('tail', clay(fur, tail, 0.02), overlay(cream, tail, tip, 0.005, 0.016)),
      legs(joints, dark, [0.068, 0.062, 0.056], { hem: 0.07 }),
      shoes(joints, wood, trim, { w: 0.078, l: 0.21, thick: 0.03, shaft: 0.14, r: 0.07 }),
    ),
  );
}
