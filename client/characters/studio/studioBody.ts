import { MathUtils, type Object3D, Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';

const { smoothstep } = MathUtils;
/** Height of the hips on the body that clothes were measured on. */
const MEASURED_HIPS = 1.008;

/** Positions on a body that clothes are fitted to. The body is in T-pose and faces -z. */
export type Landmarks = {
  readonly hips: number;
  readonly chest: number;
  readonly neck: Vector3;
  readonly head: Vector3;
  /** Size of this body relative to the one that clothes were measured on. */
  readonly unit: number;
  /** Distance from the middle of the body beyond which everything is part of an arm. */
  readonly armLimit: number;
  readonly thighTop: number;
};

export function getLandmarks(bones: ReadonlyMap<string, Object3D>): Landmarks {
  const place = (name: string) => {
    const bone = bones.get(name);
    if (!bone) throw new Error(`Anime base is missing ${name}.`);
    return bone.getWorldPosition(new Vector3());
  };
  const hips = place('hips').y;
  const unit = hips / MEASURED_HIPS;
  const shoulders = [place('leftUpperArm'), place('rightUpperArm')].map(({ x }) => Math.abs(x));
  return {
    hips,
    chest: place('chest').y,
    neck: place('neck'),
    head: place('head'),
    unit,
    armLimit: Math.min(...shoulders) - 0.025 * unit,
    thighTop: Math.max(place('leftUpperLeg').y, place('rightUpperLeg').y) + 0.04 * unit,
  };
}

/** Returns 1 at `middle`, fading to 0 on both sides. */
export const bump = (value: number, middle: number, width: number): number =>
  Math.exp(-(((value - middle) / width) ** 2));

type Proportions = Pick<CharacterAppearance, 'build' | 'chest' | 'hips' | 'glutes'>;

/** Moves a point of the body or its clothes to fit the chosen proportions. Heads stay as they are. */
export function shapeStudioBody(at: Vector3, body: Landmarks, chosen: Proportions): Vector3 {
  const { x, y, z } = at;
  const below = 1 - smoothstep(y, body.neck.y - 0.02, body.neck.y + 0.04);
  const atHips = bump(y, body.hips - 0.04, 0.19) * below;
  const atChest = bump(y, body.chest + 0.04, 0.12) * below;
  const central = Math.max(0, 1 - Math.abs(x) / (0.25 * body.unit));
  const build = (chosen.build / 100) * 0.35 * below;
  const forward = (chosen.chest / 100) * 0.12 * atChest * central * Math.min(1, -z / 0.065);
  const backward = (chosen.glutes / 100) * 0.14 * atHips * central * Math.min(1, z / 0.055);
  return at.set(
    x * (1 + build + (chosen.hips / 100) * 0.55 * atHips),
    y,
    z * (1 + build) + (z < 0 ? -forward : backward),
  );
}
