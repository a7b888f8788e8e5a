/*
 * Makes a character out of many small repeated shapes: balls for the hair, ruff and anklets, short
 * cords for the antennae, and layered blades for the wings. Their positions come from index
 * arithmetic, so counts and step sizes have to be changed together. The balls are blended into a
 * few solids before they become meshes. The wings and their spots are separate pieces with fixed
 * coordinates, and moving one means moving the other.
 */
import { type Character, character, eachSide, getJoint, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { curls, GOLDEN_ANGLE, hairCap, hairMesh } from '../../head/hair.ts';
import { headWithNeck, onHead, skinTone, skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { dot } from '../../shapes/eggs.ts';
import { loft, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, type Row, ring } from '../../shapes/solids.ts';
import { tallBones, tallTorso } from './animeBody.ts';

const { sin, cos } = Math;

/** A silk moth: a cloud of white hair, a ruff, comb-shaped antennae, and folded wings for a cape. */
export function shiro(): Character {
  const joints = tallBones({ neck: 1.15, head: 1.185 });
  const skin = skinTone('#d9a582');
  const white = paint('Hair', '#fffaf2');
  const fluff = paint('Fluff', '#fff4e4');
  const silk = paint('Wings', '#fff1de');
  const edge = paint('WingEdge', '#e9b878');
  const grey = paint('WingSpot', '#8a7f9c');
  const suit = paint('Suit', '#e4d6dc');
  const boot = paint('Boots', '#cdbcc6');
  const head = skull(1.41, 0.225);
  const torso = tallTorso(0.66, 1.16, 0.17);

  // The four extra balls line the front of the hair, alternating between heights 0.52 and 0.44 so
  // that the edge looks uneven. onHead supplies the position, and the final 0.05 is the radius.
  const cloud = [
    ...curls(head, { n: 62, r: 0.25, front: 0.6, nape: -0.75, out: 1.04 }),
    ...[-0.62, -0.2, 0.24, 0.64].map((a, i) => ball(...onHead(head, a, 0.52 - (i % 2) * 0.08, 1.04), 0.05)),
  ];

  /** Returns the height of an antenna at `t`, from 0 at its base to 1 at its tip. */
  const arch = (base: number, t: number) => base + sin(t * 2.4) * 0.065 - t * 0.02;
  // Teeth and stem both take their height from the same arch, so bending it keeps them together.
  // For a tooth it starts at 1.61, peaks near 1.66 a little past the middle and droops to about
  // 1.63 at the tip. The teeth also shorten on the way, from 0.07 high at the base to 0.03 at the
  // end.
  const tooth = (s: number, t: number) => {
    const [x, y, z] = [s * (0.09 + t * 0.19), arch(1.61, t), 0.13 + t * 0.03];
    return cord(
      edge,
      [
        [x - s * 0.012, y + 0.036 - t * 0.02, z, 0.007],
        [x, y, z, 0.012],
        [x + s * 0.022, y - 0.034 + t * 0.02, z + 0.005, 0.007],
      ],
      { sides: 8, steps: 3 },
    );
  };
  // Dividing by 7 and not 8 puts the first tooth at t = 0 and the last at exactly t = 1. The stem
  // needs only five samples of the same curve.
  const antennae = both(s => [
    [0, 1, 2, 3, 4, 5, 6, 7].map(i => tooth(s, i / 7)),
    cord(
      edge,
      [0, 0.25, 0.5, 0.75, 1].map(t => [s * (0.07 + t * 0.22), arch(1.605, t), 0.13 + t * 0.03, 0.011]),
      { sides: 8 },
    ),
  ]);

  // Turning by the golden angle spreads the tufts around the neck without lining them up. Odd ones
  // sit 0.045 lower and farther out, giving two layers. The cosine term tips the ruff forward: an
  // upper tuft is at about 1.143 in front and 1.167 behind.
  const tufts = Array.from({ length: 26 }, (_, i) => {
    const a = i * GOLDEN_ANGLE;
    const low = i % 2;
    return ball(
      sin(a) * (0.12 + low * 0.03),
      1.155 - low * 0.045 - cos(a) * 0.012,
      cos(a) * (0.11 + low * 0.025),
      0.052,
    );
  });
  // The ring runs beneath the tufts and ties them into one solid, so no gaps open where
  // neighbouring balls do not touch.
  const ruff = blend(0.02, ring(1.14, 0.12, 0.05), ...tufts);

  /** A dark blade with a paler one on top. */
  const wing = (through: readonly Row[], width: number, side: number) => {
    // Both blades share the path and these options, so they curve alike. The pale one is narrower,
    // 0.135 for a width of 0.15, but thicker, so it covers the middle and leaves the dark one
    // showing as a border.
    const options = { face: [side * 0.3, 0, 1], cup: 0.1, fat: 0.62 };
    return [
      blade(edge, through, width, { ...options, thick: 0.03 }),
      blade(silk, through, width * 0.9, { ...options, thick: 0.09 }),
    ];
  };
  const wings = both(s => [
    wing(
      [
        [s * 0.05, 1.08, -0.09],
        [s * 0.29, 0.95, -0.165],
        [s * 0.37, 0.58, -0.13],
      ],
      0.15,
      s,
    ),
    wing(
      [
        [s * 0.04, 0.96, -0.1],
        [s * 0.19, 0.68, -0.175],
        [s * 0.2, 0.4, -0.15],
      ],
      0.115,
      s,
    ),
  ]);
  // Places and directions are typed in, not taken from the wings, so they must follow any change
  // to the upper wing. The spots sit on its forward side, and the smaller dot is 0.01 farther
  // forward so that it shows over the grey one.
  const spots = both(s => [
    dot(grey, { p: [s * 0.275, 0.76, -0.105], n: [s * 0.3, 0, 1] }, 0.046, 0.056, 0.014),
    dot(edge, { p: [s * 0.275, 0.765, -0.095], n: [s * 0.3, 0, 1] }, 0.022, 0.03, 0.012),
  ]);
  const anklets = eachSide(n => {
    const [x] = getJoint(joints, `${n}Foot`);
    // A step of 0.785 is about an eighth of a turn, so eight balls close the circle. Their centres
    // are some 0.038 apart with a radius of 0.036, so neighbours overlap. Only x comes from the
    // foot joint; the height of 0.21 is fixed.
    const around = [0, 1, 2, 3, 4, 5, 6, 7].map(i =>
      ball(x + sin(i * 0.785) * 0.05, 0.21, cos(i * 0.785) * 0.05, 0.036),
    );
    return attachTo(`${n}Foot`, clay(fluff, blend(0.015, ...around), 0.012));
  });

  // Wings and spots are tied to the chest, so they stay on the back when the arms move. The
  // anklets already carry their own foot joints and are passed in beside the other limbs.
  return scaleToHeight(
    1.68,
    character(
      'shiro',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(white, head, blend(0.02, hairCap(head, { front: 0.56, thick: 0.08 }), ...cloud)),
        antennae,
        face(head, { skin, brow: grey, eye: 1.2, mouth: 'small', tilt: 0.05, y: -0.1 }),
      ),
      attachTo(
        'chest',
        loft(suit, torso),
        [0.73, 0.81, 0.89].map(y => stripe(fluff, torso, y, y + 0.03)),
        clay(fluff, ruff, 0.014),
        [wings, spots],
      ),
      arms(joints, suit, [0.06, 0.058, 0.056], skin, { cuff: fluff }),
      trousers(joints, suit, { seat: [0.73, 0.14, 0.1, 0.11], legs: [0.08, 0.072, 0.064], hem: 0.16 }),
      anklets,
      shoes(joints, boot, fluff, { w: 0.08, l: 0.24, thick: 0.04, shaft: 0.2, r: 0.072 }),
    ),
  );
}
