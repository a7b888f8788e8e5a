// @vitest-environment happy-dom
import { act, type ReactNode, useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { Dialog } from '../Dialog.tsx';
import { useFocusHandover } from './focusNear.ts';
import { useCoveredText } from './useCoveredText.ts';

// React checks this flag before it accepts `act`. Without it, updates log warnings about an
// unsupported environment.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function Call({ label }: { label: string }) {
  const screen = useRef<HTMLElement>(null);
  useFocusHandover(screen, true);
  return (
    <section ref={screen} aria-label={label}>
      <button type="button">Leave</button>
    </section>
  );
}

const root = createRoot(document.body.appendChild(document.createElement('div')));
/**
 * `docked` and `large` put `Call` at different places in the tree, so React unmounts one screen
 * and mounts another in the same commit, as when a call is enlarged.
 */
async function show(calls: 'none' | 'docked' | 'large') {
  await act(async () =>
    root.render(
      <>
        <main>
          <section aria-label="Conversation">{calls === 'docked' && <Call label="Docked call" />}</section>
        </main>
        {calls === 'large' && <Call label="Large call" />}
      </>,
    ),
  );
  // The cleanup in `useFocusHandover` decides inside a `setTimeout`. This timer is queued after
  // it, so the focus has settled when `show` returns.
  await new Promise(resolve => setTimeout(resolve));
}
const focused = () => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.tagName;
/**
 * Only focuses the button and doesn't click it. The handover needs the last focused element to be
 * inside the screen that disappears.
 */
const pressLeave = () => act(async () => document.querySelector('button')?.focus());

test('a call screen gets the focus when it opens, keeps it when it is enlarged, and passes it on when the call ends', async () => {
  await show('docked');
  expect(focused()).toBe('Docked call');
  await pressLeave();
  await show('large');
  expect(focused()).toBe('Large call');
  await pressLeave();
  await show('none');
  // The large screen's only ancestor is the root container. That contains `main`, so the focus
  // goes to `main` instead.
  expect(focused()).toBe('MAIN');

  // `main` still has the focus, so this screen doesn't take it. `pressLeave` has to move it
  // inside.
  await show('docked');
  await pressLeave();
  await show('none');
  expect(focused()).toBe('Conversation');
});

function Film({ isLarge }: { isLarge: boolean }) {
  const screen = useRef<HTMLElement>(null);
  useCoveredText(screen, isLarge);
  return <section ref={screen} aria-label="Film" />;
}

async function watch(isLarge: boolean, dialog?: ReactNode) {
  await act(async () =>
    root.render(
      <>
        <textarea aria-label="Message" enterKeyHint="send" />
        <main>
          <Film isLarge={isLarge} />
        </main>
        {dialog}
      </>,
    ),
  );
  await new Promise(resolve => setTimeout(resolve));
  return focused();
}

test('a film takes the focus while it covers the focused message field, then returns it', async () => {
  await watch(false);
  document.querySelector('textarea')?.focus();
  // The calls run in order on one mounted `Film`, so only `isLarge` changes and the effect cleans
  // up between them.
  expect([await watch(false), await watch(true), await watch(false)]).toEqual(['Message', 'Film', 'Message']);
});

test.each([
  ['Psst', 'MAIN'],
  ['', 'Message'],
])('if a field beside a film contains “%s” when both close, the focus moves to: %s', async (text, next) => {
  await watch(false);
  document.querySelector('textarea')?.focus();
  await watch(true, <input enterKeyHint="send" defaultValue={text} />);
  document.querySelector('input')?.focus();
  // “Psst” is an unsent message, so focusing the other message field could send its rest to the
  // wrong person. An empty field holds nothing to protect.
  expect(await watch(false)).toBe(next);
});

test.each([
  ['Send', <button key="send" type="button" aria-label="Send" />],
  ['Reason', <input key="reason" aria-label="Reason" />],
])(
  'a dialog above a film keeps the focus when the film appears and disappears: %s',
  async (name, control) => {
    const dialog = (
      <Dialog title="Report" onClose={() => undefined}>
        {control}
      </Dialog>
    );
    await watch(false);
    document.querySelector('textarea')?.focus();
    await watch(true);
    await watch(true, dialog);
    document.querySelector<HTMLElement>(`[aria-label=${name}]`)?.focus();
    // A focused button doesn't count as typing, so in the “Send” case only the `isLayerOpen` check
    // stops the film from returning the focus to the textarea.
    expect([await watch(false, dialog), await watch(true, dialog)]).toEqual([name, name]);
    await watch(false);
  },
);
