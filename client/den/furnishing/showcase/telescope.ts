/*
 * Builds a still telescope from three lists of parts: a leg that is used three times, the mount,
 * and the tube. One set of materials is created for each telescope and handed to all lists. The
 * legs and mount are modelled in place, but the tube is modelled upright around its own origin and
 * then tilted as a group at the height of the mount's axle. Nothing is marked as animated, so the
 * parts can be merged.
 */
import { CircleGeometry, CylinderGeometry } from 'three';
import { FACING_FRONT, LYING_ACROSS, type Part } from '#rooms/themes/kit/parts.ts';
import { lathe, type Profile } from '#scene/lathe.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { shade } from '../toolkit/colors.ts';
import type { PropBuilder } from '../toolkit/propToolkit.ts';
import { hoop, puck } from './shapes.ts';
import type { ShowcaseKit } from './showcaseKit.ts';

/**
 * Profiles are pairs of radius and height. Those that begin and end at radius 0 are closed solids,
 * the others are hollow in the middle.
 */
const HEAD: Profile = [
  [0, 0],
  [0.085, 0],
  [0.09, 0.012],
  [0.075, 0.03],
  [0.05, 0.05],
  [0, 0.05],
];
const TRAY: Profile = [
  [0, 0],
  [0.19, 0],
  [0.2, 0.006],
  [0.2, 0.014],
  [0.18, 0.018],
  [0, 0.018],
];
/**
 * Stands on the head, whose top is at 0.94 + 0.05 = 0.99, and ends at 1.16, just below the centre
 * of the axle at 1.17. Change these heights together.
 */
const COLUMN: Profile = [
  [0, 0],
  [0.045, 0],
  [0.05, 0.02],
  [0.036, 0.06],
  [0.034, 0.14],
  [0.04, 0.17],
  [0, 0.17],
];
/** The outline of the tube, which widens into a hollow dew shield. */
const BARREL: Profile = [
  [0, -0.46],
  [0.036, -0.46],
  [0.052, -0.44],
  [0.057, -0.38],
  [0.057, 0.33],
  [0.064, 0.35],
  [0.07, 0.37],
  [0.07, 0.66],
  [0.0655, 0.66],
  [0.0655, 0.38],
  [0, 0.38],
];
/**
 * Continues the wall of the dew shield with the same two radii, from 0.66, where the barrel ends,
 * to 0.68.
 */
const RIM: Profile = [
  [0.0655, 0.66],
  [0.07, 0.66],
  [0.07, 0.68],
  [0.0655, 0.68],
];
const FOCUSER: Profile = [
  [0.016, 0],
  [0.03, 0],
  [0.03, 0.07],
  [0.022, 0.08],
  [0.016, 0.08],
];
/**
 * Placed at -0.64, it reaches from -0.66 to -0.53. The eye lens sits at -0.662, just outside its
 * end, so that the two surfaces don't coincide.
 */
const EYEPIECE: Profile = [
  [0, -0.02],
  [0.017, -0.02],
  [0.017, 0.09],
  [0.021, 0.09],
  [0.021, 0.11],
  [0, 0.11],
];
/**
 * Placed beside the barrel at z = -0.105. This side turns upwards when the tube leans forward, so
 * the finder ends up on top.
 */
const FINDER: Profile = [
  [0, -0.1],
  [0.012, -0.1],
  [0.018, -0.08],
  [0.018, 0.1],
  [0.024, 0.12],
  [0.024, 0.15],
  [0, 0.15],
];

/** Rotation that puts rings and discs across the tube, which is modelled upright. */
const ACROSS = FACING_FRONT;
/**
 * Discs are created facing z. A quarter turn back around x makes the front lens face up the tube.
 */
const FACING_UP: Triple = [-Math.PI / 2, 0, 0];
/** How far the tube leans forward, in radians. */
const AIM = 0.72;

/**
 * Brass, chrome and steel come from the kit and are shared with other pieces, so don't change them
 * here. Only the paint and the finder depend on the item's colour. `side: 1` draws the lining's
 * inner faces, which are what one sees when looking into the dew shield.
 */
function surfaces({ brass, chrome, physical, standard, steel, wood }: ShowcaseKit, color: string) {
  const lens = { roughness: 0.03, clearcoat: 1, iridescence: 1, transparent: true };
  return {
    brass: brass(),
    chrome: chrome(),
    steel: steel(),
    paint: physical(color, {
      roughness: 0.22,
      clearcoat: 1,
      clearcoatRoughness: 0.08,
      envMapIntensity: 0.45,
    }),
    finder: standard(shade(color, 0.8), { roughness: 0.25, metalness: 0.4 }),
    wood: wood('#6b4a2c', { gloss: 0.6 }),
    rubber: standard('#101012', { roughness: 0.85, envMapIntensity: 0.1 }),
    lining: standard('#050505', { roughness: 0.95, side: 1 }),
    eyepiece: standard('#0b0b0d', { roughness: 0.3, metalness: 0.6 }),
    lens: physical('#6a4cff', { ...lens, iridescenceIOR: 1.6, opacity: 0.85, envMapIntensity: 0.9 }),
    eyeLens: physical('#3a8a5a', { ...lens, opacity: 0.8, envMapIntensity: 0.9 }),
  };
}
type Surfaces = ReturnType<typeof surfaces>;

