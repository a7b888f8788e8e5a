import { setTimeout as wait } from 'node:timers/promises';
import { randomItem } from '#rules/random.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';

/**
 * Seeds of a test's random walks. Set `WALKS=200` for more walks than usual, and `FIRST_WALK=18` to
 * start with a certain seed.
 */
export const SEEDS: readonly number[] = Array.from(
  { length: Number(process.env.WALKS ?? 3) },
  (_, index) => Number(process.env.FIRST_WALK ?? 1) + index,
);

type Walk = {
  /** The same seed always takes the same steps, but requests may take longer or shorter. */
  readonly seed: number;
  readonly rests: number;
  readonly stepsToRest: number;
  /** Maximum pause between two steps. */
  readonly pauseMs?: number;
  /**
   * Steps by name. The walk starts a step without waiting for the last one, so steps may overtake each other. A step may
   * fail. It must use its random numbers before it waits for anything.
   */
  readonly steps: Readonly<Record<string, (random: () => number) => unknown>>;
  /** Called when a rest starts. Removes all faults, so that the steps can finish. */
  mend(): void;
  /** Called when all steps have finished. Waits until nothing changes any more, and checks what must always be true. */
  check(): Promise<void>;
};

/** Takes random steps, as people would, and checks the result at every rest. An error lists the steps that led to it. */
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
      // With `allSettled`, a failure that nobody handles immediately does not end the test.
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
