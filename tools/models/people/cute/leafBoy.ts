/*
 * Builds the complete model of a boy whose hair is made of leaves. The skull is the measure for
 * the head: a dark cap covers it, and seven leaves clipped to a thin layer around it form a
 * second, lighter hair mesh on top. The sprout and the pot have fixed coordinates instead, so they
 * don't follow when the skull or the torso changes. All groups are attached to joints by name and
 * scaled together at the end.
 */
import { type Character, character, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { cord } from '../../shapes/cord.ts';
import { hoop, loft } from '../../shapes/lathe.ts';
import { attachTo, paint } from '../../shapes/pieces.ts';
import { blend, grow, intersect } from '../../shapes/solids.ts';
import { shortBones, shortTorso } from './cuteBody.ts';

/** A boy like a seedling: leaves for hair, two new ones on top, and a flower pot for shorts. */
export function leafBoy(): Character {
  const joints = shortBones({ hipX: 0.068, footX: 0.09 });
  const skin = skinTone('#c98e66');
  const leaf = paint('Leaf', '#74b552');
  const shade = paint('LeafShade', '#4f8a3f');
  const young = paint('LeafYoung', '#bfe06a');
  const clayRed = paint('Pot', '#d9714a');
  const rim = paint('PotRim', '#ee9468');
  const tee = paint('Shirt', '#fff1d6');
  const sock = paint('Tights', '#5f9a52');
  const shoe = paint('Shoe', '#8a5636');
  const sole = paint('Sole', '#5f3a28');
  const head = skull(0.985, 0.31);
  const torso = shortTorso(0.3, 0.165);

  // Makes one leaf from a lock that widens and then narrows to a tip just below end. Cutting it
  // with the grown skull flattens its outside to a layer of the given thickness. The heights must
  // keep falling, which needs an end below 0.46: at 0.42 the widest row is at 0.66 and the next at
  // 0.64.
  const petal = (yaw: number, end: number, thick: number) =>
    intersect(
      0.012,
      grow(thick, head.solid),
      lock(
        head,
        [yaw, 1.5, 1, 0.1],
        [yaw, 1.1, 1, 0.38],
        [yaw, (0.9 + end) / 2, 1, 0.38 * 1.05],
        [yaw, end + 0.22, 1, 0.38 * 0.5],
        [yaw, end + 0.08, 1, 0.38 * 0.18],
        [yaw, end - 0.04, 1, 0.008],
      ),
    );
  // The list goes once around the head, with tips dropping from 0.42 in front to -0.5 at the back.
  // Thickness alternates by index between 0.024 and 0.037, so that overlapping leaves show an
  // edge, and the added 0.12 turns the whole ring a little off centre.
  const leaves = [
    [0, 0.42],
    [0.92, 0.28],
    [1.8, -0.15],
    [2.7, -0.5],
    [-2.7, -0.5],
    [-1.8, -0.15],
    [-0.92, 0.28],
  ].map(([yaw = 0, end = 0], i) => petal(yaw + 0.12, end, i % 2 ? 0.037 : 0.024));
  // Both blades start at height 1.3, inside the stem that ends at 1.31, so their roots are hidden.
  const sprout = [
    cord(shade, [
      [0, 1.27, 0, 0.022],
      [0.005, 1.31, 0.005, 0.016],
    ]),
    blade(
      young,
      [
        [0, 1.3, 0.01],
        [0.12, 1.335, 0.05],
        [0.24, 1.25, 0.08],
      ],
      0.07,
      { face: [0, 1, 0.5] },
    ),
    blade(
      young,
      [
        [0, 1.3, 0.01],
        [-0.09, 1.325, 0.03],
        [-0.19, 1.25, 0.05],
      ],
      0.055,
      { face: [0, 1, 0.5] },
    ),
  ];
  // The first ring is almost a point at the same height as the second, which closes the bottom
  // flat. The rim starts slightly inside the wall, at 0.18 against about 0.186, and its last ring
  // turns down and inward to give the lip some thickness.
  const pot = [
    loft(clayRed, [
      [0.15, 0.001],
      // The pot is deep enough for the legs to walk.
      [0.15, 0.146, 0.168],
      [0.17, 0.156, 0.176],
      [0.3, 0.18, 0.18],
      [0.37, 0.192, 0.179],
    ]),
    loft(
      rim,
      [
        [0.335, 0.18, 0.16],
        [0.34, 0.202, 0.184],
        [0.4, 0.214, 0.194],
        [0.415, 0.2, 0.18],
        [0.41, 0.17, 0.15],
      ],
      { steps: 3 },
    ),
  ];

  return scaleToHeight(
    1.35,
    character(
      'leaf-boy',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        ears(head, skin),
        hairMesh(shade, head, hairCap(head, { thick: 0.03, front: 0.62, nape: -0.42 })),
        hairMesh(leaf, head, blend(0.004, ...leaves), 0.014),
        sprout,
        face(head, { skin, brow: shade, mouth: 'open' }),
      ),
      attachTo('chest', loft(tee, torso), hoop(leaf, 0.675, 0.09, 0.085, 0.026)),
      arms(joints, tee, [0.055, 0.053, 0.05], skin, { hand: 0.045 }),
      attachTo('stiff hips', pot),
      legs(joints, sock, [0.055, 0.046, 0.05], { hem: 0.08 }),
      shoes(joints, shoe, sole, { w: 0.075, l: 0.2, thick: 0.028, shaft: 0.1 }),
    ),
  );
}
