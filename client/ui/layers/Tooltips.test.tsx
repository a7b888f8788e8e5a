// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Tooltips } from './Tooltips.tsx';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a button that appears under a resting mouse shows its tooltip only after the mouse moves', async () => {
  vi.useFakeTimers();
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () =>
    root.render(
      <>
        <button type="button">Join</button>
        <button type="button" data-tip="Soundboard">
          🥁
        </button>
        <Tooltips />
      </>,
    ),
  );
  const [join, board] = document.querySelectorAll('button');
  const mouse = (type: string, target: Element | undefined, clientX: number) =>
    act(async () => {
      // Tooltips listens on the document, so the event must bubble.
      target?.dispatchEvent(
        new PointerEvent(type, { bubbles: true, pointerType: 'mouse', clientX, clientY: 9 }),
      );
      // 500 ms is longer than the 400 ms delay, so a scheduled tooltip is showing when this
      // returns.
      vi.advanceTimersByTime(500);
    });
  const tip = () => document.querySelector('.tip')?.textContent;

  await mouse('pointerdown', join, 5);
  // Same position as the press, 5 and 9, so the second button becomes the owner but no timer
  // starts.
  await mouse('pointerover', board, 5);
  expect(tip()).toBeUndefined();
  // Join has no tip, so this clears the owner. Otherwise the next event would find the second
  // button already the owner and return early.
  await mouse('pointerover', join, 6);
  await mouse('pointerover', board, 7);
  expect(tip()).toBe('Soundboard');
  await act(async () => root.unmount());
});
