// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { showToast, useToastMessage } from '../notifications/toastMessage.ts';
import { renderHook } from '../testing/renderHook.ts';
import { ALWAYS_RUN, useAction } from './useAction.ts';

/** An action that runs until the test calls `succeed` or `fail`. */
function slowAction() {
  let succeed: (text?: string) => void = () => undefined;
  let fail: (why: string) => void = () => undefined;
  // The promise runs its callback at once, so both placeholders are replaced before the function
  // returns.
  const end = new Promise<string | undefined>((resolve, reject) => {
    succeed = resolve;
    fail = why => reject(new Error(why));
  });
  let runs = 0;
  const action = () => {
    runs += 1;
    return end;
  };
  // `runs` is a function because a plain number would stay at 0 in the returned object.
  return { action, runs: () => runs, succeed, fail };
}

test('ignores a second press for the same item while the first is running, unless `changed` is ALWAYS_RUN', async () => {
  const view = renderHook(useAction);
  const films = ['heat', 'heat', 'alien', ALWAYS_RUN, ALWAYS_RUN].map(changed => ({
    changed,
    ...slowAction(),
  }));
  // All five start before React can render again, so the second `heat` must be ignored without
  // waiting for new state.
  const presses = films.map(({ action, changed }) => view.current().run({ changed }, action));
  await act(async () => undefined);
  expect(films.map(film => film.runs())).toEqual([1, 0, 1, 1, 1]);
  expect(view.current().isBusyWith('alien')).toBe(true);

  await act(async () => {
    // This also ends the ignored film's promise, which nothing waits for. Its press returned false
    // without calling the action.
    for (const film of films) film.succeed();
    expect(await Promise.all(presses)).toEqual([true, false, true, true, true]);
  });
  expect(view.current()).toMatchObject({ busy: false, outcome: null });
});

test('keeps the error text until the next try', async () => {
  const view = renderHook(useAction);
  const [failing, fine, next] = [slowAction(), slowAction(), slowAction()];
  // `void` keeps `act` from waiting for the action, which ends only later in the test.
  const start = ({ action }: typeof fine, changed: string) =>
    act(async () => void view.current().run({ changed }, action));
  await start(failing, 'heat');
  await start(fine, 'alien');
  await act(async () => failing.fail('The list is gone.'));
  await act(async () => fine.succeed('Saved.'));
  // `alien` succeeded after `heat` had failed, yet its text doesn't replace the error.
  expect(view.current().outcome).toMatchObject({ text: 'The list is gone.', isError: true });

  await start(next, 'heat');
  // The error goes away as soon as the next try starts, not when it ends.
  expect(view.current().error).toBe('');
  await act(async () => next.succeed('Saved.'));
  expect(view.current().outcome).toMatchObject({ text: 'Saved.' });

  // Results that aren't texts are ignored, such as the record that a request returns.
  await act(async () => void view.current().run({}, async () => ({ id: 7 })));
  expect(view.current().outcome).toBeNull();
});

test('an action returns false if its view has closed, and an error is shown only next to the item it is about', async () => {
  const view = renderHook(useAction);
  const [kept, left] = [slowAction(), slowAction()];
  await act(async () => void view.current().run({ changed: 'heat' }, kept.action));
  await act(async () => kept.fail('The list is gone.'));
  expect(['heat', 'alien'].map(film => view.current().getErrorFor(film))).toEqual(['The list is gone.', '']);

  let press: Promise<boolean> | undefined;
  await act(async () => {
    // The promise is kept outside `act`, so that it can be awaited after the view is gone.
    press = view.current().run({}, left.action);
  });
  view.unmount();
  left.succeed();
  expect(await press).toBe(false);
});

test('after the view has closed, shows what failed and why, but only for actions with an `errorText`', async () => {
  // The toast store is shared by the whole module, so a message left there would break the check
  // for null below.
  showToast(null);
  const view = renderHook(useAction);
  // Both use ALWAYS_RUN, so the second starts although the first is still running.
  const [refresh, block] = [slowAction(), slowAction()];
  const presses = [
    view.current().run({ changed: ALWAYS_RUN }, refresh.action),
    view.current().run({ errorText: 'Could not block Sam.', changed: ALWAYS_RUN }, block.action),
  ];
  await act(async () => view.unmount());
  refresh.fail('Offline.');
  // Waits until the failure has been handled. Checking earlier would find no toast even if one
  // were about to appear. This also shows that a failed action doesn't make `run` reject.
  await presses[0];
  expect(useToastMessage.getState().message).toBeNull();
  block.fail('Flooded.');
  await presses[1];
  // The title comes from `errorText`, the text from the error's own message.
  expect(useToastMessage.getState().message).toEqual({ title: 'Could not block Sam.', text: 'Flooded.' });
});
