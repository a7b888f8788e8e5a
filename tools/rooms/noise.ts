/** Returns a pseudo-random number from 0 to 1 for a point on the grid. */
export function hash(x: number, y: number, seed: number): number {
  let value = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(seed + 1, 1274126177);
  value = Math.imul(value ^ (value >>> 13), 1274126177);
  return ((value ^ (value >>> 16)) >>> 0) / 2 ** 32;
}

const wrap = (value: number, period: number) => ((value % period) + period) % period;
export const softStep = (from: number, to: number, value: number): number => {
  const t = Math.max(0, Math.min(1, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
};

/** Returns smooth noise from 0 to 1 with the given number of hills in each direction. It repeats without seams. */
export function hills(u: number, v: number, across: number, along: number, seed: number): number {
  const [x, y] = [u * across, v * along];
  const [column, row] = [Math.floor(x), Math.floor(y)];
  const [s, t] = [softStep(0, 1, x - column), softStep(0, 1, y - row)];
  const at = (dx: number, dy: number) => hash(wrap(column + dx, across), wrap(row + dy, along), seed);
  const top = at(0, 0) * (1 - s) + at(1, 0) * s;
  const bottom = at(0, 1) * (1 - s) + at(1, 1) * s;
  return top * (1 - t) + bottom * t;
}

/** Fractal noise: four octaves of smooth noise. */
export function rough(u: number, v: number, across: number, along: number, seed: number): number {
  let [sum, weight, total] = [0, 1, 0];
  for (let octave = 0; octave < 4; octave++) {
    sum += weight * hills(u, v, across << octave, along << octave, seed + octave);
    total += weight;
    weight /= 2;
  }
  return sum / total;
}

/**
 * Voronoi cells that look like irregular stones. Returns how deep a point lies inside its stone (below 0 in the
 * gaps), and the stone's id.
 */
export function cells(u: number, v: number, across: number, along: number, seed: number) {
  const [x, y] = [u * across, v * along];
  const [column, row] = [Math.floor(x), Math.floor(y)];
  let [nearest, next, id] = [9, 9, 0];
  for (let dy = -1; dy <= 1; dy++)
    for (let dx = -1; dx <= 1; dx++) {
      const [i, j] = [wrap(column + dx, across), wrap(row + dy, along)];
      // Shifts every other row, like pavers do.
      const shift = j % 2 ? 0.25 : -0.25;
      const px = column + dx + 0.5 + shift + (hash(i, j, seed) - 0.5) * 0.34;
      const py = row + dy + 0.5 + (hash(i, j, seed + 1) - 0.5) * 0.34;
      const distance = Math.hypot(x - px, y - py);
      if (distance < nearest) [next, nearest, id] = [nearest, distance, hash(i, j, seed + 2)];
      else if (distance < next) next = distance;
    }
  return { depth: Math.min(next - nearest, 1.05 - 1.75 * nearest) - 0.06, id };
}
