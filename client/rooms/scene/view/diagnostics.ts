/** Time between two updates. Each update converts all values to strings, which takes time. */
const EVERY_MS = 250;

type Diagnostics = Readonly<Record<string, string | number | boolean>>;

/**
 * Writes the state of the scene to data attributes of its canvas, for tests and for the screen that
 * covers a den until it is drawn.
 */
export function createDiagnostics(canvas: HTMLCanvasElement, read: () => Diagnostics) {
  let writtenAt = Number.NEGATIVE_INFINITY;
  return {
    update(now: number): void {
      if (now - writtenAt < EVERY_MS) return;
      writtenAt = now;
      for (const [name, value] of Object.entries(read())) {
        const text = typeof value === 'number' ? String(Math.round(value * 1000) / 1000) : String(value);
        if (canvas.dataset[name] !== text) canvas.dataset[name] = text;
      }
    },
  };
}
