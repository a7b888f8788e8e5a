/*
 * Runs `lookFirst` and `makeOnce` against arrays that play the server, with faults that strike
 * before or after an item is added. A test fails a first try, repeats it with the same arguments,
 * and then checks the array to see whether the item was made once, twice or not at all. What a
 * retry does depends on the attempt kept from the first try, so the order of the calls matters.
 */
import { expect, test } from 'vitest';
import { ApiError } from './apiError.ts';
import { lookFirst, makeOnce, newSince } from './lookFirst.ts';

type Plan = { readonly id: number; readonly name: string };

/** A server that makes plans, and may fail before or after it has done so. */
function planner() {
  const plans: Plan[] = [{ id: 1, name: 'Picnic' }];
  let fault: { readonly isMade: boolean; readonly error: Error } | null = null;
  const make = lookFirst((name: string) => {
    // Remembers the ids from before the first try. Without this, `find` would take the old Picnic
    // with id 1 for the one just made.
    const isNew = newSince(plans);
    return {
      async send() {
        // The fault is cleared before it is thrown, so only the next `send` fails and the retry
        // gets through.
        const now = fault;
        fault = null;
        const plan = { id: plans.length + 1, name };
        // Without a fault this compares undefined with false, so the plan is added. Only an
        // explicit `isMade: false` skips it.
        if (now?.isMade !== false) plans.push(plan);
        if (now) throw now.error;
        return plan;
      },
      find: async () => plans.find(plan => isNew(plan) && plan.name === name),
    };
  });
  const failOnce = (error: Error, isMade: boolean) => {
    fault = { error, isMade };
  };
  return { plans, make, failOnce };
}

test.each([
  ['a lost answer', new TypeError('Failed to fetch'), true],
  ['a lost request', new TypeError('Failed to fetch'), false],
  ['a gateway that heard nothing', new ApiError(504, 'Gateway Timeout'), true],
  [
    'a connection that ended',
    new Error('Invocation canceled due to the underlying connection being closed.'),
    true,
  ],
  ['a refusal', new ApiError(403, 'You may not do this.'), false],
])('after %s, a second try makes one, and a third one more', async (_what, error, isMade) => {
  const { plans, make, failOnce } = planner();
  failOnce(error, isMade);
  await expect(make('Picnic')).rejects.toBe(error);
  expect(await make('Picnic')).toEqual({ id: 2, name: 'Picnic' });
  expect(plans).toHaveLength(2);
  // The second try settled the matter and the kept attempt is gone, so the same arguments now make
  // a plan with id 3.
  await make('Picnic');
  expect(plans).toHaveLength(3);
});

test('another file is something else', async () => {
  const sent: string[] = [];
  const add = lookFirst((clip: Blob) => ({
    async send() {
      sent.push(await clip.text());
      if (sent.length === 1) throw new TypeError('Failed to fetch');
      return sent.length;
    },
    find: async () => sent.length,
  }));
  // Files are told apart by size: 'boo' is kept under 3 bytes, while 'hooray' has 6 and starts an
  // attempt of its own. The last call has 3 bytes again, so `find` answers and nothing is sent.
  await expect(add(new Blob(['boo']))).rejects.toThrow('fetch');
  await add(new Blob(['hooray']));
  await add(new Blob(['boo']));
  expect(sent).toEqual(['boo', 'hooray']);
});

test('something else that is made meanwhile is not taken for it', async () => {
  const { plans, make, failOnce } = planner();
  failOnce(new TypeError('Failed to fetch'), false);
  await expect(make('Picnic')).rejects.toThrow();
  // Film night gets id 2 and is new since the first try, but its name differs. The retry therefore
  // finds nothing and sends Picnic, which gets id 3.
  await make('Film night');
  await make('Picnic');
  expect(plans.map(({ name }) => name)).toEqual(['Picnic', 'Film night', 'Picnic']);
});

test('what stands in a list is made once, and not at all while one cannot even look', async () => {
  const roles: Plan[] = [{ id: 1, name: 'Cook' }];
  // One entry for each request: the first look fails, the second look works, and the `send` after
  // it loses its answer. Later requests find the queue empty and succeed.
  const faults: (Error | null)[] = [new TypeError('Failed to fetch'), null, new TypeError('Failed to fetch')];
  const ask = (change: () => void) => {
    // The change comes before the fault, so a failing `send` has still added its role.
    change();
    const fault = faults.shift();
    if (fault) throw fault;
  };
  const make = makeOnce((name: string) => ({
    async list() {
      ask(() => undefined);
      return [...roles];
    },
    isIt: role => role.name === name,
    send: async () => ask(() => roles.push({ id: roles.length + 1, name })),
  }));
  await expect(make('Cook')).rejects.toThrow('fetch');
  expect(roles).toHaveLength(1);
  // This time the look works and the role is added with id 2, but the answer is lost. The third
  // call finds that role instead of adding another.
  await expect(make('Cook')).rejects.toThrow('fetch');
  expect(await make('Cook')).toEqual({ id: 2, name: 'Cook' });
  expect(roles).toHaveLength(2);
});
