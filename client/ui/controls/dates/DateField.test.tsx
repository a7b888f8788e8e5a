// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { DateField } from './DateField.tsx';

afterEach(unmount);

// The five-digit year isn't a valid `Day`, so the calendar falls back to the month of `today`.
test.each([
  ['a year of five digits', '20277-01-05', 'May 2026'],
  ['the last month there is', '9999-12-24', 'December 9999'],
])('a day can be chosen from the calendar if the field contains %s', async (_, value, month) => {
  const choose = vi.fn();
  render(() => <DateField label="Seen on" value={value} today="2026-05-03" onChange={choose} />);
  await click('Open calendar');
  await waitForText(month);
  // The six weeks for December 9999 run into the year 10000. Those days are disabled and left out
  // here, so the last match is 9999-12-31.
  const days = [...document.querySelectorAll<HTMLButtonElement>('[data-day]:not(:disabled)')];
  days.at(-1)?.click();
  expect(choose).toHaveBeenCalledWith(expect.stringMatching(/^\d{4}-\d\d-\d\d$/));
});
