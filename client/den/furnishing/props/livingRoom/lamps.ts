/*
 * Builds three light sources, a floor lamp, a string of lights and a group of candles, as rows of
 * simple shapes with soft halos and a real light added on top. The string is worked out once when
 * the module loads: `BULBS` holds positions from 0 to 1, and wire, bulbs and halos take their
 * height from the same curve, so they stay aligned. The builders put in the visible parts first,
 * then the halos, then one light for the whole piece instead of one for each bulb or flame.
 */
import type { Part } from '#rooms/themes/kit/parts.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

const BULBS = Array.from({ length: 15 }, (_, bulb) => bulb / 14);
const BULB_COLORS = ['#ffd98a', '#ffb7a0', '#fff1c4'];
/** Returns the height of the string of lights, which hangs in two arcs between three nails. */
const getWireHeight = (share: number) => 3.05 - 0.12 * Math.sin(2 * Math.PI * share) ** 2;

/** The wire, one piece between each pair of bulbs. */
const wire = BULBS.slice(1).map((share, at): Part => {
  // `slice(1)` shifts the indices by one, so `at` points to the bulb before `share`: at 0 the
  // piece runs from bulb 0 to bulb 1.
  const before = BULBS[at] ?? 0;
  const [fromY, toY] = [getWireHeight(before) + 0.05, getWireHeight(share) + 0.05];
  // Neighbouring bulbs are 3 / 14 apart in x. The first piece drops by about 0.023 over 0.214, so
  // it is 0.2155 long and turned by about -0.105 radians. Without the slanted length, gaps would
  // show between the pieces.
  const length = Math.hypot(3 / 14, toY - fromY);
  const middle = [3 * ((before + share) / 2) - 1.5, (fromY + toY) / 2, 0.05] as const;
  return [
    'box',
    [length, 0.008, 0.008],
    middle,
    '#3a2a20',
    { turn: [0, 0, Math.atan2(toY - fromY, 3 / 14)] },
  ];
});

/**
 * The order is x, z, height. Cylinders are centred on their position, so half the height puts the
 * foot of a candle at 0.
 */
const CANDLES = [
  [-0.1, 0, 0.22],
  [0.08, 0.07, 0.3],
  [0.1, -0.09, 0.16],
] as const;

export const lamps: PropFamily = ({ add, addHalos, glow, neon }) => ({
  floorLamp(group, _item, color) {
    add(group, [
      ['cylinder', [0.18, 0.2, 0.04], [0, 0.02, 0], '#3a2a20'],
      ['cylinder', [0.02, 0.02, 1.5], [0, 0.75, 0], '#3a2a20'],
      ['cylinder', [0.18, 0.26, 0.32], [0, 1.6, 0], color, { glow: true }],
    ]);
    addHalos(group, { at: [0, 1.6, 0], size: 3.2, color: '#ffab55', strength: 0.5 });
    glow(group, { at: [0, 1.5, 0], color: '#ffcf8f', intensity: 5, distance: 6 });
  },
  stringLights(group) {
    add(group, [
      ...wire,
      ...BULBS.map((share, bulb): Part => {
        const color = BULB_COLORS[bulb % 3] ?? '#ffd98a';
        return [
          'ellipsoid',
          [0.035, 0.05, 0.035],
          [3 * share - 1.5, getWireHeight(share), 0.06],
          neon(color),
        ];
      }),
    ]);
    // The halos repeat the bulbs' positions and colour index but lie 0.02 further forward. Change
    // both together, or the halos will drift off their bulbs.
    addHalos(
      group,
      ...BULBS.map((share, bulb) => ({
        at: [3 * share - 1.5, getWireHeight(share), 0.08] as const,
        size: 0.5,
        color: BULB_COLORS[bulb % 3] ?? '#ffd98a',
        strength: 0.4,
      })),
    );
    // Away from the wall, which would get a bright spot.
    glow(group, { at: [0, 2.4, 1], color: '#ffd59a', intensity: 2.5, distance: 5 });
  },
  candles(group) {
    add(
      group,
      CANDLES.flatMap(([x, z, height]): Part[] => [
        ['cylinder', [0.045, 0.045, height], [x, height / 2, z], '#f6e3c0'],
        ['cylinder', [0.004, 0.004, 0.02], [x, height + 0.008, z], '#2a2018'],
        ['ellipsoid', [0.018, 0.04, 0.018], [x, height + 0.045, z], '#ffb347', { glow: true }],
      ]),
    );
    addHalos(
      group,
      ...CANDLES.map(([x, z, height]) => ({
        at: [x, height + 0.05, z] as const,
        size: 0.8,
        color: '#ff9a4a',
        strength: 0.22,
      })),
    );
    // High enough not to make the wax look white.
    glow(group, { at: [0, 0.8, 0], color: '#ffb066', intensity: 1.6, distance: 3 });
  },
});