/** A leg that extends along x. */
const legParts = ({ brass, rubber, wood }: Surfaces): readonly Part[] => [
  [
    'cylinder',
    [0.016, 0.022, Math.hypot(0.98, 0.27)],
    [0.135, 0.5, 0],
    wood,
    { turn: [0, 0, Math.atan2(0.27, 1)] },
  ],
  ['shape', puck(0.023, 0.06), [0.27, 0.03, 0], brass],
  ['ellipsoid', [0.02, 0.02, 0.02], [0.27, 0.006, 0], rubber],
  ['box', [0.03, 0.09, 0.035], [0.012, 0.98, 0], brass, { corner: 0.006 }],
  ['shape', puck(0.011, 0.02, 12), [0.11, 0.447, 0], brass],
];

/**
 * The parts are stacked from the tray at 0.42 up to the axle at 1.17, which lies along x, the axis
 * around which the tube leans.
 */
const mountParts = ({ brass, steel }: Surfaces): readonly Part[] => [
  ['shape', lathe(HEAD), [0, 0.94, 0], steel],
  ['shape', lathe(TRAY), [0, 0.42, 0], steel],
  ['shape', lathe(COLUMN), [0, 0.99, 0], steel],
  ['shape', puck(0.028, 0.22), [0, 1.17, 0], steel, { turn: LYING_ACROSS }],
  ...SIDES.map(
    (side): Part => ['shape', puck(0.022, 0.02), [side * 0.12, 1.17, 0], brass, { turn: LYING_ACROSS }],
  ),
];

/** The upright tube, with the lens at the top and the eyepiece at the bottom. */
const tubeParts = (surface: Surfaces): readonly Part[] => {
  const { brass, chrome, steel } = surface;
  // The lining spans 0.38 to 0.66, the depth of the dew shield, with a radius 0.001 smaller than
  // the shield's inner wall so that it covers the wall without flickering. The lens lies at 0.4,
  // just above the shield's floor.
  return [
    ['cylinder', [0.009, 0.009, 0.34], [0, -0.38, 0], chrome],
    ['shape', puck(0.045, 0.075, 28), [0, -0.46, 0], steel],
    ['cylinder', [0.012, 0.012, 0.09], [0, -0.5, 0], brass],
    ['shape', lathe(BARREL, 44), [0, 0, 0], surface.paint],
    ['shape', lathe(RIM, 44), [0, 0, 0], brass],
    ['shape', new CylinderGeometry(0.0645, 0.0645, 0.28, 40, 1, true), [0, 0.52, 0], surface.lining],
    ['shape', new CircleGeometry(0.0655, 40), [0, 0.4, 0], surface.lens, { turn: FACING_UP }],
    ...[-0.2, 0.1, 0.3].map((y): Part => ['shape', hoop(0.059, 0.0045), [0, y, 0], brass, { turn: ACROSS }]),
    ...[-0.08, 0.12].map((y): Part => ['shape', hoop(0.064, 0.008), [0, y, 0], steel, { turn: ACROSS }]),
    ['box', [0.05, 0.26, 0.02], [0, 0.02, 0.07], steel],
    ['shape', lathe(FOCUSER, 28), [0, -0.5, 0], chrome],
    ...SIDES.map(
      (side): Part => ['shape', puck(0.014, 0.018), [side * 0.052, -0.5, 0], brass, { turn: LYING_ACROSS }],
    ),
    ['ring', [0.019, 0.003], [0, -0.57, 0], brass, { turn: ACROSS }],
    ['shape', lathe(EYEPIECE, 28), [0, -0.64, 0], surface.eyepiece],
    ['shape', new CircleGeometry(0.0165, 24), [0, -0.662, 0], surface.eyeLens, { turn: FACING_FRONT }],
    ['shape', lathe(FINDER, 24), [0, 0, -0.105], surface.finder],
    ...[-0.04, 0.08].flatMap((y): Part[] => [
      ['ring', [0.021, 0.003], [0, y, -0.105], steel, { turn: ACROSS }],
      ['box', [0.006, 0.006, 0.05], [0, y, -0.07], steel],
    ]),
  ];
};

/** A telescope that points at the sky in front of it. It doesn't move. */
export const telescope =
  (showcase: ShowcaseKit): PropBuilder =>
  (group, _item, color) => {
    const { add, addGroup } = showcase;
    const surface = surfaces(showcase, color);
    // The turns are -30, -150 and -270 degrees, which puts two feet towards the front and one
    // straight back.
    for (const leg of [0, 1, 2])
      add(addGroup(group, [0, 0, 0], [0, -(2 * Math.PI * leg) / 3 - Math.PI / 6, 0]), legParts(surface));
    add(group, mountParts(surface));
    // The group's origin is the axle, so the tube pivots there. With this lean, the rim's centre
    // is about 1.68 high and 0.45 in front, and the eyepiece about 0.67 high and 0.44 behind.
    add(addGroup(group, [0, 1.17, 0], [AIM, 0, 0]), tubeParts(surface));
  };
