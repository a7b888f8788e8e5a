/*
 * Holds the stars of the telescope's chart: a few named constellations, Polaris and a generated
 * field of nameless stars. The named ones are written by hand, with lines that refer to stars by
 * position. The field comes from a seeded generator when the module loads, and the chart reuses it
 * for each painting.
 */
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';

export type Star = {
  /** Right ascension in hours, 0 to 24. */
  readonly ra: number;
  /** Declination in degrees. */
  readonly dec: number;
  /** Magnitude. Brighter stars have smaller values. */
  readonly mag: number;
};
type NamedStar = Star & { readonly name: string };

export type Constellation = {
  readonly name: string;
  /**
   * The order matters, because `lines` points into it. Inserting a star in the middle shifts the
   * indexes after it.
   */
  readonly stars: readonly NamedStar[];
  /** Pairs of connected stars, as indexes into `stars`. */
  readonly lines: readonly (readonly [number, number])[];
};

const star = (name: string, ra: number, dec: number, mag: number): NamedStar => ({ name, ra, dec, mag });

/**
 * The chart reaches 100 degrees from the pole, so stars below a declination of -10 are left out.
 * Saiph, at -9.67, just fits.
 */
export const CONSTELLATIONS: readonly Constellation[] = [
  {
    name: 'Big Dipper',
    stars: [
      star('Dubhe', 11.06, 61.75, 1.8),
      star('Merak', 11.03, 56.38, 2.3),
      star('Phecda', 11.9, 53.69, 2.4),
      star('Megrez', 12.26, 57.03, 3.3),
      star('Alioth', 12.9, 55.96, 1.8),
      star('Mizar', 13.4, 54.93, 2.2),
      star('Alkaid', 13.79, 49.31, 1.9),
    ],
    lines: [
      [0, 1],
      [1, 2],
      [2, 3],
      [3, 0],
      [3, 4],
      [4, 5],
      [5, 6],
    ],
  },
  {
    name: 'Cassiopeia',
    stars: [
      star('Caph', 0.15, 59.15, 2.3),
      star('Schedar', 0.68, 56.54, 2.2),
      star('Gamma Cas', 0.95, 60.72, 2.5),
      star('Ruchbah', 1.43, 60.24, 2.7),
      star('Segin', 1.91, 63.67, 3.4),
    ],
    lines: [
      [0, 1],
      [1, 2],
      [2, 3],
      [3, 4],
    ],
  },
  {
    name: 'Orion',
    stars: [
      star('Betelgeuse', 5.92, 7.41, 0.5),
      star('Bellatrix', 5.42, 6.35, 1.6),
      star('Mintaka', 5.53, -0.3, 2.2),
      star('Alnilam', 5.6, -1.2, 1.7),
      star('Alnitak', 5.68, -1.94, 1.8),
      star('Saiph', 5.8, -9.67, 2.1),
      star('Rigel', 5.24, -8.2, 0.1),
    ],
    lines: [
      [0, 1],
      [1, 2],
      [2, 3],
      [3, 4],
      [0, 4],
      [4, 5],
      [2, 6],
      [5, 6],
    ],
  },
  {
    name: 'Cygnus',
    stars: [
      star('Deneb', 20.69, 45.28, 1.3),
      star('Sadr', 20.37, 40.26, 2.2),
      star('Albireo', 19.51, 27.96, 3.1),
      star('Gienah', 20.77, 33.97, 2.5),
      star('Delta Cyg', 19.75, 45.13, 2.9),
    ],
    lines: [
      [0, 1],
      [1, 2],
      [3, 1],
      [1, 4],
    ],
  },
];

export const POLARIS: NamedStar = star('Polaris', 2.53, 89.26, 2);

/**
 * Another seed gives another sky, and the expected values in the test change with it.
 */
const SEED = 90210;

/** Creates faint stars without names, spread evenly. They are the same for everyone. */
export function makeStarField(): readonly Star[] {
  const draw = seededLcg(SEED);
  return Array.from({ length: 520 }, () => {
    // The order of the draws is part of the result: right ascension, declination, magnitude.
    // Swapping them moves every star.
    const ra = draw() * 24;
    // The arcsine spreads stars evenly over the sphere. Even degrees would crowd them at the
    // poles, where the circles are smaller. A draw of 0.75 gives 30 degrees, and 0.5 gives 0.
    const dec = (Math.asin(2 * draw() - 1) * 180) / Math.PI;
    return { ra, dec, mag: 2.5 + draw() * 3.5 };
  });
}

export const STAR_FIELD = makeStarField();
