/*
 * Builds the campfire and animates its flames, sparks, smoke and light. Setup creates everything
 * once, and the returned function only changes positions, scales, opacity and brightness in each
 * frame. Smoke, light and flame size depend directly on the time. The sparks and the flames'
 * rotation add up small steps, so they need the time of the previous frame.
 */
import {
  DodecahedronGeometry,
  type Group,
  LatheGeometry,
  Mesh,
  MeshBasicMaterial,
  NoColorSpace,
  PointLight,
  Sprite,
  SpriteMaterial,
  Vector2,
} from 'three';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { withStops } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import { repeatAround } from '../kit/furnishings/legs.ts';
import { createMotes } from '../kit/motes.ts';
import type { RoomKit } from '../kit/roomKit.ts';

const { sin, cos, PI } = Math;
const STONES = ['#d9d6cf', '#3a3a3f', '#a9a6a0'] as const;
const FLAMES = ['#ff5a14', '#ff8a2a', '#ffc04a', '#fff0b0'] as const;
const EMBERS = 48;
const SMOKE = 6;
/** Maximum time step of the animation in one frame, so that sparks don't jump after a pause. */
const MAX_STEP_SECONDS = 0.05;

/** Creates a drop-shaped flame with three twisted tongues. Rotating the flame makes it flicker. */
function flameShape(radius: number, height: number): LatheGeometry {
  // The profile is closed at both ends and widest at about 37% of the height. Dividing by 0.41,
  // the maximum of the formula, makes that widest radius about 1, so `radius` is the real size
  // before the twist.
  const rows = Array.from({ length: 15 }, (_, row) => row / 14);
  const flame = new LatheGeometry(
    rows.map(up => new Vector2((Math.sqrt(up) * (1 - up) ** 0.85) / 0.41, up)),
    24,
  );
  const corners = flame.getAttribute('position');
  for (let corner = 0; corner < corners.count; corner++) {
    const [x, up, z] = [corners.getX(corner), corners.getY(corner), corners.getZ(corner)];
    // The factor 3 makes three bulges, and 5 * up turns them with height. It must be a whole
    // number, or the shape would tear open where the lathe's first and last columns meet.
    const tongue = 1 + 0.22 * up * sin(3 * Math.atan2(x, z) + 5 * up);
    const lean = 0.22 * sin(4.2 * up) * up;
    // Subtracting 0.5 puts the origin at half height, so scaling stretches the flame both up and
    // down.
    corners.setXYZ(corner, radius * (x * tongue + lean), height * (up - 0.5), radius * z * tongue);
  }
  return flame;
}

function buildHearth(kit: RoomKit, hearth: Group): void {
  const rock = kit.track(new DodecahedronGeometry(0.32, 2));
  repeatAround(STONES.length * 4, (angle, at) => {
    const color = STONES[at % STONES.length] ?? STONES[0];
    const stone = kit.mesh(rock, kit.material(color), [1.05 * sin(angle), 0.18, 1.05 * cos(angle)], hearth);
    stone.scale.set(1, 1.1 + 0.4 * (at % 2), 0.9);
    stone.rotation.set(at, 0.7 * at, 0.3 * at);
  });
  kit.cylinder(0.95, 0.95, 0.04, [0, 0.04, 0], '#ff7a2e', hearth, true);
  repeatAround(
    4,
    angle => {
      const log = kit.cylinder(
        0.09,
        0.11,
        1.2,
        [0.4 * sin(angle), 0.42, 0.4 * cos(angle)],
        '#5b3a24',
        hearth,
      );
      // With the order YXZ, the log is tilted first and then turned around the vertical axis, so
      // each one leans towards the middle. The tops meet near the centre at a height of about 0.8,
      // and the feet stand about 0.85 away from it.
      log.rotation.set(-0.85, angle, 0, 'YXZ');
    },
    0.5,
  );
  kit.collider([2.4, 0.6, 2.4], [0, 0.3, 0]);
}

