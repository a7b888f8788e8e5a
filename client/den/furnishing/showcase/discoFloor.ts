/*
 * Builds a dance floor of sixteen lit tiles with a mirror ball above it and spots of light
 * wandering around it. Setting up the tiles and the spots yields one update function for each, and
 * hanging the ball yields the group to turn; a single animator drives all three. They read the
 * music state on each frame, so a change shows at once without a rebuild. Colours go through one
 * shared scratch colour, which makes the order of the recolouring steps matter.
 */
import {
  BoxGeometry,
  Color,
  type Group,
  type InstancedMesh,
  MathUtils,
  PlaneGeometry,
  SphereGeometry,
  Vector3,
} from 'three';
import type { DenItem } from '#contract/places/denLayout.ts';
import { hslColor, seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { type Context, fillDisc } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import type { PropBuilder } from '../toolkit/propToolkit.ts';
import { place, type ShowcaseKit, updateInstances } from './showcaseKit.ts';

const LYING: Triple = [-Math.PI / 2, 0, 0];
/**
 * Numbers the tiles row by row, so tile 6 is column 2, row 1. The position in this list is also
 * the instance number that the animator recolours, so both must keep the same order.
 */
const TILES = Array.from({ length: 16 }, (_, tile) => ({ column: tile % 4, row: Math.floor(tile / 4) }));
const SPOTS = Array.from({ length: 26 }, (_, spot) => spot);
/** The radius of the mirror ball, the number of rings of mirrors on it, and the size of each mirror. */
const BALL = 0.2;
const RINGS = 18;
const FACET = 0.0355;
const BEATS_PER_SECOND = 5.5;

/**
 * Scratch colour reused for all tiles and spots to avoid creating objects on each frame.
 * setColorAt copies its values, so it can be overwritten right after a call to recolor.
 */
const tone = new Color();

function paintDots(context: Context): void {
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, 64, 64);
  context.fillStyle = 'rgba(0,0,0,.28)';
  // Draws 8 by 8 dots with centres from 4 to 60. The numbers assume the 64 by 64 canvas that
  // layTiles asks for.
  for (let x = 4; x < 64; x += 8) for (let y = 4; y < 64; y += 8) fillDisc(context, [x, y], 2.2);
}

/** Returns small mirrors in rings around a ball, each tilted slightly. */
function mirrorFacets() {
  const random = seededLcg(404);
  const colors: Color[] = [];
  // The half step keeps the rings off the poles, where a ring would have no radius.
  const places = Array.from({ length: RINGS }, (_, ring) => Math.PI * ((ring + 0.5) / RINGS)).flatMap(
    down => {
      // Fits as many mirrors as the ring's circumference allows. The top ring gets 3 and a ring
      // beside the equator gets 35. The minimum of 3 guards the smallest rings if the sizes are
      // changed.
      const count = Math.max(3, Math.floor((2 * Math.PI * BALL * Math.sin(down)) / FACET));
      return Array.from({ length: count }, (_, facet) => {
        // Adding the ring's own angle shifts its starting point, so the gaps of neighbouring rings
        // don't line up.
        const angle = (2 * Math.PI * facet) / count + down;
        const out = new Vector3().setFromSphericalCoords(1, down, angle);
        const mirror = place([0, 0, 0]);
        // Turns the plane's front, its +z side, away from the centre of the ball. The small random
        // tilts that follow are at most 0.08 radians each way, and they are applied in the
        // mirror's own axes.
        mirror.lookAt(out);
        mirror.position.copy(out).multiplyScalar(BALL + 0.004);
        mirror.rotateX((random() - 0.5) * 0.16);
        mirror.rotateY((random() - 0.5) * 0.16);
        colors.push(hslColor(0.58 + 0.1 * random(), 0.15 + 0.2 * random(), 0.28 + 0.5 * random()));
        return mirror;
      });
    },
  );
  return { places, colors };
}

/** True if a tile is lit during this beat. Everyone sees the same pattern. */
function isLit(column: number, row: number, beat: number): boolean {
  // Keeps only the fraction of a large number, which acts as a random value from 0 to 1 that needs
  // no stored state. Subtracting the floor also gives a positive fraction for negative numbers.
  // Values above 0.45 count as lit, so roughly 55% of the tiles are.
  const mixed = Math.sin(12.9 * column + 78.2 * row + 37.7 * beat) * 43758.5453;
  return mixed - Math.floor(mixed) > 0.45;
}

function recolor(shapes: InstancedMesh, at: number, color: Color): void {
  shapes.setColorAt(at, color);
  // The colour buffer doesn't exist until the first setColorAt call creates it. Without this flag
  // the new colour would stay in memory and not reach the graphics card.
  if (shapes.instanceColor) shapes.instanceColor.needsUpdate = true;
}

