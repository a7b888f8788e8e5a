/*
 * Creates a child in a dinosaur suit with a hood, a tail and bare paws, and returns it scaled to a
 * height of 1.35. The tail path serves twice, first to add joints to the skeleton and later to
 * form the tail itself. In the same way, the hood solid becomes a mesh and is also the surface on
 * which nostrils and teeth are placed. Both must therefore exist before the parts that depend on
 * them.
 */
import { type Character, character, eachSide, scaleToHeight } from '../../body/character.ts';
import { arms, legs, seat } from '../../clothes/limbs.ts';
import { face, INK } from '../../head/face.ts';
import { hairMesh } from '../../head/hair.ts';
import { hood } from '../../head/hood.ts';
import { headWithNeck, onFace, onHead, skinTone, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { dot, egg } from '../../shapes/eggs.ts';
import { barrel, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { ball, blend, rope } from '../../shapes/solids.ts';
import { paws, shortBones, shortTorso, withTail } from './cuteBody.ts';

const { hypot } = Math;

/** Roars politely. Felt teeth, felt claws, soft spikes down to the tip of the tail. */
export function dinoKid(): Character {
  const path = [
    [0, 0.3, -0.1, 0.12],
    [0, 0.2, -0.26, 0.1],
    [0, 0.13, -0.42, 0.07],
    [0.02, 0.12, -0.56, 0.03],
  ];
  // The tail joint sits at the first point of the path, (0, 0.3, -0.1). The matching tailEnd is
  // the average of the four points, (0.005, 0.1875, -0.335), and not the tip, so moving any point
  // also moves this joint.
  const joints = withTail(shortBones(), path);
  const skin = skinTone('#7a4c35');
  const suit = paint('Suit', '#7f8fe8');
  const deep = paint('SuitDark', '#5f6fd0');
  const belly = paint('Belly', '#fff1d6');
  const spike = paint('Spikes', '#ff8a5c');
  const felt = paint('Teeth', '#fffaf0');
  const hair = paint('Hair', '#1d1519');
  const head = skull(0.985, 0.29);
  const torso = shortTorso(0.17, 0.205);

  const snout = rope([
    [-0.12, 1.2, 0.2, 0.085],
    [0.12, 1.2, 0.2, 0.085],
  ]);
  const dino = blend(0.06, hood(head, { thick: 0.14, wide: 0.84, tall: 0.7, low: -0.16 }), snout);
  const dinoFace = both(s => [
    egg(paint('DinoEye', '#fffaf0'), [s * 0.17, 1.235, 0.165], [0.035, 0.038, 0.03]),
    egg(paint('DinoPupil', INK, { roughness: 0.2 }), [s * 0.175, 1.237, 0.192], [0.016, 0.02, 0.008]),
    dot(deep, onFace(head, s * 0.15, 0.84, dino), 0.012, 0.009, 0.006),
  ]);
  const teeth = [-2, -1, 0, 1, 2].map(i => {
    // The row of teeth drops towards the sides: y is 1.152 in the middle, 1.1385 beside it and
    // 1.098 at the outer teeth.
    const [x, y] = [i * 0.078, 1.152 - i * i * 0.0135];
    // The depth is read from the hood a little above the tooth, then moved 0.03 back so that the
    // root sinks into the cloth.
    const z = onFace(head, x / head.R, (y - head.y) / head.R + 0.06, dino).p[2] - 0.03;
    return cord(felt, [
      [x, y, z, 0.026],
      [x * 0.98, y - 0.048, z + 0.004, 0.009],
    ]);
  });
  const fringe = [-0.3, 0, 0.3].map(a => ball(...onHead(head, a, 0.5, 1), 0.045));

  const headSpikes = [
    [1.285, 0.1, 0.06],
    [1.29, -0.08, 0.075],
    [1.2, -0.25, 0.08],
    [1.05, -0.34, 0.075],
    [0.88, -0.33, 0.06],
  ].map(([y = 0, z = 0, long = 0]) => {
    // Dividing by this distance gives the direction away from the centre of the head, along which
    // the spike grows from 0.02 inside its point to its full length outside. A spike placed
    // exactly at the centre would divide by zero.
    const out = hypot(y - head.y, z);
    const at = (by: number) => [0, y + ((y - head.y) / out) * by, z + (z / out) * by];
    return rope([
      [...at(-0.02), 0.045],
      [...at(long), 0.012],
    ]);
  });
  // Order matters here: the first two spikes are attached to the chest and the rest to the tail,
  // so that they move with the part they stand on. The base radius shrinks from 0.04 to 0.025
  // towards the tip of the tail.
  const backSpikes = [
    [0.52, -0.16],
    [0.38, -0.2],
    [0.27, -0.3],
    [0.2, -0.42],
  ].map(([y = 0, z = 0], i) =>
    rope([
      [0, y - 0.02, z + 0.02, 0.04 - i * 0.005],
      [0, y + 0.045, z - 0.04, 0.01],
    ]),
  );
  // The offset of 0.105 matches the one inside paws. The outer claws sit 0.012 further back than
  // the middle one, following the round front of the foot.
  const claws = eachSide((n, s) =>
    attachTo(
      `${n}Foot`,
      [-1, 0, 1].map(i =>
        egg(felt, [s * 0.105 + i * 0.04, 0.022, 0.145 - i * i * 0.012], [0.014, 0.016, 0.018]),
      ),
    ),
  );

  return scaleToHeight(
    1.35,
    character(
      'dino-kid',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(suit, head, dino, 0.016),
        clay(spike, blend(0.004, ...headSpikes), 0.013),
        [dinoFace, teeth],
        hairMesh(hair, head, blend(0.01, ...fringe), 0.012),
        face(head, { skin, brow: hair, y: -0.16, mouth: 'open' }),
      ),
      attachTo(
        'chest',
        loft(suit, torso),
        overlay(belly, barrel(torso), ball(0, 0.36, 0.2, 0.13, 0.19, 0.14), 0.004, 0.012),
        clay(spike, blend(0.004, ...backSpikes.slice(0, 2)), 0.012),
      ),
      arms(joints, suit, [0.062, 0.06, 0.058], skin, { hand: 0.045, cuff: deep }),
      seat(suit, 0.25, 0.17, 0.12, 0.15),
      attachTo(
        'tail',
        clay(suit, rope(path), 0.02),
        clay(spike, blend(0.004, ...backSpikes.slice(2)), 0.012),
      ),
      legs(joints, suit, [0.078, 0.076, 0.074], { hem: 0.07 }),
      paws(deep, [0.045, 0.04], [0.085, 0.065, 0.115]),
      claws,
    ),
  );
}
