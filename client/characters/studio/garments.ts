import { Bone, MathUtils, type Mesh, Object3D, SkinnedMesh, Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { STUDIO_STYLES } from '#rules/appearance/bodies.ts';
import { getMaterials, getMeshes } from '#scene/models.ts';
import {
  bendCloth,
  type Cloth,
  type ClothPoint,
  createPositionCheck,
  cutCloth,
  getCloth,
  getClothPieces,
  getLargestWeights,
  keepTriangles,
  openEdges,
  replacePoints,
} from './cloth.ts';
import { bump, type Landmarks } from './studioBody.ts';

const { smoothstep } = MathUtils;

export type StudioSlot = 'hair' | 'eyes' | 'top' | 'bottom' | 'shoes' | 'skin' | 'detail';

const SLOT_WORDS = [
  ['HAIR', 'hair'],
  ['EyeIris', 'eyes'],
  ['Tops', 'top'],
  ['Bottoms', 'bottom'],
  ['Shoes', 'shoes'],
  ['SKIN', 'skin'],
] as const;

export function getStudioSlot(mesh: Mesh): StudioSlot {
  const name = getMaterials(mesh)[0]?.name ?? '';
  return SLOT_WORDS.find(([word]) => name.includes(word))?.[1] ?? 'detail';
}

/**
 * Where a skirt has its hinges, relative to the joint of the thigh, and how it hangs from them, for a body that faces -z.
 * `lap` is its height above that joint while it rests on the lap.
 */
const SKIRT = { up: 0.09, ahead: 0.112, long: 0.33, flare: 0.055, lap: 0.094 } as const;
/** Bones that a skirt adds. Their names match those of other hems. */
export const SKIRT_BONES = (['L', 'R'] as const).flatMap(side =>
  (['Front', 'Back'] as const).map(where => ({ side, where, name: `J_Bip_${side}_${where}Hem` })),
);

/** Creates one of a skirt's hinges, beside its thigh. The hinge's child marks the end of the cloth. */
export function createSkirtHinge(
  { name, where }: (typeof SKIRT_BONES)[number],
  { position }: Object3D,
  { unit }: Landmarks,
): Bone {
  const out = where === 'Front' ? -unit : unit;
  const [hinge, end] = [new Bone(), new Object3D()];
  hinge.name = name;
  hinge.userData.lap = SKIRT.lap * unit;
  hinge.position.set(position.x, position.y + SKIRT.up * unit, position.z + SKIRT.ahead * out);
  end.position.set(0, -SKIRT.long * unit, SKIRT.flare * out);
  return hinge.add(end);
}

export const getGarmentStyles = ({ head, top, bottom, shoes }: CharacterAppearance) => ({
  hair: STUDIO_STYLES.head[head] ?? 'Short layers',
  top: STUDIO_STYLES.top[top] ?? 'T-shirt',
  bottom: STUDIO_STYLES.bottom[bottom] ?? 'Trousers',
  shoes: STUDIO_STYLES.shoes[shoes] ?? 'Sneakers',
});
type Styles = ReturnType<typeof getGarmentStyles>;

export type Garment = {
  readonly slot: StudioSlot;
  readonly cloth: Cloth;
  /** The mesh whose material the garment uses. */
  readonly source: SkinnedMesh;
};

export type Fitting = {
  readonly male: Object3D;
  readonly female: Object3D;
  /** The base model, male or female, whose skeleton wears the clothes. */
  readonly wearer: Object3D;
  readonly isFeminine: boolean;
  readonly body: Landmarks;
  readonly styles: Styles;
};

const getPosition = (root: Object3D, name: string): Vector3 => {
  const bone = root.getObjectByName(name);
  if (!bone) throw new Error(`Anime garment requires missing bone: ${name}`);
  return bone.getWorldPosition(new Vector3());
};

/** Moves a garment from one body to another. Each point moves as far as its bones do. */
function carryOver(cloth: Cloth, from: Object3D, to: Object3D): Cloth {
  const ways = new Map<string, Vector3>();
  const getWay = (name: string) => {
    const way = ways.get(name) ?? getPosition(to, name).sub(getPosition(from, name));
    ways.set(name, way);
    return way;
  };
  return replacePoints(cloth, point => {
    const at = point.at.clone();
    for (const [name, weight] of point.weights) at.addScaledVector(getWay(name), weight);
    return { ...point, at };
  });
}

/** Removes the hood and its strings, which are separate pieces. */
function removeHood(cloth: Cloth, neck: number): Cloth {
  const isOfHood = ({ at, weights }: ClothPoint) =>
    at.y > neck + 0.02 || [...weights.keys()].some(name => name.includes('HoodString'));
  return getClothPieces(cloth)
    .filter(piece => !piece.some(triangle => triangle.some(isOfHood)))
    .flat();
}

/** Attaches a hem to the hips. If it followed the thighs, it would tear from the waist. */
const hangOnHips = (cloth: Cloth): Cloth =>
  replacePoints(cloth, point => {
    const weights = new Map<string, number>();
    for (const [name, weight] of point.weights) {
      const bone = name.includes('UpperLeg') ? 'J_Bip_C_Hips' : name;
      weights.set(bone, (weights.get(bone) ?? 0) + weight);
    }
    return { ...point, weights };
  });

/** Where sleeves end, how much of them turns inwards, and how thick the arm is that they close around. */
const SLEEVES = { short: 0.305, long: 0.53, turned: 0.012, arm: 0.031 } as const;

/** Ends sleeves at this distance from the middle, and turns their edges inwards so that they aren't open tubes. */
function closeSleeves(cloth: Cloth, end: number, armHeight: number): Cloth {
  const folded = end - SLEEVES.turned;
  const turnIn = (at: Vector3): Vector3 => {
    const share = Math.max(0, (Math.abs(at.x) - folded) / SLEEVES.turned);
    const out = Math.hypot(at.y - armHeight, at.z);
    const kept = 1 + (SLEEVES.arm / out - 1) * share;
    return at.set(at.x, armHeight + (at.y - armHeight) * kept, at.z * kept);
  };
  const whole = cutCloth(cloth, ({ x }) => end - Math.abs(x));
  return [
    ...cutCloth(whole, ({ x }) => folded - Math.abs(x)),
    ...bendCloth(
      cutCloth(whole, ({ x }) => Math.abs(x) - folded),
      turnIn,
    ),
  ];
}

function fitNeckline(cloth: Cloth, { neck, unit }: Landmarks, isJacket: boolean): Cloth {
  const isAtNeck = ({ at }: ClothPoint) =>
    at.y > neck.y - 0.08 * unit && Math.abs(at.x - neck.x) < 0.14 * unit;
  const edges = openEdges(cloth, isAtNeck);
  if (edges.length === 0) throw new Error('Anime top is missing a continuous neckline.');
  const isCollar = createPositionCheck(edges.flat());
  const [wide, deep] = isJacket ? [0.053, 0.05] : [0.051, 0.05];
  return replacePoints(cloth, point => {
    if (!isCollar(point)) return point;
    const around = Math.atan2(point.at.z - neck.z, point.at.x - neck.x);
    const drop = isJacket ? 0.008 : 0.022 + 0.012 * Math.max(0, -Math.sin(around));
    const ring = new Vector3(wide * Math.cos(around), -drop, deep * Math.sin(around));
    return { ...point, at: ring.multiplyScalar(unit).add(neck) };
  });
}

/** Below the hips, each quarter of a skirt swings with its hinge. Everything above stays with the hips. */
const hangAsSkirt = (cloth: Cloth, { hips, unit }: Landmarks): Cloth =>
  replacePoints(cloth, point => {
    const { x, y, z } = point.at;
    const low = 1 - smoothstep(y, hips - 0.05 * unit, hips - 0.005 * unit);
    const right = smoothstep(x, -0.065 * unit, 0.065 * unit);
    const back = smoothstep(z, -0.065 * unit, 0.065 * unit);
    const weights = new Map([['J_Bip_C_Hips', 1 - low]]);
    for (const { name, side, where } of SKIRT_BONES)
      weights.set(name, low * (side === 'R' ? right : 1 - right) * (where === 'Back' ? back : 1 - back));
    return { ...point, weights: getLargestWeights(weights) };
  });

/** How much wider the shafts of tall boots are than trousers. */
const SHAFT = 1.09;

/** Scale of the hair, relative to its model. */
export const hairGrowth = (isFeminine: boolean): number => (isFeminine ? 0.97 : 1.03);

export const PARTS = ['hair', 'top', 'bottom', 'shoes'] as const;
type Part = (typeof PARTS)[number];
type Cut = { readonly style: string; readonly garments: readonly Garment[] };

/** The last cut of each part, for each wearer. It can be reused while the user changes the proportions. */
const lastCuts = new WeakMap<Object3D, Map<Part, Cut>>();

/** Returns one part of an outfit, cut out of the clothes of the two base models and fitted to the wearer. */
export function createGarments(fitting: Fitting, part: Part): readonly Garment[] {
  const { wearer } = fitting;
  const cuts = lastCuts.get(wearer) ?? new Map<Part, Cut>();
  lastCuts.set(wearer, cuts);
  const style = fitting.styles[part];
  const last = cuts.get(part);
  if (last?.style === style) return last.garments;
  const garments = tailor(fitting)[part]();
  cuts.set(part, { style, garments });
  return garments;
}

function tailor({ male, female, wearer, isFeminine, body, styles }: Fitting): Record<Part, () => Garment[]> {
  const { head, hips, unit } = body;

  function cutOut(from: Object3D, slot: StudioSlot, make: (cloth: Cloth) => Cloth, as = slot): Garment[] {
    return getMeshes(from).flatMap(source => {
      if (!(source instanceof SkinnedMesh) || getStudioSlot(source) !== slot) return [];
      const cloth = make(getCloth(source));
      return cloth.length > 0 ? [{ slot: as, cloth, source }] : [];
    });
  }
  const fitToWearer = (from: Object3D) => (cloth: Cloth) => carryOver(cloth, from, wearer);

  function hair(): Garment[] {
    const isLong = styles.hair === 'Long layers';
    const from = isLong || styles.hair === 'Bob cut' ? female : male;
    const growth = hairGrowth(isFeminine);
    const sourceHead = getPosition(from, 'J_Bip_C_Head');
    const skull = new Vector3(0, 0.082, 0.031).add(head);
    const style = (at: Vector3): Vector3 => {
      at.sub(sourceHead).multiplyScalar(growth).add(head);
      if (isLong) {
        at.y -= 1.5 * Math.max(0, head.y + 0.1 - at.y);
        // Let long hair fall behind the shoulders.
        const low = 1 - smoothstep(at.y, head.y - 0.09 * unit, head.y + 0.05 * unit);
        at.z += low * ((0.15 + 0.3 * (at.z - head.z)) * unit - (at.z - head.z));
        at.x *= 1 - 0.2 * low;
      }
      if (styles.hair === 'Side swept') {
        // Sweep the fringe off the forehead on one side, and down to the brow on the other.
        const front = smoothstep(head.z - at.z, 0, 0.07);
        const sweep = front * MathUtils.clamp(1 - (at.y - head.y) / 0.26, 0, 1);
        const out = at.sub(skull).length();
        at.y += sweep * (0.03 - 0.9 * at.x);
        at.x += 0.05 * sweep;
        // Let the hair slide over the head without standing out any further.
        at.setLength(out).add(skull);
      }
      return at;
    };
    const weights = new Map([['J_Bip_C_Head', 1]]);
    return cutOut(from, 'hair', cloth =>
      replacePoints(bendCloth(cloth, style), point => ({ ...point, weights })),
    );
  }

  function top(): Garment[] {
    const isSweatshirt = styles.top === 'Sweatshirt';
    const isJacket = styles.top === 'Jacket';
    const looseness = isSweatshirt ? 1.08 : isJacket ? 1.14 : 1;
    const fit = (at: Vector3): Vector3 => {
      const { x, y, z } = at;
      const central = Math.max(0, 1 - Math.abs(x) / (0.22 * unit));
      const bust = isFeminine && z < 0 ? 0.022 * central * bump(y, body.chest + 0.055, 0.12) : 0;
      return at.set(looseness > 1 ? x * 1.015 : x, y, (z - bust) * looseness);
    };
    return cutOut(male, 'top', whole => {
      const sheet = isSweatshirt ? whole : removeHood(whole, getPosition(male, 'J_Bip_C_Neck').y);
      const waisted = cutCloth(sheet, ({ y }) => y - 0.99);
      const end = styles.top === 'T-shirt' ? SLEEVES.short : SLEEVES.long;
      const sleeved = closeSleeves(waisted, end, getPosition(male, 'J_Bip_L_LowerArm').y);
      const fitted = bendCloth(fitToWearer(male)(hangOnHips(sleeved)), fit);
      return isSweatshirt ? fitted : fitNeckline(fitted, body, isJacket);
    });
  }

  function bottom(): Garment[] {
    if (styles.bottom !== 'Skirt') {
      const isKept = ({ y }: Vector3) => styles.bottom === 'Trousers' || y > 0.62;
      return cutOut(male, 'bottom', cloth => fitToWearer(male)(keepTriangles(cloth, isKept)));
    }
    const raise = (at: Vector3) => at.setY(hips - (hips - at.y) * 0.87);
    const make = (cloth: Cloth) => fitToWearer(female)(keepTriangles(cloth, ({ y }) => y < 0.97));
    return cutOut(female, 'top', cloth => hangAsSkirt(bendCloth(make(cloth), raise), body), 'bottom');
  }

  function shoes(): Garment[] {
    const from = styles.shoes === 'Sneakers' ? male : female;
    const pair = cutOut(from, 'shoes', fitToWearer(from));
    if (styles.shoes !== 'Tall boots') return pair;
    const leg = getPosition(wearer, 'J_Bip_L_LowerLeg');
    // Widen the boots around each leg, so that trousers stay inside on all sides.
    const widen = (at: Vector3): Vector3 => {
      const middle = Math.sign(at.x) * Math.abs(leg.x);
      return at.set(middle + SHAFT * (at.x - middle), at.y, leg.z + SHAFT * (at.z - leg.z));
    };
    const shaft = (cloth: Cloth) =>
      bendCloth(fitToWearer(male)(keepTriangles(cloth, ({ y }) => y < 0.37)), widen);
    return [...pair, ...cutOut(male, 'bottom', shaft, 'shoes')];
  }

  return { hair, top, bottom, shoes };
}
