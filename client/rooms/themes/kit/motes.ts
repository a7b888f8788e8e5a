import type { Points } from 'three';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { type Context, fillDisc, withStops } from '#scene/painting.ts';
import { createParticleCloud } from '#scene/particleCloud.ts';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

type Motes = {
  /** The position around which each particle moves. */
  readonly places: readonly Triple[];
  /** Diameter of a particle without its glow, in metres. */
  readonly size: number;
  readonly color: string;
  readonly opacity?: number;
};

/** How far particles move along each axis, and how fast, in radians per millisecond. */
type Drift = { readonly reach: Triple; readonly speed: Triple };

/** The size of the glow, relative to the particle. */
const SHINE = 3;
const { sin, cos } = Math;

function paintMote(paint: Context): void {
  paint.fillStyle = withStops(paint.createRadialGradient(32, 32, 0, 32, 32, 32), [
    [0, 'rgba(255,255,255,1)'],
    [0.5 / SHINE, 'rgba(255,255,255,1)'],
    [0.9 / SHINE, 'rgba(255,255,255,.24)'],
    [1, 'rgba(255,255,255,0)'],
  ]);
  fillDisc(paint, [32, 32], 32);
}

/** Creates small lights in the air, such as dust, sparks and fireflies. All of them are drawn in one draw call. */
export function createMotes(kit: RoomKit, { places, size, color, opacity = 1 }: Motes) {
  const cloud = createParticleCloud({
    count: places.length,
    sprite: kit.canvasTexture(64, paintMote),
    size: size * SHINE,
    color,
  });
  const points: Points = cloud.points;
  cloud.points.material.setValues({ ...ADDED_LIGHT, fog: false });
  kit.track(cloud.points.geometry);
  kit.track(cloud.points.material);
  for (const [mote, place] of places.entries()) {
    cloud.place(mote, ...place);
    cloud.light(mote, opacity);
  }
  return {
    points,
    place: cloud.place,
    commit: cloud.commit,
    /** Moves each particle around its position. `time` is in milliseconds. */
    drift(time: number, { reach, speed }: Drift): void {
      for (let mote = 0; mote < places.length; mote++) {
        const place = places[mote];
        if (!place) continue;
        cloud.place(
          mote,
          place[0] + reach[0] * sin(speed[0] * time + mote),
          place[1] + reach[1] * sin(speed[1] * time + 2 * mote),
          place[2] + reach[2] * cos(speed[2] * time + mote),
        );
      }
      cloud.commit();
    },
  };
}
