/*
 * Builds aquariums on a cabinet and lets their fish be fed. The item's variant picks a stock,
 * which decides the colours, plants and animals; build assembles the tank from it and registers
 * one animator. Feeding only stores a time for the item, and the animator compares it with the
 * current time to tell the animals and the crumbs how long ago that was. Both times must come from
 * the same clock. One seeded random source passes through the decor and the animals, so the order
 * in which they are added shapes the result.
 */
import { FrontSide, type Group, MathUtils, SphereGeometry } from 'three';
import type { DenItem } from '#contract/places/denLayout.ts';
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { type Context, fillShape, withStops } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import { puck } from '../shapes.ts';
import { getSharedSeconds, place, type ShowcaseKit, updateInstances } from '../showcaseKit.ts';
import { addBubbles, addPlants, driftwood, layGravel, type PlantClump, rocks } from './decor.ts';
import { addFish } from './fish.ts';
import { addJellyfish } from './jellyfish.ts';
import type { FishSpecies } from './species.ts';
import { WATER } from './swim.ts';

/**
 * Describes how one kind of tank is filled. The fish list has an entry per animal, so repeating a
 * species adds another fish, and jellyfish are listed by colour. The first gravel colour is also
 * used for the solid bed under the stones.
 */
type Stock = {
  readonly backdrop: readonly [top: string, bottom: string];
  readonly water: string;
  readonly lamp: string;
  readonly light: string;
  readonly gravel: readonly string[];
  readonly hasRocks: boolean;
  readonly hasWood: boolean;
  readonly hasFan: boolean;
  readonly plants: readonly PlantClump[];
  readonly fish: readonly FishSpecies[];
  readonly jellyfish: readonly string[];
};

/**
 * The base that the other stocks copy and change. It has no animals itself and can't be chosen as
 * a variant.
 */
const POND: Stock = {
  backdrop: ['#2f8fb0', '#0b3a54'],
  water: '#4aa8c4',
  lamp: '#eaf7ff',
  light: '#bfeaff',
  gravel: ['#7a6c5c', '#5e564b', '#9a8668', '#3e3a33', '#86775f', '#a89678'],
  hasRocks: true,
  hasWood: true,
  hasFan: false,
  plants: [
    [-0.4, -0.12, 9, 0.34, '#3f9a4a'],
    [0.36, -0.1, 8, 0.3, '#58b050'],
    [0.1, -0.15, 6, 0.26, '#2f8a55'],
  ],
  fish: [],
  jellyfish: [],
};

const TROPICAL: Stock = { ...POND, hasFan: true, fish: ['clown', 'clown', 'tang', 'yellow'] };
/**
 * Keyed by the item's variant. A missing or unknown variant finds nothing here and gets the
 * tropical tank.
 */
const STOCKS: Readonly<Record<string, Stock>> = {
  goldfish: { ...POND, fish: ['gold', 'gold', 'gold', 'gold'] },
  neon: { ...POND, hasWood: false, fish: Array.from({ length: 10 }, () => 'tetra') },
  jelly: {
    ...POND,
    backdrop: ['#2c3a9a', '#0e1240'],
    water: '#4656c8',
    lamp: '#b9bcff',
    light: '#8a8cff',
    gravel: ['#262c5e', '#343c86', '#1a1e40', '#454ea0'],
    hasRocks: false,
    hasWood: false,
    plants: [
      [-0.4, -0.14, 5, 0.2, '#6a78e0'],
      [0.4, -0.14, 5, 0.2, '#6a78e0'],
    ],
    jellyfish: ['#ff8ad0', '#8ad8ff', '#d49bff'],
  },
};

const FEEDING_SECONDS = 9;

const BLACK = '#17171c';

