/*
 * Builds a child in a frog costume and returns it scaled to a height of 1.35. The hood is made
 * first, because the nostrils are placed on its surface, and only later is it blended with the two
 * eye bumps into one mesh. Eyes and pupils are separate painted dots at fixed positions on those
 * bumps. The torso rows shape the suit and also carry the pale belly.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face, INK } from '../../head/face.ts';
import { hairMesh, lock } from '../../head/hair.ts';
import { hood } from '../../head/hood.ts';
import { headWithNeck, onFace, skinTone, skull } from '../../head/skull.ts';
import { overlay } from '../../shapes/cut.ts';
import { dot, egg } from '../../shapes/eggs.ts';
import { barrel, hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, twin } from '../../shapes/solids.ts';
import { shortBones, shortTorso } from './cuteBody.ts';

/** A child in a frog costume and rubber boots, ready for any puddle. */
export function frogEnjoyer(): Character {
  const joints = shortBones();
  const skin = skinTone('#f1c7a6');
  const frog = paint('Frog', '#7cc653');
  const deep = paint('FrogDark', '#57a03c');
  const belly = paint('Belly', '#eaf5b8');
  const white = paint('FrogEye', '#fffbe8');
  const black = paint('FrogPupil', INK, { roughness: 0.2 });
  const boot = paint('Boots', '#ffb938');
  const sole = paint('Sole', '#e8912e');
  const hair = paint('Hair', '#8a5230');
  const head = skull(0.995, 0.295);
  const torso = shortTorso(0.18, 0.2);

  const frogHood = hood(head, { thick: 0.13, wide: 0.86, tall: 0.7, low: -0.16 });
  const bumps = twin(ball(0.205, 1.255, 0.06, 0.098));
  // The layers are stacked by depth: the white is centred at z 0.142 and is 0.03 thick towards the
  // front, so the pupil at 0.172 lies on its surface. These numbers belong to the bumps above and
  // must move with them. The nostrils instead find their place through onFace.
  const frogFace = both(s => [
    dot(white, { p: [s * 0.212, 1.268, 0.142], n: [s * 0.12, 0.12, 1] }, 0.068, 0.068, 0.03),
    dot(black, { p: [s * 0.215, 1.27, 0.172], n: [s * 0.12, 0.12, 1] }, 0.03, 0.038, 0.01),
    dot(deep, onFace(head, s * 0.12, 0.82, frogHood), 0.013, 0.009, 0.006),
  ]);
  // A single lock crosses the forehead from -0.42 to 0.22 and narrows from 0.13 to 0.03 at its
  // end.
  const fringe = lock(head, [-0.42, 0.5, 0.98, 0.12], [-0.1, 0.5, 1.0, 0.13], [0.22, 0.3, 1.02, 0.03]);

  // Buttons step forward by 0.013 as they go down, from z 0.15 to 0.176, because the belly gets
  // deeper there. They share the paint of the boots, so a new boot colour changes them too. The
  // trousers end at y 0.1, hidden in boots with a shaft of 0.16.
  return scaleToHeight(
    1.35,
    character(
      'frog-enjoyer',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(frog, head, blend(0.05, frogHood, bumps), 0.016),
        frogFace,
        hairMesh(hair, head, fringe, 0.011),
        face(head, { skin, brow: hair, y: -0.14 }),
      ),
      attachTo(
        'chest',
        loft(frog, torso),
        overlay(belly, barrel(torso), ball(0, 0.36, 0.2, 0.12, 0.15, 0.12), 0.004, 0.012),
        hoop(deep, 0.675, 0.1, 0.094, 0.032),
        [0.5, 0.4, 0.3].map((y, i) => egg(boot, [0, y, 0.15 + i * 0.013], [0.015, 0.015, 0.012])),
      ),
      arms(joints, frog, [0.062, 0.062, 0.064], skin, { hand: 0.045, cuff: deep }),
      trousers(joints, deep, { seat: [0.25, 0.15, 0.1, 0.13], legs: [0.07, 0.066, 0.06], hem: 0.1 }),
      shoes(joints, boot, sole, { w: 0.085, l: 0.225, thick: 0.03, shaft: 0.16, r: 0.078 }),
    ),
  );
}
