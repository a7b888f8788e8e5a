/*
 * Builds the complete model of a cat with two tails. One function of the side gives the points of
 * either tail, and these are used twice: first to add the joints, later to shape the fur attached
 * to them. The head merges cheeks and muzzle into a skull, and the coloured patches, whiskers and
 * face are placed on it. Waistcoat, seam and buttons are layered over the torso rings. Groups are
 * attached to joints by name, and the whole is scaled at the end.
 */
import { type Character, character, eachSide, scaleToHeight } from '../../body/character.ts';
import { arms, legs, seat } from '../../clothes/limbs.ts';
import { shrinkRings } from '../../clothes/tops.ts';
import { pointed } from '../../head/animalEars.ts';
import { face } from '../../head/face.ts';
import { neck, onFace, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, reach, seam, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, rope, twin } from '../../shapes/solids.ts';
import { paws, shortBones, shortTorso, withTail } from './cuteBody.ts';

/**
 * A calico cat who brings luck twice. One tail has a ginger tip, the other a charcoal one, and she wears a bell
 * on a red quilted waistcoat.
 */
export function twoTails(): Character {
  // Only x is multiplied by the side, so 1 and -1 give mirrored tails with equal heights and
  // radii.
  const path = (s: number) => [
    [s * 0.05, 0.28, -0.14, 0.05],
    [s * 0.2, 0.25, -0.26, 0.055],
    [s * 0.36, 0.36, -0.28, 0.058],
    [s * 0.4, 0.54, -0.25, 0.06],
    [s * 0.3, 0.66, -0.24, 0.055],
    [s * 0.27, 0.74, -0.24, 0.03],
  ];
  // The inner call adds one tail and the outer call adds the other to its result. The two names
  // must match those put together from the side when the tails are attached, and each must get the
  // same sign there.
  const joints = withTail(withTail(shortBones(), path(1), 'leftTail'), path(-1), 'rightTail');
  const fur = paint('Fur', '#fff3df');
  const ginger = paint('Ginger', '#f09a4a');
  const coal = paint('Charcoal', '#4b4258');
  const pink = paint('Pink', '#f5a3a8');
  const vest = paint('Vest', '#d8434f');
  const gold = paint('Bell', '#f5c24a', { roughness: 0.3 });
  const dark = paint('Whiskers', '#5a4a55');
  const torso = shortTorso(0.2, 0.185);

  const round = skull(1.01, 0.32, { wide: 1.1 });
  const head = {
    ...round,
    solid: blend(
      0.12,
      round.solid,
      twin(ball(0.19, 0.91, 0.06, 0.165, 0.13, 0.17)),
      ball(0, 0.92, 0.22, 0.11, 0.08, 0.1),
    ),
  };
  // Ginger is on the side of positive x and charcoal on the other, the same as the tail tips.
  const patches = [
    overlay(ginger, head.solid, ball(0.26, 1.27, 0.05, 0.19, 0.2, 0.26), 0.004, 0.016),
    overlay(coal, head.solid, ball(-0.3, 1.19, -0.12, 0.17, 0.2, 0.2), 0.004, 0.016),
  ];
  // Two whiskers on each side, rooted at points found on the face. For k 0 the outer end is 0.012
  // higher than the root, for k 1 it is 0.018 lower, so the pair spreads apart.
  const whiskers = both(s =>
    [0, 1].map(k => {
      const [x, y, z] = onFace(head, s * 0.62, -0.3 - k * 0.12).p;
      return cord(
        dark,
        [
          [x, y, z, 0.005],
          [x + s * 0.11, y + 0.012 - k * 0.03, z + 0.02, 0.003],
        ],
        { sides: 6 },
      );
    }),
  );

  // The rings are widened by 0.012, nearly the waistcoat's thickness of 0.013, so the seam shows
  // on the red cloth.
  const quilting = seam(fur, shrinkRings(torso, -0.012), [
    [0, 0.655, 0.006],
    [0, 0.45, 0.007],
    [0, 0.24, 0.006],
  ]);
  // The charcoal slot is centred almost exactly on the bell's surface: at 0.02 below the middle, a
  // ball of radius 0.042 reaches z 0.167. Resizing the bell means moving the slot.
  const bell = [egg(gold, [0, 0.635, 0.13], [0.042]), egg(coal, [0, 0.615, 0.167], [0.007, 0.014, 0.006])];
  // The added 0.013 equals the waistcoat's thickness, so the buttons sit on its surface and follow
  // the curve of the chest.
  const buttons = [0.5, 0.4, 0.3].map(y =>
    egg(gold, [0.032, y, reach(torso, 0.03, y) + 0.013], [0.013, 0.013, 0.009]),
  );
  const tails = eachSide((n, s) => {
    const tail = rope(path(s), 8);
    // The ball is mirrored with the tail and covers its last two points. If the path changes, this
    // centre has to be moved as well.
    const tip = overlay(s > 0 ? ginger : coal, tail, ball(s * 0.29, 0.72, -0.24, 0.11), 0.004, 0.012);
    return attachTo(`${n}Tail`, clay(fur, tail, 0.018), tip);
  });

  return scaleToHeight(
    1.4,
    character(
      'two-tails',
      joints,
      attachTo(
        'head',
        clay(fur, head.solid, 0.022),
        neck(head, fur),
        pointed(fur, pink, { at: [0.21, 1.235, 0.0], long: 0.15, wide: 0.095, lean: 0.35 }),
        [patches, whiskers],
        face(head, { skin: pink, mouth: 'cat', x: 0.4, y: -0.08, nose: 0.9 }),
      ),
      attachTo(
        'chest',
        loft(fur, torso),
        stripe(vest, torso, 0.235, 0.66, 0.013),
        quilting,
        hoop(vest, 0.67, 0.1, 0.095, 0.03),
        [bell, buttons],
      ),
      arms(joints, fur, [0.058, 0.056, 0.054], fur, { hand: 0.048 }),
      seat(fur, 0.25, 0.15, 0.1, 0.13),
      tails,
      legs(joints, fur, [0.072, 0.068, 0.064], { hem: 0.06 }),
      paws(fur, [0.05, 0.035], [0.078, 0.06, 0.105]),
    ),
  );
}
