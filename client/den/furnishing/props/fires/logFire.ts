/*
 * Builds log fires and keeps them moving: solid logs and embers, flame and smoke sprites, a cloud
 * of spark points, halos and a flickering light. Textures and materials are made on first use and
 * shared between fires, while each fire owns its spark positions and its smoke material because
 * those change as it burns. Placing a fire also pushes a callback onto the toolkit's list of
 * fires, and the fire moves only when that callback is run with a tick. Ticks need to be whole,
 * non-negative numbers because they select the flame picture.
 */
import {
  BufferAttribute,
  BufferGeometry,
  type Group,
  Points,
  PointsMaterial,
  Sprite,
  SpriteMaterial,
} from 'three';
import { once } from '#core/async.ts';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import type { Triple } from '#scene/pieces.ts';
import type { PropToolkit } from '../../toolkit/propToolkit.ts';
import { paintBark, paintFlame, paintSmoke } from './paintFire.ts';

/** x, z, width and height of each flame. */
const FLAMES = [
  [-0.11, 0.01, 0.34, 0.34],
  [0.11, 0.02, 0.32, 0.32],
  [0, -0.02, 0.46, 0.52],
  [-0.05, 0.03, 0.27, 0.27],
  [0.06, 0.01, 0.26, 0.25],
] as const;

/**
 * The widest, darkest ellipsoid forms the rim, and the smallest, brightest one reaches highest, to
 * 0.09, so it shows in the middle.
 */
const EMBERS: readonly Part[] = [
  ['ellipsoid', [0.22, 0.03, 0.12], [0, 0.05, 0], '#ff5a1a', { glow: true }],
  ['ellipsoid', [0.27, 0.035, 0.16], [0, 0.045, 0], '#c2310f', { glow: true }],
  ['ellipsoid', [0.2, 0.03, 0.11], [0, 0.06, 0], '#ff7a22', { glow: true }],
];

const SPARKS = Array.from({ length: 18 }, (_, spark) => spark);
const SMOKE_TICKS = 40;

