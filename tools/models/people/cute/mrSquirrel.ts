/*
 * Builds the complete model of a hamster dressed up as a squirrel. Its own torso rings replace the
 * shared short torso and carry the clothes in layers: cream body, green waistcoat, then shirt
 * front, seam and buttons on top. The head is a round skull with cheek pouches merged in, and the
 * fur, muzzle and face are laid on that solid. The tail's points make both its joints and its
 * shape, in a different colour from the fur. Groups are attached to joints by name and scaled
 * last.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, legs, seat } from '../../clothes/limbs.ts';
import { bowTie } from '../../clothes/neckwear.ts';
import { addHem, button, shrinkRings } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines } from '../../head/hair.ts';
import { neck, onFace, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, hoop, loft, seam, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { above, ball, blend, grow, intersect, rope, solid, twin } from '../../shapes/solids.ts';
import { paws, shortBones, withTail } from './cuteBody.ts';

const { abs, max } = Math;

/** A hamster who would rather be a squirrel: an acorn cap, a bow tie, and a tail held on by a belt. */
export function mrSquirrel(): Character {
  // The root at z -0.2 has radius 0.05 and so reaches into the back, which is about 0.19 deep at
  // this height. Without that overlap the tail would float behind the body.
  const path = [
    [0, 0.3, -0.2, 0.05],
    [0.05, 0.24, -0.32, 0.09],
    [0.12, 0.36, -0.42, 0.13],
    [0.14, 0.58, -0.4, 0.14],
    [0.1, 0.74, -0.42, 0.1],
    [0.06, 0.8, -0.5, 0.05],
    [0.05, 0.73, -0.53, 0.03],
  ];
  const joints = withTail(shortBones({ neck: 0.62, head: 0.64, shoulder: 0.57 }), path);
  const fur = paint('Fur', '#e0a05a');
  const cream = paint('Cream', '#fff0dc');
  const pink = paint('Pink', '#f5a3a8');
  const vest = paint('Waistcoat', '#2f6a52');
  const bow = paint('BowTie', '#d8434f');
  const gold = paint('Buttons', '#f5c24a', { roughness: 0.35 });
  const acorn = paint('AcornCap', '#8a5636');
  const bushy = paint('StrapTail', '#b5603a');
  const strap = paint('Strap', '#5a3828');
  // The ring at 0.57 is level with the shoulder joints and the last one at 0.64 with the head
  // joint, so heights changed here should be changed in the bones too.
  const torso = addHem([
    [0.16, 0.16, 0.14],
    [0.2, 0.2, 0.18],
    [0.32, 0.215, 0.195],
    [0.46, 0.185, 0.165],
    [0.57, 0.13, 0.12],
    [0.64, 0.085, 0.085],
  ]);

  const round = skull(0.92, 0.29, { wide: 1.12, tall: 0.95 });
  // The pouches are part of the solid, so fur, muzzle overlay and face surface, which all start
  // from it, include them.
  const head = { ...round, solid: blend(0.1, round.solid, twin(ball(0.21, 0.82, 0.1, 0.15, 0.13, 0.15))) };
  const roundEars = both(s => [
    egg(fur, [s * 0.215, 1.165, -0.02], [0.085, 0.085, 0.045], [0, 0, 0]),
    egg(pink, [s * 0.22, 1.165, 0.008], [0.055, 0.055, 0.026]),
  ]);
  const muzzle = blend(
    0.06,
    twin(ball(0.15, 0.83, 0.24, 0.15, 0.12, 0.16)),
    ball(0, 0.92, 0.3, 0.05, 0.12, 0.1),
  );
  // The comb lines and the ball share the centre 0, 1.12, 0. Move both together to keep the
  // grooves even.
  const scales = addCombLines({ R: 0.16, y: 1.12, z: 0 }, ball(0, 1.12, 0, 0.155, 0.115, 0.155), {
    n: 14,
    deep: 0.05,
    pitch: 1.57,
  });
  // The ball's top is at 1.235, so the cut at 1.155 leaves a dome 0.08 high. The stalk starts at
  // 1.22, inside the dome, to leave no gap.
  const cap = [
    clay(acorn, intersect(0.012, scales, above(1.155)), 0.011),
    cord(acorn, [
      [0, 1.22, 0, 0.018],
      [0.015, 1.275, 0, 0.022],
    ]),
  ];
  // Each tooth is 0.013 to either side of x 0.0135, which leaves a slit of 0.001 between them.
  // Both take their depth from the middle of the face, so they stand level.
  const teeth = both(s =>
    egg(
      paint('Teeth', '#ffffff'),
      [s * 0.0135, 0.808, onFace(head, 0, -0.4).p[2] + 0.002],
      [0.013, 0.018, 0.007],
    ),
  );

  // A V that is closed at y 0.44, where the gold seam begins, and opens upward: the half width is
  // 0.048 at y 0.54 and 0.077 at 0.6. The -z term keeps it off the back.
  const shirtFront = solid([-0.1, 0.44, 0.02, 0.1, 0.6, 9], (x, y, z) => max(abs(x) - (y - 0.44) * 0.48, -z));
  // A negative shrink widens the rings. At 0.012 the seam lies on the waistcoat, which is 0.01
  // thick, and isn't buried in it.
  const opening = seam(gold, shrinkRings(torso, -0.012), [
    [0, 0.44, 0.003],
    [0, 0.34, 0.003],
    [0, 0.205, 0.003],
  ]);
  // Gives one half, from the middle outward. The small egg at the same height in the chest group
  // is the knot and must move with it.
  const tie = [
    [0, 0.6, 0.13],
    [0.05, 0.6, 0.145],
    [0.09, 0.6, 0.13],
  ];
  const belt = [
    hoop(strap, 0.235, 0.212, 0.19, 0.013, { tall: 1.6 }),
    egg(gold, [0, 0.235, 0.205], [0.024, 0.02, 0.01]),
  ];

  return scaleToHeight(
    1.3,
    character(
      'mr-squirrel',
      joints,
      attachTo(
        'head',
        clay(fur, head.solid, 0.02),
        neck(head, fur),
        roundEars,
        overlay(cream, head.solid, muzzle, 0.004, 0.014),
        cap,
        face(head, { skin: pink, x: 0.42, y: -0.06, mouth: 'cat', on: grow(0.004, head.solid) }),
        teeth,
      ),
      attachTo(
        'chest',
        loft(cream, torso),
        stripe(vest, torso, 0.2, 0.585, 0.01),
        overlay(cream, barrel(shrinkRings(torso, -0.01)), shirtFront, 0.003, 0.012),
        opening,
        [0.4, 0.33, 0.26].map(y => button(gold, torso, [0.026, y], [0.013, 0.009], 0.012)),
        bowTie(bow, tie, 0.04),
        egg(bow, [0, 0.6, 0.145], [0.018]),
      ),
      arms(joints, cream, [0.056, 0.054, 0.05], fur, { hand: 0.045 }),
      seat(fur, 0.25, 0.16, 0.1, 0.15),
      attachTo('hips', belt),
      attachTo('tail', clay(bushy, rope(path, 9), 0.02)),
      legs(joints, fur, [0.07, 0.066, 0.06], { hem: 0.06 }),
      paws(pink, [0.04, 0.04], [0.07, 0.05, 0.11]),
    ),
  );
}