function paintBackdrop(context: Context, [top, bottom]: Stock['backdrop']): void {
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 128), [
    [0, top],
    [1, bottom],
  ]);
  context.fillRect(0, 0, 256, 128);
  context.fillStyle = 'rgba(255,255,255,.06)';
  // Paints slanted shafts of light, 14 wide, that shift 34 to the left on the way down. The ninth
  // starts at x = 272, outside the canvas of 256, but ends between 238 and 252 and so fills the
  // lower right corner.
  for (let shaft = 0; shaft < 9; shaft++) {
    const x = 34 * shaft;
    fillShape(context, [
      [x, 0],
      [x + 14, 0],
      [x - 20, 128],
      [x - 34, 128],
    ]);
  }
}

const cabinetParts = ({ brass, wood }: ShowcaseKit, color: string): readonly Part[] => {
  const front = wood(color, { gloss: 0.5 });
  const knob = brass();
  return [
    ['box', [1.06, 0.06, 0.42], [0, 0.03, 0], BLACK],
    ['box', [1.1, 0.5, 0.45], [0, 0.31, 0], front, { corner: 0.015 }],
    ['box', [1.14, 0.045, 0.49], [0, 0.5875, 0], front, { corner: 0.015 }],
    ...SIDES.flatMap((side): Part[] => [
      ['box', [0.5, 0.42, 0.018], [side * 0.255, 0.31, 0.228], front, { corner: 0.006 }],
      ['box', [0.4, 0.32, 0.012], [side * 0.255, 0.31, 0.239], shade(color, 0.72), { corner: 0.005 }],
      ['shape', puck(0.013, 0.03), [side * 0.035, 0.31, 0.254], knob, { turn: FACING_FRONT }],
    ]),
  ];
};

const glassParts = (showcase: ShowcaseKit, stock: Stock): readonly Part[] => {
  const { glass, painted, unlit } = showcase;
  // The key contains both backdrop colours, so tanks with different colours don't ask for the same
  // picture.
  const backdrop = painted(`tank ${stock.backdrop}`, [256, 128], context =>
    paintBackdrop(context, stock.backdrop),
  );
  // Water and surface don't write depth, so they don't hide the fish and plants behind their front
  // faces.
  const clear = (color: string, opacity: number) =>
    unlit({ color, opacity, transparent: true, depthWrite: false });
  const pane = glass('#e4f4ff', 0.1);
  // Draws only the outer faces of the glass box. The far panes, seen from inside, would otherwise
  // add a second layer of tint.
  pane.side = FrontSide;
  // The layers are nested with small gaps so that their faces don't flicker: the backdrop at z =
  // -0.186 lies between the back of the water at -0.184 and the back of the glass at -0.19.
  return [
    ['plane', [1, 0.52], [0, 0.8925, -0.186], unlit({ map: backdrop })],
    ['box', [0.988, 0.49, 0.368], [0, 0.8805, 0], clear(stock.water, 0.12)],
    ['box', [1, 0.52, 0.38], [0, 0.8925, 0], pane],
    ['box', [0.996, 0.004, 0.376], [0, 1.1265, 0], clear('#d8f4ff', 0.25)],
    ['box', [0.98, 0.02, 0.36], [0, 0.634, 0], stock.gravel[0] ?? BLACK],
    ['box', [1.04, 0.035, 0.42], [0, 0.61, 0], BLACK, { corner: 0.008 }],
    ['box', [1.04, 0.035, 0.42], [0, 1.1625, 0], BLACK, { corner: 0.008 }],
    ['box', [1.05, 0.06, 0.43], [0, 1.2075, 0], BLACK, { corner: 0.02 }],
    ['box', [0.8, 0.006, 0.1], [0, 1.1415, 0.02], unlit({ color: stock.lamp })],
    ...SIDES.flatMap(left =>
      SIDES.map(
        (front): Part => ['box', [0.014, 0.52, 0.014], [left * 0.5, 0.8925, front * 0.19], '#93a9b3'],
      ),
    ),
  ];
};

