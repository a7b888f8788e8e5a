/*
 * Builds the flat shapes that mark places on a board: plates, frames, dots and rings. Outlines are
 * drawn in the xy plane and laid flat before they are cached, so a new mesh only needs a material
 * and a position. Mark materials write no depth, so shapes at the same height don't flicker, and
 * the render order decides which one is on top.
 */
import { CircleGeometry, Mesh, Path, RingGeometry, Shape, ShapeGeometry } from 'three';
import type { Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from './boardColors.ts';
import type { MeshCache } from './meshCache.ts';

/** Render order, from the board upwards. */
const ORDER = { plate: 1, edge: 2, dot: 3 } as const;
const TARGET_EDGE = '#173d22';

/**
 * Draws anticlockwise around the origin, and each corner bends towards the sharp corner it
 * replaces. The radius must not exceed half of the shorter side, or the straight edges would run
 * backwards. Returns the same outline, so it works for a shape as well as for a hole.
 */
function roundedRectangle<Outline extends Path>(
  outline: Outline,
  width: number,
  depth: number,
  radius: number,
) {
  const [x, y] = [width / 2, depth / 2];
  outline
    .moveTo(-x + radius, -y)
    .lineTo(x - radius, -y)
    .quadraticCurveTo(x, -y, x, -y + radius);
  outline.lineTo(x, y - radius).quadraticCurveTo(x, y, x - radius, y);
  outline.lineTo(-x + radius, y).quadraticCurveTo(-x, y, -x, y - radius);
  outline.lineTo(-x, -y + radius).quadraticCurveTo(-x, -y, -x + radius, -y);
  return outline;
}

type Plate = {
  readonly size: readonly [width: number, depth: number];
  readonly at: Triple;
  readonly color: string;
  readonly opacity?: number;
  readonly radius?: number;
};

export function createPlate(
  cache: MeshCache,
  { size, at, color, opacity = 0.55, radius = 0.012 }: Plate,
): Mesh {
  const [width, depth] = size;
  const shape = cache.geometry(`plate/${width}/${depth}`, () =>
    new ShapeGeometry(roundedRectangle(new Shape(), width, depth, radius), 6).rotateX(-Math.PI / 2),
  );
  const made = new Mesh(shape, cache.mark(color, opacity));
  made.position.set(...at);
  made.renderOrder = ORDER.plate;
  return made;
}

/** Creates a frame around a square, so that people can recognise marks without seeing their colour. */
export function createFrame(cache: MeshCache, at: Triple, side: number, color: string): Mesh {
  const shape = cache.geometry(`frame/${side}`, () => {
    const outline = roundedRectangle(new Shape(), side, side, 0.012);
    // The hole is 0.019 smaller than the square, which leaves a band 0.0095 wide on each side.
    outline.holes.push(roundedRectangle(new Path(), side - 0.019, side - 0.019, 0.008));
    return new ShapeGeometry(outline, 6).rotateX(-Math.PI / 2);
  });
  const made = new Mesh(shape, cache.mark(color, 0.95));
  made.position.set(...at);
  made.renderOrder = ORDER.plate;
  return made;
}

function target(
  cache: MeshCache,
  key: string,
  at: Triple,
  shapeOf: (edge: number) => CircleGeometry | RingGeometry,
) {
  // The dark layer extends 0.006 beyond the bright one and is drawn first, so a thin dark edge
  // remains visible around the target. A ring has this edge on the inside too.
  const layers = [
    { edge: 0.006, paint: cache.mark(TARGET_EDGE, 0.45), order: ORDER.edge },
    { edge: 0, paint: cache.mark(BOARD_COLORS.target, 0.95), order: ORDER.dot },
  ];
  return layers.map(({ edge, paint, order }) => {
    // The edge must be in the key, because the two layers share the rest of it but differ in size.
    const shape = cache.geometry(`${key}/${edge}`, () => shapeOf(edge).rotateX(-Math.PI / 2));
    const made = new Mesh(shape, paint);
    made.position.set(...at);
    made.renderOrder = order;
    return made;
  });
}

/** Marks a square to which a piece can move. */
export const createDot = (cache: MeshCache, at: Triple, radius: number): Mesh[] =>
  target(cache, `dot/${radius}`, at, edge => new CircleGeometry(radius + edge, 32));

/** Marks a piece that can be captured. */
export const createRing = (cache: MeshCache, at: Triple, radius: number): Mesh[] =>
  target(
    cache,
    `ring/${radius}`,
    at,
    edge => new RingGeometry(radius - 0.008 - edge, radius + 0.008 + edge, 48),
  );
