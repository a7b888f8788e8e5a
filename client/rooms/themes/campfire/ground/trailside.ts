/*
 * Walks outwards along each campfire path in random strides and puts either one pebble or four
 * blades of grass beside it at each stop.
 */
import { ConeGeometry, DodecahedronGeometry } from 'three';
import { CAMPFIRE_PATHS, campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { toRadians } from '#rules/rooms/floor.ts';
import type { RoomKit } from '../../kit/roomKit.ts';

const STONES = ['#8b8378', '#6f675e', '#a39a8c'] as const;

/** Adds pebbles and tufts of grass along every trail. They are the same on every client. */
export function strewTrailside(kit: RoomKit): void {
  const rock = kit.track(new DodecahedronGeometry(1));
  const blade = kit.track(new ConeGeometry(0.05, 0.28, 4));
  // All choices come from the kit's random sequence. An added, removed or reordered call changes
  // every later choice here, and those of whatever uses the kit afterwards.
  const { random } = kit;
  for (const { angle, length } of CAMPFIRE_PATHS) {
    const [ahead, aside] = [Math.sin(toRadians(angle)), Math.cos(toRadians(angle))];
    for (let way = 6; way <= length - 0.5; way += 0.45 + 0.9 * random()) {
      const offset = (random() < 0.5 ? -1 : 1) * (1 + 0.5 * random());
      const [x, z] = [way * ahead + offset * aside, way * aside - offset * ahead];
      const ground = campfireEarthHeight(x, z);
      if (random() < 0.55) {
        const size = 0.05 + 0.09 * random();
        const color = STONES[Math.floor(random() * STONES.length)] ?? STONES[0];
        const stone = kit.mesh(rock, kit.material(color), [x, ground + 0.3 * size, z]);
        // Flattens the stone. At size 0.1 its half height is just under 0.05 around a centre at
        // 0.03, so its underside sinks into the ground.
        stone.scale.set(1.4 * size, 0.5 * size, size);
        stone.rotation.y = 3 * random();
        continue;
      }
      for (let tuft = 0; tuft < 4; tuft++) {
        const [dx, dz] = [0.25 * (random() - 0.5), 0.25 * (random() - 0.5)];
        const grass = kit.mesh(blade, kit.material('#3f6e4c'), [x + dx, ground + 0.12, z + dz]);
        grass.rotation.set(0.6 * (random() - 0.5), 3 * random(), 0.6 * (random() - 0.5));
      }
    }
  }
}
