import type { Group } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../roomKit.ts';

type StemPlant = {
  readonly pot: readonly [top: number, foot: number, height: number];
  readonly potColor: string;
  readonly soilColor: string;
  readonly stems: number;
  /** How much longer every second and third stem is. */
  readonly step: number;
  /** How far from the middle stems and leaves are. */
  readonly stemOut: number;
  readonly leafOut: number;
  readonly lean: number;
  readonly leaf: Triple;
  /** From the end of a stem, counted from the floor, to the middle of its leaf. */
  readonly leafUp: number;
  readonly stemColor: string;
  readonly leafColors: readonly [even: string, odd: string];
};

/** Each stem stands the golden angle after the one before. */
const GOLDEN = 2.4;

/** A pot with one large leaf on every stem. */
export function addStemPlant(kit: RoomKit, group: Group, plant: StemPlant): void {
  const [top, foot, height] = plant.pot;
  kit.cylinder(top, foot, height, [0, height / 2, 0], plant.potColor, group);
  kit.cylinder(top - 0.015, top - 0.015, 0.035, [0, height, 0], plant.soilColor, group);
  for (let stem = 0; stem < plant.stems; stem++) {
    const angle = GOLDEN * stem;
    const [x, z] = [Math.cos(angle), Math.sin(angle)];
    const length = 0.6 + (stem % 3) * plant.step;
    const { stemOut, leafOut, lean, leafColors } = plant;
    kit.cylinder(
      0.012,
      0.012,
      length,
      [stemOut * x, height + length / 2, stemOut * z],
      plant.stemColor,
      group,
    ).rotation.z = lean * x;
    kit
      .ellipsoid(
        [leafOut * x, length + plant.leafUp, leafOut * z],
        plant.leaf,
        leafColors[stem % 2 === 0 ? 0 : 1],
        group,
      )
      .rotation.set(0.6 * z, angle, -0.6 * x);
  }
}