/** Creates the log fires of a den. They all share the same flame textures, which are painted for the first fire. */
export function createLogFires(tools: PropToolkit) {
  const { add, addGroup, painted, random, track } = tools;
  // Each of the four pictures draws its own random numbers, so the shapes differ and switching
  // between them reads as flickering.
  const flames = once(() =>
    [0, 1, 2, 3].map(flame => {
      const map = painted(`flame ${flame}`, [64, 128], context => paintFlame(context, random));
      return track(new SpriteMaterial({ map, ...ADDED_LIGHT }));
    }),
  );
  // Without depth writing, the transparent puff cannot hide things behind it that are drawn later.
  const smoke = once(() =>
    track(new SpriteMaterial({ map: painted('smoke', [64, 64], paintSmoke), depthWrite: false })),
  );
  const ember = once(() =>
    track(
      new PointsMaterial({
        color: '#ffb35a',
        size: 0.035,
        opacity: 0.9,
        ...ADDED_LIGHT,
      }),
    ),
  );
  // One picture serves as colour and as bump map, so the dark streaks also look like grooves.
  const bark = once(() => {
    const map = painted('bark', [64, 64], context => paintBark(context, random));
    return tools.surface({ color: '#d0a583', map, bumpMap: map, bumpScale: 2, roughness: 1 }, 0);
  });

  // The scale applies to the group and thus to logs, flames and spark positions, but the size of a
  // spark point comes from its material and stays the same.
  function light(parent: Group, at: Triple, scale: number): void {
    const fire = addGroup(parent, at);
    fire.scale.setScalar(scale);
    add(fire, [
      ...(
        [
          [-0.12, 0, 0.35],
          [0.12, 0.02, -0.35],
          [0, -0.06, 0],
        ] as const
      ).map(
        ([x, z, turn]): Part => [
          'cylinder',
          [0.055, 0.06, 0.55],
          [x, 0.07, z],
          bark(),
          { turn: [0, turn, Math.PI / 2] },
        ],
      ),
      ...EMBERS,
    ]);

    const sprites = FLAMES.map(([x, z, width, height], flame) => {
      const sprite = new Sprite(flames()[flame % 4]);
      // Anchoring the sprite near its bottom edge makes a change of height stretch the flame
      // upwards while its foot stays in the embers.
      sprite.center.set(0.5, 0.06);
      sprite.position.set(x, 0.09, z);
      sprite.scale.set(width, height, 1);
      sprite.renderOrder = 3;
      return sprite;
    });
    const shape = track(new BufferGeometry());
    const places = new BufferAttribute(
      Float32Array.from(
        SPARKS.flatMap(() => [(random() - 0.5) * 0.3, 0.9 * random(), (random() - 0.5) * 0.2]),
      ),
      3,
    );
    shape.setAttribute('position', places);
    const sparks = new Points(shape, ember());
    // The opacity changes with every tick, so each puff needs its own material. The clone still
    // uses the same smoke texture.
    const puff = new Sprite(smoke().clone());
    track(puff.material);
    puff.position.y = 0.8;
    puff.scale.setScalar(0.6);
    fire.add(...sprites, sparks, puff);
    // Picking rays pass through the flames, sparks and smoke.
    for (const part of [...sprites, sparks, puff]) part.raycast = () => undefined;

    tools.addHalos(
      fire,
      { at: [0, 0.32, 0.12], size: 2, color: '#ff7a2e', strength: 0.6 },
      { at: [0, 0.5, 0.4], size: 5, color: '#ff5e22', strength: 0.16 },
    );
    tools.glow(fire, { at: [0, 0.5, 0.4], color: '#ff9a4a', intensity: 9, distance: 8, flicker: true });

    tools.fires.push(tick => {
      FLAMES.forEach(([x, , width, height], flame) => {
        const sprite = sprites[flame];
        // The offset of 3 per flame keeps neighbours on different pictures, and a quarter of the
        // time one picture is skipped. At tick 5, flame 2 shows 11 % 4 = 3, or 0 after a skip.
        const material = flames()[(tick + 3 * flame + (Math.random() > 0.75 ? 1 : 0)) % 4];
        if (!sprite || !material) return;
        sprite.material = material;
        // The factor ranges from 0.82 to just under 1.3, so the middle flame of 0.52 varies
        // between about 0.43 and 0.68.
        const rise = 0.82 + 0.34 * Math.abs(Math.sin(0.5 * tick + 1.7 * flame)) + 0.14 * Math.random();
        sprite.scale.set(width * (0.88 + 0.24 * Math.random()), height * rise, 1);
        // Swaying is computed from the resting x, not from the current one, so a flame cannot
        // drift away.
        sprite.position.x = x + 0.018 * Math.sin(0.33 * tick + 2.1 * flame);
      });
      for (const spark of SPARKS) {
        // The seed fixes a spark's speed: spark 0 climbs 0.036 per tick, spark 1 climbs 0.054.
        // From 0.05 they pass height 1 after 27 and 18 ticks, which keeps the sparks from rising
        // in step.
        const seed = 3 * spark + 1;
        const height = places.getY(spark) + 0.03 + (seed % 5) * 0.006;
        const x = places.getX(spark) + 0.006 * Math.sin(0.3 * tick + seed);
        // A spent spark restarts low at a new x and keeps its z.
        if (height > 1) places.setXY(spark, (Math.random() - 0.5) * 0.3, 0.05);
        else places.setXY(spark, x, height);
      }
      // Without this flag the changed positions would not be uploaded to the graphics card.
      places.needsUpdate = true;
      // The puff rises and fades, then starts again at full strength. At tick 10 the age is 0.25,
      // the height 0.925 and the opacity 0.75.
      const age = (tick % SMOKE_TICKS) / SMOKE_TICKS;
      puff.position.y = 0.8 + 0.5 * age;
      puff.material.opacity = 1 - age;
    });
  }
  return { light, bark };
}
