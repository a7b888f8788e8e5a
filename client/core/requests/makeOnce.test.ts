/*
 * Plays short scripts of user steps and server faults against a form that sends through
 * `makeOnce`, and counts the plans that come out. Every script runs twice, once with the existing
 * plans passed as `known` and once with them loaded through `list`, and both runs must give the
 * same number.
 */
import { expect, test } from 'vitest';
import { Failure } from './failure.ts';
import { createSubmission, makeOnce } from './makeOnce.ts';

type Step = 'press' | 'lost' | 'unheard' | 'refused' | 'write' | 'elsewhere' | 'twice';

/** A server that stores plans, and a form that sends "Picnic" again and again. */
function planner(isKnown: boolean) {
  // Has the same name as the new plans, so only its id shows that it isn't the created one.
  const plans = [{ id: 1, name: 'Picnic' }];
  let fault: Step | null = null;
  const add = () => plans.push({ id: plans.length + 1, name: 'Picnic' });
  const make = makeOnce((name: string) => ({
    known: isKnown ? [...plans] : undefined,
    list: async () => [...plans],
    isCreatedItem: plan => plan.name === name,
    async send() {
      const now = fault;
      fault = null;
      if (now === 'refused') throw new Failure('refused', 'No.');
      // A lost request still adds its plan, an unheard one doesn't. Both then fail as 'unknown',
      // because the client can't tell them apart.
      if (now !== 'unheard') add();
      if (now) throw new Failure('unknown', '');
      return plans.at(-1);
    },
  }));
  let written = createSubmission();
  // Swallows the failure, so that the script can go on with its next step.
  const press = () => make(written, 'Picnic').catch(() => undefined);
  return async (steps: readonly Step[]) => {
    for (const step of steps) {
      if (step === 'write') written = createSubmission();
      else if (step === 'elsewhere') add();
      else if (step === 'twice') await Promise.all([press(), press()]);
      else {
        fault = step === 'press' ? null : step;
        await press();
      }
    }
    return plans.length - 1;
  };
}

// In the row with 'unheard' and 'refused', the attempt from the first press survives the refusal,
// so the last press finds the late plan. After a refusal alone no attempt is kept, and the press
// adds a second plan.
test.each<[steps: readonly Step[], made: number]>([
  [['press', 'press'], 1],
  [['twice'], 1],
  [['press', 'write', 'press'], 2],
  [['lost', 'press'], 1],
  [['lost', 'press', 'press'], 1],
  [['lost', 'write', 'press'], 2],
  [['unheard', 'press'], 1],
  [['unheard', 'lost', 'press'], 1],
  // 'elsewhere' stands for the first request, which arrives late.
  [['unheard', 'refused', 'elsewhere', 'press'], 1],
  [['refused', 'press'], 1],
  [['refused', 'elsewhere', 'press'], 2],
])('after %j, the number of new plans is %i', async (steps, made) => {
  expect([await planner(true)(steps), await planner(false)(steps)]).toEqual([made, made]);
});
