/*
 * Builds a complete character from fixed measurements. Joints and paints come first, then shared
 * shapes, then the garments and hair that depend on them, and one nested call at the end joins
 * these and scales the result. The torso rings are the main shared value: the coat, its front seam
 * and its buttons are built from them, so they move together when a ring changes. The skull
 * measurements link the neck, face and head in the same way.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { scarf, wrap } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, button } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines } from '../../head/hair.ts';
import { headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, seam } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, carve } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

/** Tall, quiet and symmetrical, like her name: bell-shaped hair, a bell-shaped coat, two rows of buttons. */
export function anna(): Character {
  // These values replace the defaults in `tallBones`. The ankle isn't given, so it stays at 0.07.
  const joints = tallBones({
    hip: 0.74,
    hipX: 0.075,
    neck: 1.4,
    head: 1.44,
    shoulder: 1.31,
    shoulderX: 0.125,
    arm: [0.2, 0.19],
  });
  const skin = skinTone('#c98e66');
  const hair = paint('Hair', '#4b3a78');
  const wool = paint('Coat', '#d8607c');
  const edge = paint('CoatEdges', '#a83a5c');
  const knit = paint('Scarf', '#ffe3b8');
  const gold = paint('Gold', '#f5c24a', { roughness: 0.35 });
  const tights = paint('Tights', '#4b3a63');
  const boot = paint('Boots', '#8a4632');
  const sole = paint('Sole', '#5a2c24');
  const head = skull(1.545, 0.115, { z: -0.005 });
  // The rings run upwards from the hem. The last one is at 1.4, the height of the neck joint, so
  // move both together.
  const torso = addHem([
    [0.48, 0.28, 0.245],
    [0.51, 0.3, 0.262],
    [0.72, 0.252, 0.218],
    [0.97, 0.198, 0.168],
    [1.2, 0.16, 0.134],
    [1.3, 0.138, 0.117],
    [1.4, 0.07, 0.068],
  ]);

  // The lower ball is wider than the upper one, 0.225 against 0.135, which gives the flare.
  const bell = blend(
    0.03,
    ball(0, 1.58, -0.015, 0.135, 0.12, 0.13),
    ball(0, 1.475, -0.05, 0.225, 0.105, 0.14),
  );
  const window = blend(0.03, ball(0, 1.53, 0.15, 0.112, 0.094, 0.15), ball(0, 1.4, 0.09, 0.11, 0.1, 0.15));
  // The comb lines go on before the carving, so the face opening cuts cleanly through the grooves.
  const bob = carve(
    0.025,
    addCombLines({ R: 0.15, y: 1.56, z: -0.02 }, bell, { n: 22, deep: 0.05, pitch: 1.57 }),
    window,
  );

  const round = wrap(
    [
      [-0.1, 1.385, 0.04, 0.05],
      [-0.08, 1.4, -0.07, 0.05],
    ],
    { chin: [0, 1.36, 0.1, 0.052] },
  );
  const end = [
    [0.04, 1.35, 0.12, 0.04],
    [0.07, 1.24, 0.145, 0.044],
    [0.075, 1.12, 0.165, 0.042],
  ];
  // The seam stays between the lowest ring at 0.48 and the top one at 1.4, and runs at x = 0,
  // midway between the button rows at -0.055 and 0.055.
  const opening = seam(edge, torso, [
    [0, 1.3, 0.006],
    [0, 1.1, 0.006],
    [0, 0.8, 0.007],
    [0, 0.6, 0.007],
    [0, 0.5, 0.006],
  ]);

  // The edge hoop has sizes of its own. It reaches 0.268 + 0.022 = 0.29, about the coat's width at
  // that height, so it needs changing along with the lowest rings.
  return scaleToHeight(
    1.7,
    character(
      'anna',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        clay(hair, bob, 0.0095),
        both(s => egg(gold, [s * 0.113, 1.475, 0.075], [0.013, 0.013, 0.008])),
        face(head, { skin, brow: hair, lash: hair, eye: 1.25, mouth: 'small' }),
      ),
      attachTo(
        'chest',
        loft(wool, torso),
        scarf(knit, round, end, 0.015),
        opening,
        [1.04, 0.9, 0.76].map(y => both(s => button(gold, torso, [s * 0.055, y], [0.018, 0.01]))),
        hoop(edge, 0.493, 0.268, 0.23, 0.022),
      ),
      arms(joints, wool, [0.062, 0.06, 0.066], skin, { hand: 0.046, cuff: edge }),
      legs(joints, tights, [0.075, 0.062, 0.05], { hem: 0.15 }),
      shoes(joints, boot, sole, { w: 0.068, l: 0.24, thick: 0.035, shaft: 0.2, r: 0.058 }),
    ),
  );
}
