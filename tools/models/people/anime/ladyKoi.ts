/*
 * Assembles a character whose head, dress and fins are placed by hand around a customised set of
 * joints. The hair is finished as one solid before anything else touches it, because both its mesh
 * and the coloured spots on it are made from that solid. The torso rows serve the dress, its spots
 * and the sash in the same way. Only the sleeve fins read their positions back from the joints;
 * the skirt and ear fins use fixed coordinates and need moving by hand if the proportions change.
 */
import { type Character, character, eachSide, getJoint, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, loft, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

const { sin, cos, PI } = Math;

/** A koi who came ashore for the evening, with fins at her ears and sleeves and a skirt of fins. */
export function ladyKoi(): Character {
  // The neck height of 1.345 is repeated in the top torso row and in the first lapel points, and
  // the shoulder height of 1.25 in another torso row. Change them together, or the dress and
  // lapels no longer meet the neck.
  const joints = tallBones({
    hip: 0.82,
    hipX: 0.072,
    neck: 1.345,
    head: 1.38,
    shoulder: 1.25,
    shoulderX: 0.115,
    arm: [0.19, 0.18],
  });
  const skin = skinTone('#f6d9c4');
  const pearl = paint('Hair', '#fff6ee');
  const red = paint('Vermilion', '#f0562f');
  const navy = paint('Ink', '#35406e');
  const gold = paint('Gold', '#f5c24a', { roughness: 0.35 });
  const silk = paint('Silk', '#fff1e4');
  const fin = paint('Fins', '#ffb08f');
  const head = skull(1.47, 0.13, { z: 0.01 });
  const torso = addHem([
    [0.84, 0.15, 0.128],
    [0.86, 0.155, 0.13],
    [0.98, 0.13, 0.112],
    [1.14, 0.138, 0.115],
    [1.25, 0.12, 0.102],
    [1.345, 0.062, 0.06],
  ]);

  // Both locks leave the same off-centre root, since -0.15 is not multiplied by the side. They
  // then part: one passes 0.4, 1.05 and 1.3, the other -0.6, -1.05 and -1.3.
  const parting = both(s =>
    lock(
      head,
      [-0.15, 1.1, 1.02, 0.2],
      [s * 0.5 - 0.1, 0.7, 1.1, 0.27],
      [s * 1.05, 0.25, 1.13, 0.2],
      [s * 1.3, -0.3, 1.1, 0.05],
    ),
  );
  // The two balls stack into a bun, the smaller one reaching 1.715. They are blended in here and
  // not added as separate pieces, so a colour spot can run from the cap onto the bun.
  const hair = blend(
    0.012,
    addCombLines(head, hairCap(head, { front: 0.42, thick: 0.12 }), { n: 19, deep: 0.03 }),
    ...parting,
    ball(0, 1.6, -0.05, 0.1, 0.085, 0.1),
    ball(0, 1.665, -0.07, 0.062, 0.05, 0.06),
  );
  // The balls are never seen themselves. They choose which part of the hair surface is coloured,
  // so a spot keeps the shape of the hair beneath it.
  const koiSpots = [
    overlay(red, hair, ball(0.06, 1.63, 0.02, 0.085, 0.07, 0.12), 0.006),
    overlay(red, hair, ball(-0.13, 1.52, -0.06, 0.07, 0.07, 0.09), 0.006),
    overlay(navy, hair, ball(0.075, 1.475, -0.13, 0.055, 0.045, 0.06), 0.006),
  ];
  const earFins = both(s => [
    blade(
      fin,
      [
        [s * 0.12, 1.475, -0.02],
        [s * 0.2, 1.525, -0.05],
        [s * 0.275, 1.56, -0.09],
      ],
      0.058,
      { face: [0, 0.2, 1], fat: 0.62, thick: 0.12 },
    ),
    blade(
      red,
      [
        [s * 0.12, 1.455, -0.02],
        [s * 0.19, 1.45, -0.04],
        [s * 0.24, 1.43, -0.06],
      ],
      0.04,
      { face: [0, 0.2, 1], fat: 0.62, thick: 0.14 },
    ),
    egg(gold, [s * 0.128, 1.41, 0.03], [0.01, 0.017, 0.01]),
  ]);
  // The pin runs sideways through the bun and is long enough to show at both ends. The red bead is
  // centred at x 0.16 with radius 0.018, so it covers the end of the pin at 0.15.
  const hairpin = [
    cord(gold, [
      [-0.16, 1.66, -0.06, 0.006],
      [0.15, 1.62, -0.06, 0.006],
    ]),
    egg(red, [0.16, 1.618, -0.06], [0.018]),
  ];

  // Each lapel starts behind the neck, comes round the side and crosses the middle on the chest: x
  // goes from s * 0.01 to s * -0.05 just below y 1.18. The two colours therefore finish on the
  // opposite side from where they began.
  const lapels = both(s =>
    cord(
      s > 0 ? red : silk,
      [
        [s * 0.008, 1.345, -0.062, 0.024],
        [s * 0.066, 1.345, -0.02, 0.026],
        [s * 0.062, 1.3, 0.07, 0.026],
        [s * 0.01, 1.18, 0.118, 0.024],
        [s * -0.05, 1.08, 0.118, 0.02],
      ],
      { flat: 0.55 },
    ),
  );
  // The gold band lies within the navy one and is raised 0.015 against 0.01, so it stands out
  // instead of being buried.
  const sash = [
    stripe(navy, torso, 0.94, 1.07, 0.01),
    stripe(gold, torso, 0.99, 1.015, 0.015),
    egg(gold, [0, 1.003, 0.135], [0.026, 0.026, 0.012]),
  ];
  // Ten fins stand in a circle, 36 degrees apart. The half step puts the first at 18 degrees, so
  // the centre front falls between two fins and not on one.
  const skirt = [red, silk, fin, red, silk, fin, red, fin, silk, red].map((color, i) => {
    const around = ((i + 0.5) * PI) / 5;
    // Runs from 0 straight ahead to 1 straight behind, and lengthens the skirt towards the back.
    // The first fin, at about 0.02, ends near y 0.6; the fifth, at about 0.98, ends near y 0.4 and
    // farther out.
    const back = (1 - cos(around)) / 2;
    // Angle 0 points along positive z, the front. The factor 0.9 flattens the circle into an oval,
    // as the body is wider than it is deep.
    const at = (out: number, y: number) => [sin(around) * out, y, cos(around) * out * 0.9];
    return blade(
      color,
      [at(0.115, 0.95), at(0.225, 0.78 - back * 0.05), at(0.25 + back * 0.12, 0.6 - back * 0.2)],
      0.1 + back * 0.03,
      { face: [sin(around), 0.3, cos(around)], thick: 0.1, fat: 0.66, cup: -0.25 },
    );
  });
  const sleeveFins = eachSide((n, s) => {
    // Offsets from a joint, with the sideways one mirrored by the side so that a positive value
    // points away from the body on both arms.
    const near = (part: string, aside: number, up: number, ahead: number) => {
      const [x, y, z] = getJoint(joints, n + part);
      return [x + s * aside, y + up, z + ahead];
    };
    const points = [
      near('LowerArm', 0.02, 0, -0.04),
      near('Hand', 0.05, 0.03, -0.08),
      near('Hand', 0.08, -0.17, -0.1),
    ];
    // Two of the three points are measured from the hand, yet the fin belongs to the lower arm, so
    // it moves with the forearm and not with the wrist.
    return attachTo(`${n}LowerArm`, blade(fin, points, 0.07, { face: [s, 0, 0.3], fat: 0.66, thick: 0.1 }));
  });

  // The skirt hangs from the hips while the dress and sash follow the chest. Its fins start at y
  // 0.95, inside the torso and behind the lower edge of the sash, which hides where they begin.
  return scaleToHeight(
    1.7,
    character(
      'lady-koi',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(pearl, head, hair, 0.0095),
        [koiSpots, earFins, hairpin],
        face(head, { skin, brow: navy, lash: navy, eye: 1.25, mouth: 'small', y: -0.07 }),
      ),
      attachTo(
        'chest',
        loft(silk, torso),
        overlay(red, barrel(torso), ball(-0.09, 1.2, 0.09, 0.075, 0.085, 0.1), 0.003),
        overlay(navy, barrel(torso), ball(0.1, 1.12, 0.08, 0.045, 0.04, 0.08), 0.003),
        [lapels, sash],
      ),
      attachTo('hips', skirt),
      arms(joints, silk, [0.054, 0.066, 0.09], skin, { hand: 0.045, cuff: red }),
      sleeveFins,
      legs(joints, navy, [0.075, 0.064, 0.052], { hem: 0.1 }),
      shoes(joints, red, gold, { w: 0.068, l: 0.235, thick: 0.05, shaft: 0.13 }),
    ),
  );
}
