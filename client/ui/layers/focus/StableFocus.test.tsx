// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { StableFocus } from './StableFocus.tsx';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

type Page = { readonly names: readonly string[]; readonly off?: string };

/**
 * The tests share this root, so StableFocus stays mounted and keeps its candidates from one test
 * to the next.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')));
const show = ({ names, off }: Page) =>
  act(async () =>
    root.render(
      <StableFocus>
        {names.map(name => (
          <p key={name} title={`Around ${name}`}>
            <button type="button" title={name} disabled={name === off} />
            <input title={`Name of ${name}`} />
          </p>
        ))}
      </StableFocus>,
    ),
  );
const focused = () => document.activeElement?.getAttribute('title');
const focusControl = (name: string) =>
  act(async () => document.querySelector<HTMLElement>(`[title="${name}"]`)?.focus());

test.each(['Tile', 'Name of Tile'])(
  'when %s disappears, the area around the next control gets the focus, not the control itself',
  async left => {
    await show({ names: ['Tile', 'Unmute'] });
    await focusControl(left);
    // After either control, the first candidate that remains is the Unmute button, and the
    // paragraph around it gets the focus.
    await show({ names: ['Unmute'] });
    expect(focused()).toBe('Around Unmute');
  },
);

test('a disabled control gets the focus back when it is enabled, unless the focus has moved on', async () => {
  const names = ['Undo', 'Save'];
  await show({ names });
  await focusControl('Undo');
  // The field beside the disabled Undo is the next tab stop, so the focus goes to their common
  // paragraph, not to the one around Save.
  await show({ names, off: 'Undo' });
  expect(focused()).toBe('Around Undo');
  await show({ names });
  expect(focused()).toBe('Undo');

  await show({ names, off: 'Undo' });
  // Focusing Save starts a new list of candidates and forgets the substitute, so enabling Undo
  // changes nothing.
  await focusControl('Save');
  await show({ names });
  expect(focused()).toBe('Save');
});

test('the focus does not return to a control that the user has left', async () => {
  await show({ names: ['Undo'] });
  await focusControl('Undo');
  // The button is still there and enabled after the blur, so the candidates are dropped and adding
  // Save moves no focus.
  await act(async () => document.querySelector('button')?.blur());
  await show({ names: ['Undo', 'Save'] });
  expect(document.activeElement).toBe(document.body);
});

test('does not move the focus back to the page when a focused button in a notice above disappears', async () => {
  const invite = document.body.appendChild(document.createElement('button'));
  await show({ names: ['Unmute'] });
  await focusControl('Unmute');
  // This button lies outside StableFocus, so focusing it empties the candidates. Its removal then
  // leaves the body active, which alone would look like a lost focus.
  await act(async () => invite.focus());
  invite.remove();
  await show({ names: ['Unmute', 'Tile'] });
  expect(document.activeElement).toBe(document.body);
});
