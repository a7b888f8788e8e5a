// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { useNews } from '#core/notifications/news.ts';
import { Failure, UNREACHABLE } from '#core/requests/failure.ts';
import { fill, leave, onScreen, press, see, show } from '#core/testing/screen.ts';
import { type ConfirmRequest, useAsk } from './AskDialog.tsx';

afterEach(() => {
  leave();
  run.mockClear();
});

const pressEscape = () =>
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));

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
  title: `Suspend ${name.split(' ')[0]}?`,
  about: name,
  body: 'They are signed out.',
  label: 'Suspend',
  reason: true,
  run,
});

function People() {
  const { ask, dialog } = useAsk();
  return (
    <>
      {['Theo', 'Theo Lamb', 'Noor'].map(name => (
        <button key={name} type="button" onClick={() => ask(about(name))}>
          {name}
        </button>
      ))}
      {dialog}
    </>
  );
}

const reason = () => document.querySelector<HTMLInputElement>('[role="alertdialog"] input')?.value;
const goBack = async () => {
  pressEscape();
  await vi.waitFor(() => expect(onScreen()).not.toContain('Suspend Theo?'));
};

test('a typed reason survives an accidental Escape, and a delayed answer does not close the next dialog', async () => {
  show(People);
  await press('Theo');
  await fill('Reason (kept in the audit log)', 'Sold the lamp');
  await goBack();
  // Another person with the same first name.
  await press('Theo Lamb');
  await vi.waitFor(() => expect(reason()).toBe(''));
  await goBack();
  await press('Theo');
  await press('Suspend');
  await vi.waitFor(() => expect(run).toHaveBeenCalledWith('Sold the lamp'));

  pressEscape();
  await press('Noor');
  await see('Suspend Noor?');
  finish?.();
  await new Promise(resolve => setTimeout(resolve, 50));
  expect(onScreen()).toContain('Suspend Noor?');

  // The dialog is closed before the action fails, so the error is shown without it.
  await press('Suspend');
  await vi.waitFor(() => expect(run).toHaveBeenCalledTimes(2));
  pressEscape();
  refuse?.(new Error('Noor owns this place.'));
  await see('Suspend Noor? Noor owns this place.');

  await press('Noor');
  await press('Suspend');
  await vi.waitFor(() => expect(run).toHaveBeenCalledTimes(3));
  leave();
  refuse?.(new Failure('refused', 'Noor owns this place.', 403));
  const news = { title: '“Suspend” failed', text: 'Suspend Noor? Noor owns this place.' };
  await vi.waitFor(() => expect(useNews.getState().news).toEqual(news));
});

test('a second press after a lost answer closes the dialog, because the first one had worked', async () => {
  show(People);
  await press('Theo');
  for (const failure of [new Failure('unknown', UNREACHABLE), new Failure('refused', 'Gone.', 409)]) {
    run.mockRejectedValueOnce(failure);
    await press('Suspend');
    await vi.waitFor(() => expect(run).toHaveBeenCalledTimes(failure.status ? 2 : 1));
  }
  await vi.waitFor(() => expect(onScreen()).not.toContain('Suspend Theo?'));
  expect(onScreen()).not.toContain('Gone.');
});
