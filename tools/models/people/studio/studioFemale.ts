import { type Character, character } from '../../body/character.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, lock } from '../../head/hair.ts';
import { skinTone } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { addEdges } from '../../shapes/cut.ts';
import { loft } from '../../shapes/lathe.ts';
import { attachTo, paint } from '../../shapes/pieces.ts';
import { ball, below, blend, carve, grow } from '../../shapes/solids.ts';
import { bareBody, FACE_LAYOUT, HIP_HEIGHTS, studioFace, studioHead, studioJoints } from './studioBody.ts';

/** A bob that flicks out, ankle boots, and a long top whose lower half becomes the skirt. */
export function studioFemale(): Character {
  const joints = studioJoints(HIP_HEIGHTS.female);
  const head = studioHead(joints);
  const skin = skinTone('#f0c3a2', 'Body_SKIN');
  const dress = paint('Tops', '#e8798a');
  const boot = paint('Shoes', '#8a4a3a');
  const { y } = head;
  const shell = blend(
    0.03,
    grow(0.02, head.solid),
    ball(0, y + 0.056, -0.03, 0.153, 0.112, 0.146),
    ball(0, y - 0.074, -0.035, 0.182, 0.066, 0.132),
  );
  const window = blend(
    0.03,
    ball(0, y - 0.024, 0.15, 0.124, 0.09, 0.155),
    ball(0, y - 0.139, 0.075, 0.118, 0.1, 0.15),
  );
  const bob = carve(
    0.03,
    addCombLines({ R: 0.14, y: y + 0.036, z: -0.03 }, shell, { n: 14, deep: 0.04, pitch: Math.PI / 2 }),
    window,
  );
  const bangs = [-0.62, -0.3, 0.02, 0.34, 0.64].map((a, i) =>
    lock(
      head,
      [a * 0.4, 1.2, 1.06, 0.2],
      [a * 0.9, 0.75, 1.13, 0.23],
      // The fringe ends high up. The client makes long hair by stretching what hangs lower, and would stretch a
      // long fringe into threads.
      [a, 0.4 - (i % 2) * 0.05, 1.08, 0.17],
    ),
  );
  // Only the upper half leaves out hair that the head hides. The client stretches the lower half into long hair, where the
  // edge of a hole would become a row of threads.
  const isUnderCrown = (x: number, height: number, z: number) =>
    height > y + 0.03 && head.solid(x, height, z) < -0.03 * head.R;
  const skirt = addHem([
    [0.65, 0.186, 0.166],
    [0.675, 0.198, 0.177],
    [0.8, 0.18, 0.152],
    [0.9, 0.155, 0.127],
    [0.969, 0.138, 0.109],
    [1.08, 0.125, 0.1],
    [1.2, 0.13, 0.105],
    [1.3, 0.07, 0.065],
  ]);
  return character(
    'studio-female',
    joints,
    bareBody(joints, skin),
    attachTo(
      'head',
      studioFace(head, skin),
      { ...clay(paint('HAIR', '#7a3f4a'), blend(0.006, bob, ...bangs), 0.0085, isUnderCrown), lift: 0.009 },
      face(head, {
        ...FACE_LAYOUT,
        skin,
        brow: paint('Brows', '#6a3540'),
        iris: paint('EyeIris', '#4f9a84', { roughness: 0.25 }),
        lash: skin,
        eye: 1.35,
        mouth: 'small',
      }),
    ),
    attachTo('body', addEdges(loft(dress, skirt, { folds: [12, 0.035, 0.42] }), below(0.969))),
    shoes(joints, boot, { ...boot, shade: 0.6 }, { w: 0.072, l: 0.24, thick: 0.045, shaft: 0.21, r: 0.058 }),
  );
}
