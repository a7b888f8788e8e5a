/*
 * Makes a character with short legs and a tall hat, decorated with patches that are fitted to
 * whatever surface they are sewn on. The patch helper takes a solid, finds its front surface by
 * stepping towards it, and returns the cloth together with its stitches. It is used on the hat and
 * on the dress, so those solids must be complete before it runs. The mouth and the mended cheek
 * are made separately and added beside the standard face.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, button } from '../../clothes/tops.ts';
import { face, faceLine } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, both, type Paint, paint } from '../../shapes/pieces.ts';
import { ball, blend, extrudeOutline, type Row, rope, type Solid, solid } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

const { min, max, sin, cos, PI } = Math;

/** A rag doll who mends things: yarn braids, patches, and a hat as tall as her head with a needle still in it. */
export function stitchWitch(): Character {
  const joints = tallBones({
    hip: 0.42,
    hipX: 0.07,
    ankle: 0.06,
    neck: 0.9,
    head: 0.92,
    shoulder: 0.84,
    shoulderX: 0.11,
    arm: [0.13, 0.12],
  });
  const skin = skinTone('#f0d3ae');
  const yarn = paint('Yarn', '#9a86d8');
  const hat = paint('Hat', '#a83a5c');
  const felt = paint('Teal', '#2f9c94');
  const ochre = paint('Ochre', '#f2b84a');
  const thread = paint('Thread', '#fff4e0');
  const steel = paint('Needle', '#d8d4ea', { roughness: 0.25 });
  const dress = paint('Dress', '#c24a66');
  const boot = paint('Boots', '#6b3550');
  const sock = paint('Stockings', '#fff4e0');
  const head = skull(1.11, 0.2);
  const torso = addHem([
    [0.27, 0.2, 0.18],
    [0.295, 0.212, 0.19],
    [0.42, 0.185, 0.165],
    [0.6, 0.14, 0.125],
    [0.78, 0.115, 0.1],
    [0.86, 0.085, 0.08],
    [0.91, 0.06, 0.06],
  ]);

  // Nine locks fan out from a narrow top: the outermost goes from 0.4 at the crown through 0.96 to
  // 1.08 at the brow, while the middle one hangs straight.
  const fringe = [-4, -3, -2, -1, 0, 1, 2, 3, 4].map(i =>
    lock(head, [i * 0.1, 1.2, 1.02, 0.07], [i * 0.24, 0.75, 1.07, 0.085], [i * 0.27, 0.38, 1.07, 0.07]),
  );
  const cap = addCombLines(head, hairCap(head, { front: 0.42, thick: 0.06 }), { n: 21, deep: 0.035 });
  // The tilt flips between 0.5 and -0.5 from one egg to the next, which gives the plaited look,
  // and the side factor mirrors it on the other braid. Eggs are 0.052 apart but 0.072 high, so
  // they overlap. The last is at y 0.77, just above the band at 0.755 and the tassel under it.
  const braids = both(s => [
    [0, 1, 2, 3, 4, 5].map(i =>
      egg(
        yarn,
        [s * (0.205 + sin(i * 0.5) * 0.02), 1.03 - i * 0.052, 0.06 + i * 0.006],
        [0.046 - i * 0.002, 0.036, 0.042],
        [0, 0, s * (i % 2 ? 0.5 : -0.5)],
      ),
    ),
    hoop(felt, 0.755, 0.026, 0.026, 0.013, { x: s * 0.215, z: 0.09, sides: 16 }),
    egg(yarn, [s * 0.215, 0.72, 0.092], [0.036, 0.034, 0.034]),
  ]);

  /** Creates a cloth patch on the front of a solid, sewn on with big stitches. */
  function patch(color: Paint, f: Solid, [x = 0, y = 0, z = 0]: Row, w: number, h: number) {
    // The fourth powers make a square with rounded corners: the middle of an edge gives 0, but a
    // full corner gives about 0.19 and falls outside. The -c / w term keeps only the part in front
    // of z = 0, so nothing appears on the back. Multiplying by the smaller half-size turns the
    // ratio back into roughly a length.
    const square = solid(
      [x - w, y - h, 0, x + w, y + h, z],
      (a, b, c) => max((((a - x) / w) ** 4 + ((b - y) / h) ** 4) ** 0.25 - 1, -c / w) * min(w, h),
    );
    // Walks backwards from z until it reaches the surface of the solid. The starting z must lie in
    // front of that surface; if it is already inside, the loop stops at once and the stitch stays
    // there.
    const onto = (px: number, py: number) => {
      let pz = z;
      // Steps cover 70 percent of the reported distance, as a blended solid may report too much
      // and a full step could overshoot. The smallest step of 0.0005 keeps it moving near the
      // surface, and the -0.3 limit ends the loop when the ray misses.
      while (f(px, py, pz) > 0.001 && pz > -0.3) pz -= max(0.0005, f(px, py, pz) * 0.7);
      return [px, py, pz + 0.002, 0.0042];
    };
    // Eight stitches point outwards around the patch, 45 degrees apart. Each runs from 0.82 to 1.2
    // times the half-size; the rounded edge lies between 1 and about 1.19, so a stitch crosses it
    // in any direction, corners included.
    const stitches = [0, 1, 2, 3, 4, 5, 6, 7].map(i => {
      const a = (i * PI) / 4 + 0.4;
      const through = [0.82, 1.2].map(k => onto(x + sin(a) * w * k, y + cos(a) * h * k));
      return cord(thread, through, { sides: 6 });
    });
    return [overlay(color, f, square, 0.003), ...stitches];
  }

  const brim = extrudeOutline(ball(0, 1.235, -0.01, 0.3, 0.2, 0.29), 1.225, 1.262, 0.018);
  // The path climbs to 1.665 and then drops to 1.59 while moving sideways, so the tip flops over.
  const cone = rope([
    [0, 1.27, -0.01, 0.165],
    [0, 1.42, -0.02, 0.115],
    [0.03, 1.56, -0.03, 0.075],
    [0.1, 1.665, -0.03, 0.052],
    [0.185, 1.66, -0.02, 0.032],
    [0.225, 1.59, -0.01, 0.016],
  ]);
  // Brim and cone become one solid because the hat patches search for its surface; the cloth and
  // stitches then lie on the same shape that is drawn.
  const whole = blend(0.03, brim, cone);
  const needle = [
    cord(
      steel,
      [
        [-0.17, 1.33, 0.13, 0.006],
        [0.15, 1.39, 0.12, 0.0035],
      ],
      { sides: 8 },
    ),
    cord(
      thread,
      [
        // The thread ends on the brim. If it hung down, its end would float in the air when she wears another hat.
        [-0.17, 1.33, 0.13, 0.004],
        [-0.225, 1.3, 0.13, 0.004],
        [-0.25, 1.269, 0.07, 0.004],
        [-0.22, 1.267, 0, 0.004],
      ],
      { sides: 6 },
    ),
  ];
  // The band's radius of 0.163 is almost that of the cone's foot, so it is half sunk and has no
  // gap behind it. Both patches begin their search at z 0.2, in front of the cone.
  const pointedHat = [
    clay(hat, whole, 0.015),
    hoop(felt, 1.285, 0.163, 0.163, 0.017, { z: -0.01, tall: 1.4 }),
    patch(ochre, whole, [-0.035, 1.42, 0.2], 0.042, 0.045),
    patch(felt, whole, [0.075, 1.5, 0.2], 0.026, 0.028),
    needle,
  ];
  const smile = faceLine(hat, head, [
    [-0.2, -0.28, 0.014],
    [-0.1, -0.37, 0.014],
    [0, -0.4, 0.014],
    [0.1, -0.37, 0.014],
    [0.2, -0.28, 0.014],
  ]);
  // Coloured directly on the skull's solid without the patch helper, so this one has no stitches.
  const mendedCheek = overlay(felt, head.solid, ball(-0.12, 1.075, 0.17, 0.03, 0.028, 0.05), 0.003, 0.006);

  // The standard mouth is turned off because the smile above replaces it. Dress patches start at z
  // 0.3, well clear of the deepest torso row at 0.19, as the surface search requires.
  return scaleToHeight(
    1.72,
    character(
      'stitch-witch',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(yarn, head, blend(0.006, cap, ...fringe), 0.01),
        braids,
        pointedHat,
        face(head, { skin, brow: yarn, mouth: 'none', blush: '#e0506a' }),
        [smile, mendedCheek],
      ),
      attachTo(
        'chest',
        loft(dress, torso),
        patch(ochre, barrel(torso), [-0.09, 0.4, 0.3], 0.05, 0.05),
        patch(felt, barrel(torso), [0.075, 0.52, 0.3], 0.042, 0.045),
        patch(ochre, barrel(torso), [0.1, 0.345, 0.3], 0.034, 0.03),
        hoop(thread, 0.9, 0.075, 0.072, 0.02),
        [0.74, 0.67].map(y => button(felt, torso, [0, y], [0.016, 0.009])),
      ),
      arms(joints, dress, [0.05, 0.05, 0.054], skin, { hand: 0.042, cuff: felt }),
      legs(joints, sock, [0.058, 0.054, 0.05], { hem: 0.08 }),
      shoes(joints, boot, ochre, { w: 0.07, l: 0.21, thick: 0.028, shaft: 0.14, r: 0.06 }),
    ),
  );
}
