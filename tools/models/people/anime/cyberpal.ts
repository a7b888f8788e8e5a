/*
 * Puts together a character in a short jacket, boots and a headset. The skull measurements place
 * the neck, hair and face, and the torso rings shape the jacket, its open front and the coral
 * stripe. The headset is built from plain coordinates around the ears, so it must be moved by hand
 * if the skull changes. One glowing paint is shared by the aerial's tip, the piping, the cuffs and
 * the hem, so a new colour there changes them together.
 */
import { type Character, character, eachSide, getJoint, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { jacketFront } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { cord } from '../../shapes/cord.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { blend } from '../../shapes/solids.ts';
import { tallBones, tallTorso } from './animeBody.ts';

/** Always online: mint hair, a headset, a glowing aerial and glowing piping. */
export function cyberpal(): Character {
  // The hip isn't given, so it keeps the default of 0.74, which the trouser seat repeats below.
  const joints = tallBones({ neck: 1.14, head: 1.165, shoulder: 1.06 });
  const skin = skinTone('#8a563c');
  const hair = paint('Hair', '#5fe0c4');
  const brow = paint('Brows', '#2f8f80');
  const shell = paint('Shell', '#f3effa', { roughness: 0.45 });
  const joint = paint('Joints', '#8f88c4');
  const glow = paint('Glow', '#9ffbe8', { glows: true });
  const coral = paint('Coral', '#ff8552');
  const pants = paint('Trousers', '#3f6f9a');
  const boot = paint('Boots', '#f3effa');
  const head = skull(1.4, 0.232);
  const torso = tallTorso(0.66, 1.16, 0.2);

  // The four locks share a starting point and fan out from it. In the third point, `i * 0.01`
  // lowers one value from 1.16 to 1.13, so that neighbours don't lie in exactly the same layer.
  const swoop = [
    [-0.5, 0.24],
    [-0.12, 0.28],
    [0.3, 0.28],
    [0.72, 0.24],
  ].map(([a = 0, r = 0], i) =>
    lock(
      head,
      [-0.9, 1.1, 0.98, r * 0.7],
      [a - 0.2, 0.95, 1.12, r],
      [a + 0.28, 0.66, 1.16 - i * 0.01, r * 0.78],
      [a + 0.55, 0.44, 1.07, 0.05],
    ),
  );
  const cap = addCombLines(head, hairCap(head, { front: 0.5, thick: 0.05, nape: -0.35 }));

  // The coral disc starts at 0.255, inside the larger one that ends at 0.262, and sticks out to
  // 0.274. The overlap prevents a gap between them.
  const earpieces = both(s => [
    cord(
      joint,
      [
        [s * 0.22, 1.385, 0, 0.072],
        [s * 0.262, 1.385, 0, 0.066],
      ],
      { blunt: true, sides: 28 },
    ),
    cord(
      coral,
      [
        [s * 0.255, 1.385, 0, 0.044],
        [s * 0.274, 1.385, 0, 0.04],
      ],
      { blunt: true },
    ),
  ]);
  // The aerial is on the positive x side only and the microphone on the other. Both start within
  // the radius of an earpiece, so they look fixed to it.
  const aerial = [
    cord(shell, [
      [0.262, 1.42, -0.02, 0.014],
      [0.29, 1.56, -0.05, 0.011],
      [0.285, 1.67, -0.09, 0.008],
    ]),
    egg(glow, [0.284, 1.69, -0.097], [0.026]),
  ];
  const microphone = [
    cord(shell, [
      [-0.255, 1.355, 0.03, 0.012],
      [-0.235, 1.28, 0.13, 0.011],
      [-0.16, 1.26, 0.2, 0.01],
    ]),
    egg(coral, [-0.152, 1.258, 0.205], [0.018]),
  ];
  // The pad is centred 0.055 in front of the knee joint and attached to the lower leg, so it
  // follows the shin when the knee bends.
  const kneepads = eachSide(n => {
    const [x, y, z] = getJoint(joints, `${n}LowerLeg`);
    return attachTo(`${n}LowerLeg`, egg(coral, [x, y, z + 0.055], [0.052, 0.058, 0.04]));
  });

  // The glowing hoop at 0.668 lies just above the hem at 0.66. It is 0.178 wide, against 0.2 -
  // 0.025 = 0.175 for the lowest ring, so it shows outside the jacket.
  return scaleToHeight(
    1.72,
    character(
      'cyberpal',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(hair, head, blend(0.012, cap, ...swoop)),
        [earpieces, aerial, microphone],
        face(head, { skin, brow }),
      ),
      attachTo(
        'chest',
        loft(shell, torso),
        jacketFront(pants, glow, torso, { from: 0.68, to: 1.15, wide: 0.03, neck: 0.07, edge: 0.007 }),
        hoop(coral, 1.15, 0.112, 0.106, 0.042),
        stripe(coral, torso, 0.86, 0.9),
        hoop(glow, 0.668, 0.178, 0.142, 0.009),
      ),
      arms(joints, shell, [0.068, 0.066, 0.058], joint, { cuff: glow }),
      trousers(joints, pants, { seat: [0.74, 0.15, 0.1, 0.12], legs: [0.086, 0.078, 0.07], hem: 0.2 }),
      kneepads,
      shoes(joints, boot, coral, { w: 0.095, l: 0.285, thick: 0.055, shaft: 0.26, r: 0.085 }),
    ),
  );
}