/** Adds crumbs that sink while the fish are fed. */
function addFood(showcase: ShowcaseKit, tank: Group) {
  // Each crumb has its own seed, so the crumbs are the same in every tank and take nothing from
  // the tank's random source.
  const crumbs = Array.from({ length: 40 }, (_, crumb) => {
    const random = seededLcg(97 * crumb + 5);
    const [speed, delay] = [0.04 + 0.05 * random(), 0.3 * random()];
    return { speed, delay, at: place([(random() - 0.5) * 0.5, 0, (random() - 0.5) * 0.2]) };
  });
  const places = crumbs.map(({ at }) => at);
  const shapes = showcase.many(tank, places, {
    shape: new SphereGeometry(0.006, 6, 4),
    material: showcase.material('#e8b64e'),
  });
  return (eaten: number) => {
    shapes.visible = eaten < FEEDING_SECONDS;
    if (!shapes.visible) return;
    // Crumbs keep their full size for 6.5 seconds and then shrink to nothing at 9. After 8 seconds
    // the size is 1 / 2.5 = 0.4.
    const size = MathUtils.clamp((FEEDING_SECONDS - eaten) / 2.5, 0, 1);
    for (const { speed, delay, at } of crumbs) {
      // The delay is a distance, not a time. With a speed of 0.05 and a delay of 0.1 a crumb
      // floats at the top for 2 seconds and is 0.2 lower after 6. The limits keep it between the
      // surface and the bottom.
      at.position.y = Math.max(WATER.bottom, WATER.top - Math.max(0, eaten * speed - delay));
      at.scale.set(size, 0.5 * size, size);
      at.updateMatrixWorld();
    }
    updateInstances(shapes, places);
  };
}

/** Creates the aquariums. Everyone in the den sees the fish being fed. */
export function createFishTanks(showcase: ShowcaseKit) {
  /** The time at which each tank was last fed, in shared seconds. */
  const fedAt = new Map<DenItem, number>();
  return {
    feed(item: DenItem): void {
      // Ignores items for which no tank was built. Feeding again restarts the nine seconds.
      if (fedAt.has(item)) fedAt.set(item, getSharedSeconds());
    },
    build(group: Group, item: DenItem, color: string): void {
      const stock = STOCKS[item.variant ?? ''] ?? TROPICAL;
      // The seed depends on the position, so x = 1 and z = 2 give 31 + 27 = 58 and the same layout
      // on every build there.
      const random = seededLcg(31 + Math.round(13 * item.x + 7 * item.z));
      // Means that the tank was not fed yet. The time since then is infinite, so the crumbs stay
      // hidden and the fish aren't in feeding mode. A zero would start a feeding when the clock is
      // near zero.
      fedAt.set(item, Number.NEGATIVE_INFINITY);
      showcase.add(group, [...cabinetParts(showcase, color), ...glassParts(showcase, stock)]);
      showcase.glow(group, { at: [0, 1.5, 0.9], color: stock.light, intensity: 2.1, distance: 3.2 });
      showcase.addHalos(group, { at: [0, 0.9, 0.2], size: 2, color: stock.light, strength: 0.16 });
      // From here to the jellyfish the calls share the random source. Swapping two of them, or
      // drawing one more value in the gravel, would rearrange what follows.
      layGravel(showcase, group, stock.gravel, random);
      if (stock.hasRocks) showcase.add(group, rocks(random));
      if (stock.hasWood) showcase.add(group, [driftwood]);
      const swayPlants = addPlants(showcase, group, { clumps: stock.plants, hasFan: stock.hasFan }, random);
      const moveBubbles = addBubbles(showcase, group, random);
      const swimFish = addFish(showcase, group, stock.fish, random);
      const swimJellyfish = addJellyfish(showcase, group, stock.jellyfish, random);
      const sinkFood = addFood(showcase, group);

      // One object is reused on every frame to avoid creating new ones. Its fields must be set
      // before the fish and jellyfish receive it.
      const moment = { seconds: 0, step: 0, isFed: false };
      showcase.animators.push((seconds, step) => {
        const eaten = seconds - (fedAt.get(item) ?? 0);
        moment.seconds = seconds;
        moment.step = step;
        moment.isFed = eaten < FEEDING_SECONDS;
        swayPlants(seconds);
        moveBubbles(seconds);
        swimFish(moment);
        swimJellyfish(moment);
        sinkFood(eaten);
      });
    },
  };
}
