import { setTimeout as wait } from 'node:timers/promises';
import { randomItem } from '#rules/random.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';

/** The seeds of a test's walks. `WALKS=200` goes more ways than every change needs, and `FIRST_WALK=18` begins there. */
export const SEEDS: readonly number[] = Array.from(
  { length: Number(process.env.WALKS ?? 3) },
  (_, index) => Number(process.env.FIRST_WALK ?? 1) + index,
);

type Walk = {
  /** The same seed takes the same steps, though what runs beside them may be quicker or slower. */
  readonly seed: number;
  readonly rests: number;
  readonly stepsToRest: number;
  /** Up to this many milliseconds pass between two steps. */
  readonly pauseMs?: number;
  /**
   * By name. A step is begun and not waited for: the next ones may overtake it. That it fails is an answer like others.
   * It draws its numbers before it waits for anything.
   */
  readonly steps: Readonly<Record<string, (random: () => number) => unknown>>;
  /** Begins a rest: from now on nothing is in the way of what the steps wait for. */
  mend(): void;
  /** Once all steps have ended: waits until all is quiet, and looks whether what must always hold does. */
  check(): Promise<void>;
};

/** Does at random what people do, and looks at every rest whether all is well. A failure names the way that led to it. */
export async function runRandomWalk({
  seed,
  rests,
  stepsToRest,
  pauseMs = 30,
  steps,
  mend,
  check,
}: Walk): Promise<void> {
  const random = seededRandom(seed);
  const [first, ...others] = Object.keys(steps);
  if (first === undefined) throw new Error('A walk needs steps.');
  const taken: string[] = [];
  for (let number = 0; number < rests; number += 1) {
    const underWay: Promise<unknown>[] = [];
    for (let step = 0; step < stepsToRest; step += 1) {
      const name = randomItem([first, ...others], random());
      taken.push(name);
      // Settled from the start: a failure that nobody hears of at once would end the test.
      underWay.push(Promise.allSettled([(async () => steps[name]?.(random))()]));
      await wait(random() * pauseMs);
    }
    mend();
    await Promise.all(underWay);
    try {
      await check();
    } catch (cause) {
      throw new Error(`Seed ${seed}, after ${taken.join(', ')}: ${(cause as Error).message}`, { cause });
    }
    taken.push('rest');
  }
}