/** A dance floor with a mirror ball. It flashes while the den's music plays. */
export function discoFloor(showcase: ShowcaseKit): PropBuilder {
  const { add, addGroup, animated, many, metal, physical, state, unlit, wallHeight } = showcase;

  /** Creates a material for pools of light on the floor. A brighter colour means stronger light. */
  const pools = () => unlit({ map: showcase.softDot(), ...ADDED_LIGHT });

  /** Hangs the mirror ball. The animator turns it. */
  function hangBall(group: Group): Group {
    // The centre of the ball hangs 0.85 below the top of the walls. The rod is 0.7 long and runs
    // from 0.05 to 0.75 below the top, so its ends are hidden in the ceiling cap and in the ball.
    const height = wallHeight - 0.85;
    const rig = addGroup(group, [0, 0, 0]);
    add(rig, [
      ['cylinder', [0.07, 0.07, 0.09], [0, wallHeight - 0.045, 0], showcase.steel()],
      [
        'cylinder',
        [0.003, 0.003, wallHeight - height - 0.15],
        [0, (wallHeight + height) / 2 + 0.025, 0],
        showcase.chrome(),
      ],
    ]);
    const ball = addGroup(rig, [0, height, 0]);
    add(ball, [['shape', new SphereGeometry(BALL, 32, 20), [0, 0, 0], '#18181c']]);
    const { places, colors } = mirrorFacets();
    const shape = new PlaneGeometry(FACET - 0.002, FACET - 0.002);
    many(ball, places, { shape, material: metal('#ffffff', 0.06), colors });
    showcase.ceilingDecor.push(animated(rig));
    return ball;
  }

  /** Adds lamps under glass that light the floor around them. Returns a function that updates their colours. */
  function layTiles(group: Group): (seconds: number) => void {
    const createTiles = (y: number, turn?: Triple) =>
      TILES.map(({ column, row }) => place([-0.75 + 0.5 * column, y, -0.75 + 0.5 * row], turn));
    const tiles = many(group, createTiles(0.042, LYING), {
      shape: new PlaneGeometry(0.45, 0.45),
      material: unlit({ map: showcase.painted('disco lamps', [64, 64], paintDots) }),
    });
    const glass = physical('#08080d', {
      transparent: true,
      opacity: 0.3,
      roughness: 0.08,
      clearcoat: 1,
      clearcoatRoughness: 0.04,
      metalness: 0.2,
      depthWrite: false,
    });
    many(group, createTiles(0.053), { shape: new BoxGeometry(0.47, 0.018, 0.47), material: glass });
    // These pools lie at 0.009, lower than the top of the base at 0.04. Those of the outer tiles
    // reach 0.75 + 0.575 = 1.325 from the centre, past the base's edge at 1.05, and so light the
    // floor around it.
    const spill = many(group, createTiles(0.009, LYING), {
      shape: new PlaneGeometry(1.15, 1.15),
      material: pools(),
    });

    return seconds => {
      const { musicOn } = state;
      const beat = Math.floor(BEATS_PER_SECOND * seconds);
      const sinceBeat = BEATS_PER_SECOND * seconds - beat;
      let tile = 0;
      for (const { column, row } of TILES) {
        const lit = isLit(column, row, beat);
        // A lit tile starts each beat at 1.1 and fades towards 0.6. At 2.1 seconds there have been
        // 11.55 beats, so beat 11 is 0.55 old and the level is 0.825.
        const level = lit ? 1.1 - 0.5 * sinceBeat : 0.12;
        if (musicOn)
          tone
            .setHSL(0.1 * seconds + 0.09 * (column + row) + (lit ? 0.5 : 0), 1, 0.5)
            .multiplyScalar(1.5 * level);
        else
          tone
            .setHSL(0.03 * seconds + 0.06 * (column + row), 1, 0.5)
            .multiplyScalar(1.15 + 0.2 * Math.sin(0.8 * seconds + 0.7 * column + row));
        recolor(tiles, tile, tone);
        // Dims the tone in place, so the lamp must be recoloured first. At a level of 0.825 the
        // pool gets about 0.45 of the lamp's colour.
        recolor(spill, tile, tone.multiplyScalar(musicOn ? 0.08 + 0.45 * level : 0.2));
        tile++;
      }
    };
  }

  /** Adds the light spots that the ball throws onto the floor, as far as the walls. Returns a function that moves them. */
  function throwSpots(group: Group, { x, z }: DenItem): (seconds: number) => void {
    const room = denHalfSize(showcase.den) - 0.35 - Math.max(Math.abs(x), Math.abs(z));
    const reach = MathUtils.clamp(room, 1.2, 3.4);
    const spots = SPOTS.map(spot => ({
      at: place([0, 0.03, 0], LYING, [0.3 + 0.1 * (spot % 3), 0.2 + 0.06 * (spot % 3), 1]),
      orbit: 0.5 + ((spot % 9) / 9) * (reach - 0.5),
      speed: 0.25 + 0.07 * (spot % 5),
      phase: 2.4 * spot,
    }));
    const places = spots.map(({ at }) => at);
    const lights = many(group, places, { shape: new PlaneGeometry(1, 1), material: pools() });

    return seconds => {
      const { musicOn } = state;
      let spot = 0;
      for (const { at, orbit, speed, phase } of spots) {
        const way = seconds * speed * (musicOn ? 2.4 : 1) + phase;
        // The factor 1.13 lets z drift out of step with x, so a spot wanders instead of repeating
        // a plain circle.
        at.position.set(orbit * Math.cos(way), 0.03, orbit * Math.sin(1.13 * way));
        at.updateMatrixWorld();
        tone.setHSL(0.05 * seconds + 0.13 * spot, 0.9, 0.55);
        recolor(lights, spot, tone.multiplyScalar(musicOn ? 0.65 : 0.22));
        spot++;
      }
      // Must come after the loop, and with the same list that the instances were made from,
      // because a spot's index there is its instance number.
      updateInstances(lights, places);
    };
  }

  return (group, item) => {
    add(group, [['box', [2.1, 0.04, 2.1], [0, 0.02, 0], metal('#1a1b20', 0.35), { corner: 0.012 }]]);
    const lightTiles = layTiles(group);
    const moveSpots = throwSpots(group, item);
    const ball = hangBall(group);
    showcase.animators.push((seconds, step) => {
      // The angle grows by steps instead of being worked out from the total time, so the ball
      // changes speed without a jump when the music starts or stops.
      ball.rotation.y += step * (state.musicOn ? 1.1 : 0.3);
      lightTiles(seconds);
      moveSpots(seconds);
    });
  };
}
