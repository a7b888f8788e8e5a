/*
 * Builds a complete dressed figure and returns it as a Character. The paints, torso rows and hair
 * solids are prepared first, and the final call binds them as pieces to named joints. The
 * skeleton, the head and the torso profile are shared through classicBody, which keeps these parts
 * exchangeable with those of the other classic people. The same feminineJoints go to the limbs,
 * the shoes and character, because clothes placed for another skeleton would not line up with its
 * joints.
 */
import { type Character, character } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { blend, rope } from '../../shapes/solids.ts';
import { feminineJoints, head, narrowTorso } from './classicBody.ts';

/** A swinging ponytail with blonde streaks, a buttoned cardigan, wide jeans. */
export function feminineCasual(): Character {
  const skin = skinTone('#c98e66');
  const hair = paint('Hair_Brown', '#4a2a22');
  const blond = paint('Hair_Blond', '#e0a25a');
  const knit = paint('Cardigan', '#e8b04a');
  const ribbing = paint('Ribbing', '#fff1d6');
  const jeans = paint('Jeans', '#6f86b8');
  const sole = paint('Sole', '#fff8ec');
  const torso = narrowTorso(0.77, 0.212);
  // These stay bare solids, because they are blended into the hair cap below and share its one
  // mesh and paint. Multiplying the first number by s mirrors the lock to the other side of the
  // face.
  const curtains = both(s =>
    lock(
      head,
      [s * 0.05, 1.15, 1, 0.16],
      [s * 0.5, 0.72, 1.06, 0.2],
      [s * 1.05, 0.3, 1.08, 0.17],
      [s * 1.3, -0.2, 1.08, 0.13],
      [s * 1.25, -0.62, 1.06, 0.05],
    ),
  );
  // A mesh has one paint, so the blond locks need meshes of their own. They follow nearly the same
  // course as the curtains but lie further out, at 1.225 against 1.06 on the second point, or the
  // brown hair would swallow them.
  const streaks = both(s =>
    hairMesh(
      blond,
      head,
      lock(
        head,
        [s * 0.3, 0.88, 1.08, 0.05],
        [s * 0.62, 0.62, 1.225, 0.062],
        [s * 1.06, 0.24, 1.235, 0.058],
        [s * 1.28, -0.2, 1.2, 0.04],
        [s * 1.26, -0.55, 1.12, 0.01],
      ),
      0.011,
    ),
  );
  const tail = [
    // The ponytail hangs close to the back, or it would go through a thin bed when she lies down.
    [0, 1.66, -0.23, 0.07],
    [0, 1.68, -0.285, 0.082],
    [0.03, 1.56, -0.305, 0.085],
    [0.06, 1.4, -0.295, 0.085],
    [0.04, 1.25, -0.265, 0.07],
    [0.07, 1.14, -0.275, 0.02],
  ] as const;
  // Sin(i) makes this strand wander around the tail: the third point moves 0.045 sideways, the
  // fifth 0.038 to the other side. Blended with the tail, it gives an uneven outline.
  const inner = tail.map(([x, y, z, r], i) => [x + 0.05 * Math.sin(i), y - 0.03, z + 0.02, r * 0.7]);
  // The shift of about 0.055 plus a radius of 0.085 * 0.62 = 0.053 reaches 0.108 from the middle
  // of the tail, past its own 0.085, so the streak shows on the surface.
  const streak = tail.map(([x, y, z, r]) => [x - 0.045, y - 0.01, z - 0.03, r * 0.62]);
  return character(
    'feminine-casual',
    feminineJoints,
    attachTo(
      'head',
      headWithNeck(head, skin),
      ears(head, skin),
      hairMesh(
        hair,
        head,
        blend(
          0.01,
          addCombLines(head, hairCap(head, { front: 0.5 }), { yaw: Math.PI, pitch: 0.6 }),
          ...curtains,
        ),
      ),
      streaks,
      face(head, { skin, brow: hair, lash: hair }),
    ),
    attachTo(
      'tiedHair',
      clay(hair, blend(0.012, rope(tail), rope(inner)), 0.018),
      clay(blond, rope(streak), 0.016),
      hoop(knit, 1.668, 0.078, 0.078, 0.022, { z: -0.248, tilt: -1.35 }),
    ),
    attachTo(
      'chest',
      loft(knit, torso),
      hoop(ribbing, 1.235, 0.1, 0.094, 0.034),
      hoop(ribbing, 0.782, 0.194, 0.14, 0.024, { tall: 1.4 }),
      [1.06, 0.98, 0.9].map((y, i) => egg(ribbing, [0, y, 0.14 + i * 0.006], [0.016, 0.016, 0.012])),
    ),
    arms(feminineJoints, knit, [0.07, 0.07, 0.068], skin, { cuff: ribbing }),
    trousers(feminineJoints, jeans, {
      seat: [0.96, 0.17, 0.09, 0.125],
      legs: [0.086, 0.094, 0.096],
      isStraight: true,
      hem: 0.13,
      cuff: paint('Fold', '#b5c4e6'),
      fold: 0.04,
    }),
    shoes(feminineJoints, paint('Shoe', '#d85f78'), sole, { w: 0.085, l: 0.28, toe: sole }),
  );
}
