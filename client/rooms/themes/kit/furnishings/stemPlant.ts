import type { Group } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../roomKit.ts';

type StemPlant = {
  readonly pot: readonly [top: number, foot: number, height: number];
  readonly potColor: string;
  readonly soilColor: string;
  readonly stems: number;
  /** How much longer each stem is than the previous one. The lengths repeat after three stems. */
  readonly step: number;
  /** Distance of the stems and leaves from the middle. */
  readonly stemOut: number;
  readonly leafOut: number;
  readonly lean: number;
  readonly leaf: Triple;
  /** Height of a leaf's centre above the floor, minus the length of its stem. */
  readonly leafUp: number;
  readonly stemColor: string;
  readonly leafColors: readonly [even: string, odd: string];
};

/** The golden angle between one stem and the next. */
const GOLDEN = 2.4;

/** Adds a pot with one large leaf on each stem. */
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
