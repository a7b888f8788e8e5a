/*
 * Describes the kinds of fish as data: size, fin colours, tail form and a function that paints the
 * skin onto a canvas. The painters first call `paintFishStripes` for the shading and cross bands,
 * and some then draw their own markings on top. On that canvas the width runs around the body and
 * the height along it, with the nose at the top.
 */
import { type Context, fillEllipse, withStops } from '#scene/painting.ts';

/** A band across a fish. `at` and `width` are fractions of its length, measured from the tail. */
type Band = { readonly at: number; readonly width: number; readonly color: string; readonly edge?: string };

type Species = {
  /** Length of the fish, in metres. */
  readonly length: number;
  readonly tail: string;
  readonly fin: string;
  /** True for a round tail, false for a forked one. */
  readonly fan: boolean;
  /**
   * Paints one side of the fish: the belly at a quarter of the width, the back at three quarters, and the nose at the top.
   */
  readonly paint: (context: Context, width: number, height: number) => void;
};

type Colors = readonly [deep: string, light: string];

function paintFishStripes(
  context: Context,
  [width, height]: readonly [width: number, height: number],
  [deep, light]: Colors,
  bands: readonly Band[] = [],
): void {
  // Both outer edges are light, so they match where the two ends of the width meet. The deep
  // colour fills the stretch from the middle to the back at 0.75.
  context.fillStyle = withStops(context.createLinearGradient(0, 0, width, 0), [
    [0, light],
    [0.25, light],
    [0.5, deep],
    [0.75, deep],
    [1, light],
  ]);
  context.fillRect(0, 0, width, height);
  for (const { at, width: share, color, edge } of bands) {
    // Bands are measured from the tail but the canvas counts down from the nose, so the position
    // is flipped. A band at 0.72 with width 0.1 starts at 0.23 of the height and ends at 0.33.
    const top = (1 - at - share / 2) * height;
    // The edge is painted first and two pixels larger at both ends, so the band on top leaves a
    // thin outline.
    if (edge) {
      context.fillStyle = edge;
      context.fillRect(0, top - 2, width, share * height + 4);
    }
    context.fillStyle = color;
    context.fillRect(0, top, width, share * height);
  }
}

export const FISH_SPECIES = {
  clown: {
    length: 0.125,
    tail: '#ff8a2a',
    fin: '#ff7a1a',
    fan: true,
    paint: (context, width, height) =>
      paintFishStripes(
        context,
        [width, height],
        ['#ff6f10', '#ffa24a'],
        [
          { at: 0.72, width: 0.1, color: '#fbfbf6', edge: '#1b1008' },
          { at: 0.45, width: 0.12, color: '#fbfbf6', edge: '#1b1008' },
          { at: 0.14, width: 0.06, color: '#fbfbf6', edge: '#1b1008' },
        ],
      ),
  },
  tang: {
    length: 0.13,
    tail: '#ffd21f',
    fin: '#1a3ea8',
    fan: false,
    paint(context, width, height) {
      paintFishStripes(context, [width, height], ['#1f5fe0', '#3a82ff']);
      context.strokeStyle = '#0a1230';
      context.lineWidth = 7;
      context.beginPath();
      context.moveTo(0.6 * width, 0.7 * height);
      // The curve runs from near the tail to near the nose and stays in the half of the width that
      // holds the back.
      context.bezierCurveTo(
        0.8 * width,
        0.5 * height,
        0.5 * width,
        0.35 * height,
        0.7 * width,
        0.18 * height,
      );
      context.stroke();
    },
  },
  yellow: {
    length: 0.115,
    tail: '#ffd21f',
    fin: '#ffe45a',
    fan: false,
    paint: (context, width, height) =>
      paintFishStripes(
        context,
        [width, height],
        ['#ffd21f', '#fff0a0'],
        [{ at: 0.9, width: 0.02, color: '#ffffff' }],
      ),
  },
  gold: {
    length: 0.15,
    tail: '#ff8c3a',
    fin: '#ff9a4a',
    fan: true,
    paint(context, width, height) {
      paintFishStripes(context, [width, height], ['#ff6a1f', '#ffb066']);
      context.fillStyle = '#fff3e6';
      // The centres scale with the canvas but the radii are in pixels, so another canvas size
      // would change how much of the fish the patches cover.
      for (const [x, y, radius] of [
        [0.72, 0.4, 22],
        [0.7, 0.62, 16],
        [0.3, 0.3, 14],
      ] as const)
        fillEllipse(context, [x * width, y * height], [radius, 1.6 * radius]);
    },
  },
  tetra: {
    length: 0.06,
    tail: '#dfe8f4',
    fin: '#d6e2f0',
    fan: false,
    paint(context, width, height) {
      paintFishStripes(context, [width, height], ['#8597b4', '#e4ecf6']);
      context.fillStyle = '#ff2b2b';
      context.fillRect(0.25 * width, 0.5 * height, 0.5 * width, 0.38 * height);
      context.fillStyle = '#08c4ff';
      // The blue stripe comes after the red area, because the two overlap between 0.5 and 0.84 of
      // the height and blue has to win there.
      context.fillRect(0.5 * width, 0.12 * height, 0.17 * width, 0.72 * height);
    },
  },
} satisfies Record<string, Species>;

/**
 * `satisfies` checks the entries without widening the keys, so this type follows whatever species
 * the object lists.
 */
export type FishSpecies = keyof typeof FISH_SPECIES;
