/*
 * Assembles a character whose head is a blended solid instead of the plain skull shape, above a
 * belted coat. The custom head is made before the face, because the features and the smirk are
 * placed with it, and the same solid becomes the visible skin. The torso rings play that part for
 * the coat, its front, the tie and the buttons. The belt and handkerchief have coordinates of
 * their own and must be moved by hand if the rings change.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, button, collar, jacketFront } from '../../clothes/tops.ts';
import { face, faceLine } from '../../head/face.ts';
import { skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { overlay } from '../../shapes/cut.ts';
import { dot, egg } from '../../shapes/eggs.ts';
import { barrel, hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, rope, twin } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

/** A very human person. Please do not look closely at the moustache. */
export function blob(): Character {
  const joints = tallBones({ neck: 1.2, head: 1.235, shoulder: 1.12, hip: 0.73 });
  const jelly = paint('Jelly', '#7fe3c4', { roughness: 0.12 });
  const trench = paint('Coat', '#d8b080');
  const edge = paint('CoatEdges', '#b58a5c');
  const shirt = paint('Shirt', '#fff8ec');
  const tie = paint('Tie', '#e0506a');
  const hair = paint('Moustache', '#5a3428');
  const pants = paint('Trousers', '#6f6a7c');
  const shoe = paint('Shoe', '#6b3a2a');
  const sole = paint('Sole', '#3f2420');
  // The top ring, the neck joint and the collar all use the height 1.2. Changing one alone pulls
  // them apart.
  const torso = addHem([
    [0.56, 0.2, 0.165],
    [0.59, 0.225, 0.185],
    [0.74, 0.2, 0.165],
    [0.86, 0.175, 0.145],
    [1.02, 0.17, 0.14],
    [1.12, 0.135, 0.115],
    [1.2, 0.09, 0.085],
  ]);

  // The rope starts at 1.64, below the top of the upper head ball at 1.56 + 0.14 = 1.7, so the tip
  // grows out of the head without a gap.
  const drop = rope([
    [0, 1.64, 0, 0.07],
    [0.02, 1.7, 0, 0.035],
    [0.05, 1.715, 0, 0.022],
  ]);
  // `solid` must come after the spread, or the skull's own shape would replace this one. The other
  // skull measurements are kept for placing the face.
  const head = {
    ...skull(1.465, 0.245),
    solid: blend(
      0.1,
      ball(0, 1.43, 0, 0.262, 0.205, 0.245),
      ball(0, 1.56, 0, 0.17, 0.14, 0.165),
      drop,
      ball(0.13, 1.255, 0.1, 0.05, 0.055, 0.05),
      ball(-0.1, 1.25, 0.13, 0.042, 0.05, 0.042),
    ),
  };
  // One half of the moustache; `twin` adds the other. The first point is 0.012 from the middle
  // with a radius of 0.017, so the halves overlap and blend into one piece.
  const whiskers = rope([
    [0.012, 1.372, 0.248, 0.017],
    [0.055, 1.365, 0.243, 0.022],
    [0.1, 1.378, 0.222, 0.006],
  ]);
  const features = face(head, {
    skin: jelly,
    nose: 0,
    mouth: 'none',
    blush: '#2aa58a',
    x: 0.34,
    y: -0.06,
    brow: hair,
    lift: 0.34,
    tilt: 0.05,
  });
  const smirk = faceLine(hair, head, [
    [-0.05, -0.52, 0.016],
    [0.06, -0.5, 0.02],
  ]);

  const knot = ball(0, 1.14, 0.12, 0.022, 0.022, 0.05);
  // The belt sits on the ring at 0.86. Its outer edge is at 0.172 + 0.017 = 0.189, beyond the
  // coat's 0.175, so it stays visible.
  const belt = [
    hoop(edge, 0.86, 0.172, 0.142, 0.017, { tall: 1.5 }),
    egg(tie, [0, 0.86, 0.165], [0.02, 0.024, 0.008]),
  ];
  const handkerchief = dot(shirt, { p: [0.1, 1.02, 0.112], n: [0.62, 0.1, 1] }, 0.036, 0.026, 0.005);

  // The button heights skip 0.86 to leave room for the belt, and start below the tie, which ends
  // at 1.06 - 0.08 = 0.98.
  return scaleToHeight(
    1.74,
    character(
      'blob',
      joints,
      attachTo(
        'head',
        clay(jelly, head.solid, 0.017),
        clay(hair, blend(0.008, twin(whiskers)), 0.007),
        features,
        smirk,
      ),
      attachTo(
        'chest',
        loft(trench, torso),
        jacketFront(shirt, edge, torso, { from: 0.98, to: 1.19, wide: 0.004, neck: 0.06, edge: 0.008 }),
        overlay(tie, barrel(torso), blend(0.01, knot, ball(0, 1.06, 0.13, 0.03, 0.08, 0.06)), 0.008, 0.009),
        collar(trench, 1.2, 0.13, 0.042, 0.13),
        belt,
        [0.95, 0.78, 0.69].map(y => both(s => button(edge, torso, [s * 0.05, y], [0.014, 0.008]))),
        handkerchief,
      ),
      arms(joints, trench, [0.064, 0.062, 0.06], jelly, { cuff: edge }),
      trousers(joints, pants, { seat: [0.73, 0.14, 0.1, 0.11], legs: [0.08, 0.074, 0.074], hem: 0.1 }),
      shoes(joints, shoe, sole, { w: 0.078, l: 0.27, thick: 0.03 }),
    ),
  );
}
