// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { Failure } from '#core/requests/failure.ts';
import { click, fill, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { type ConfirmRequest, useConfirm } from './AskDialog.tsx';

afterEach(() => {
  unmount();
  // Forgets the recorded calls but keeps the implementation, because `run` is shared by the whole
  // file.
  run.mockClear();
});

const pressEscape = () =>
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));

/**
 * These settle the promise of the latest `run` call. Each call overwrites both, so the first
 * change has to be finished before the second one starts.
 */
let finish: (() => void) | undefined;
let refuse: ((why: Error) => void) | undefined;
const run = vi.fn(
  () =>
    new Promise<void>((resolve, reject) => {
      finish = resolve;
      refuse = reject;
    }),
);
const about = (name: string): ConfirmRequest => ({
  title: `Suspend ${name}?`,
  body: 'They are signed out.',
  label: 'Suspend',
  reason: true,
  run,
});

/**
 * Both buttons share one `useConfirm`, so the result of Theo's change can arrive while Noor's
 * dialog is open.
 */
function People() {
  const { ask, dialog } = useConfirm();
  return (
    <>
      {['Theo', 'Noor'].map(name => (
        <button key={name} type="button" onClick={() => ask(about(name))}>
          {name}
        </button>
      ))}
      {dialog}
    </>
  );
}

test('after Escape, the next dialog stays open when the change finishes, and a late error appears as a toast', async () => {
  render(People);
  await click('Theo');
  await fill('Reason (kept in the audit log)', 'Sold the lamp');
  await click('Suspend');
  await vi.waitFor(() => expect(run).toHaveBeenCalledWith('Sold the lamp'));

  pressEscape();
  await click('Noor');
  await waitForText('Suspend Noor?');
  finish?.();
  // Gives the finished change time to take effect. Without the wait, the check would pass before a
  // wrongly closed dialog could disappear.
  await new Promise(resolve => setTimeout(resolve, 50));
  expect(getScreenText()).toContain('Suspend Noor?');

  await click('Suspend');
  await vi.waitFor(() => expect(run).toHaveBeenCalledTimes(2));
  pressEscape();
  await vi.waitFor(() => expect(getScreenText()).not.toContain('Suspend Noor?'));
  // The dialog that started this change is gone by now, so the error has no place there and has to
  // show up in the toast state.
  refuse?.(new Failure('refused', 'Noor owns this place.', 403));
  const news = { title: 'Something went wrong.', text: 'Noor owns this place.' };
  await vi.waitFor(() => expect(useToastMessage.getState().message).toEqual(news));
});