function lightFlames(kit: RoomKit, fire: Group): Mesh[] {
  // Four flames inside each other, each smaller and lower than the one before. The outer one has a
  // height of 1.6 with its middle at 0.8, so it starts at 0. The innermost has 0.7 at 0.5 and
  // starts at 0.15.
  const flames = FLAMES.map((color, at) => {
    const flame = new Mesh(
      kit.track(flameShape(0.5 - 0.1 * at, 1.6 - 0.3 * at)),
      kit.track(
        new MeshBasicMaterial({
          color,
          opacity: 0.6 - 0.05 * at,
          ...ADDED_LIGHT,
          fog: false,
        }),
      ),
    );
    flame.position.y = 0.8 - 0.1 * at;
    flame.renderOrder = 3;
    fire.add(flame);
    return flame;
  });
  // The flames use additive blending. Without this layer with normal blending, the wood would be visible through them.
  const veil = new MeshBasicMaterial({
    color: '#d8430c',
    opacity: 0.62,
    transparent: true,
    depthWrite: false,
  });
  const [outer] = flames;
  // Shares the outer flame's geometry and is its child, so it flickers with it. Its lower render
  // order draws it before the flames.
  const body = new Mesh(outer?.geometry, kit.track(veil));
  body.renderOrder = 2;
  outer?.add(body);
  return flames;
}

function addSmoke(kit: RoomKit, fire: Group): Sprite[] {
  const map = kit.canvasTexture(64, paint => {
    paint.fillStyle = withStops(paint.createRadialGradient(32, 32, 2, 32, 32, 32), [
      [0, 'rgba(200,200,210,.5)'],
      [1, 'rgba(200,200,210,0)'],
    ]);
    paint.fillRect(0, 0, 64, 64);
  });
  map.colorSpace = NoColorSpace;
  return Array.from({ length: SMOKE }, () => {
    // Each puff needs its own material, because the animation sets a different opacity for each.
    // The texture is shared.
    const puff = new Sprite(kit.track(new SpriteMaterial({ map, opacity: 0.3, depthWrite: false })));
    fire.add(puff);
    return puff;
  });
}

/** Builds the fire in the middle of the camp. Returns a function that animates it; `time` is in milliseconds. */
export function lightCampfire(kit: RoomKit): (time: number) => void {
  const fire = kit.group(0, 0, 0);
  fire.name = 'campfire-fire';
  buildHearth(kit, fire);
  const flames = lightFlames(kit, fire);
  const { random } = kit;
  // Start heights cover the full range up to 2.4, so the sparks don't all rise together in the
  // first frames.
  const embers = Array.from({ length: EMBERS }, () => ({
    x: 0.8 * (random() - 0.5),
    y: 2.4 * random(),
    z: 0.8 * (random() - 0.5),
  }));
  const places = embers.map(({ x, y, z }): Triple => [x, y, z]);
  const sparks = createMotes(kit, { places, size: 0.07, color: '#ffb257' });
  const smoke = addSmoke(kit, fire);
  const light = new PointLight('#ff8a3c', 40, 20, 1.5);
  light.position.y = 1.4;
  fire.add(sparks.points, light);
  let before = 0;

  return time => {
    const step = Math.min(MAX_STEP_SECONDS, (time - before) / 1000);
    before = time;
    for (const [at, flame] of flames.entries()) {
      // The offset for each flame keeps them from pulsing in step. Neighbouring flames also turn
      // in opposite directions.
      flame.scale.set(
        0.9 + 0.12 * sin(0.011 * time + 1.7 * at),
        0.82 + 0.2 * sin(0.009 * time + 2.1 * at),
        0.9 + 0.12 * cos(0.013 * time + at),
      );
      flame.rotation.y += (at % 2 ? 1.6 : -1.1) * step;
    }
    light.intensity = 38 + 5 * sin(0.013 * time) + 3 * sin(0.031 * time);
    for (const [at, ember] of embers.entries()) {
      ember.y += step * (0.7 + 0.15 * (at % 5));
      ember.x += step * 0.3 * sin(0.004 * time + at);
      // A spark that gets too high starts again at 0.4 with a new x. Its z never changes.
      if (ember.y > 2.4) {
        ember.y = 0.4;
        ember.x = 0.6 * (random() - 0.5);
      }
      sparks.place(at, ember.x, ember.y, ember.z);
    }
    sparks.commit();
    for (const [at, puff] of smoke.entries()) {
      const phase = at / SMOKE;
      // Runs from 0 to 1 in five seconds, with the puffs spread evenly over the cycle. Puff 3 has
      // phase 0.5, so it starts again at 2500 ms.
      const risen = (time / 5000 + phase) % 1;
      puff.position.set(
        0.3 * sin(6 * risen + 9 * phase),
        1.5 + 1.8 * risen,
        0.2 * cos(5 * risen) + 0.6 * risen,
      );
      puff.scale.setScalar(0.6 + 1.2 * risen);
      // Zero at both ends of the rise, so the jump back to the bottom can't be seen.
      puff.material.opacity = 0.2 * sin(PI * risen);
    }
  };
}
