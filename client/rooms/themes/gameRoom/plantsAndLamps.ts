/*
 * Places the room's potted plants and floor lamps at fixed spots. Each piece is built in a group
 * of its own on the floor, while its collider, shadow or light is added in room coordinates. The
 * lamps' halos are not drawn here but returned to the caller.
 */
import { Color } from 'three';
import { addLegs } from '../kit/furnishings/legs.ts';
import { addStemPlant } from '../kit/furnishings/stemPlant.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';

/**
 * The x, the z and the scale of each plant.
 */
const PLANTS = [
  [-4.3, -9.35, 1],
  [9.1, 9.35, 1],
  [-11.15, 2.6, 1.1],
  // The pot of this plant is inside the TV's console, so only its leaves are visible.
  [2.2, -9.6, 0.45],
] as const;
const SHADE = '#e2763a';
const FLOOR_LAMPS = [
  [-3.3, -9.2],
  [-11.1, 8.9],
  [11.1, 8.9],
] as const;

function placeGameRoomPlant(kit: RoomKit, x: number, z: number, scale: number): void {
  const plant = kit.group(x, z, kit.random() * 2 * Math.PI);
  plant.scale.setScalar(scale);
  addStemPlant(kit, plant, {
    pot: [0.24, 0.18, 0.42],
    potColor: '#7a4430',
    soilColor: '#3e2a1e',
    stems: 6,
    step: 0.3,
    stemOut: 0.06,
    leafOut: 0.2,
    lean: 0.18,
    leaf: [0.12, 0.26, 0.05],
    leafUp: 0.54,
    stemColor: '#3f6b3a',
    leafColors: ['#3f8f4a', '#2f7a3d'],
  });
  // Not part of the scaled group, so the collider and the shadow have the same size for each
  // plant, whatever its scale.
  kit.collider([0.5, 1, 0.5], [x, 0.5, z]);
  kit.contactShadow(x, z, 0.8, 0.8);
}

export function placePlants(kit: RoomKit): void {
  for (const [x, z, scale] of PLANTS) placeGameRoomPlant(kit, x, z, scale);
}

/**
 * The glow is set on the material of the shade's colour and relies on the shades below using that
 * same material.
 */
export function standFloorLamps(kit: RoomKit): Halo[] {
  // Makes the lampshades glow, as if they let some light through.
  Object.assign(kit.material(SHADE), { emissive: new Color('#ff7a2e'), emissiveIntensity: 0.6 });
  for (const [x, z] of FLOOR_LAMPS) {
    const lamp = kit.group(x, z, 0);
    // Legs of 1.7 with their middle at 0.85 reach from the floor to the lower edge of the shade,
    // which is 0.3 high around 1.85.
    addLegs(kit, lamp, {
      count: 3,
      leg: [0.022, 0.035, 1.7],
      distance: 0.17,
      height: 0.85,
      spread: 0.1,
      color: '#5a3420',
    });
    kit.cylinder(0.26, 0.34, 0.3, [0, 1.85, 0], SHADE, lamp);
    kit.cylinder(0.3, 0.3, 0.02, [0, 1.69, 0], '#ffe2b0', lamp, true);
    kit.collider([0.6, 1.8, 0.6], [x, 0.9, z]);
    kit.light([x, 1.6, z], '#ffcf9a', 7, 8);
  }
  return FLOOR_LAMPS.map(([x, z]) => ({ at: [x, 1.75, z], size: 3.2, color: '#ffa458', strength: 0.45 }));
}
