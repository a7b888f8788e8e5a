// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { SteadyFocus } from './SteadyFocus.tsx';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

type Page = { readonly buttons: readonly string[]; readonly off?: string };

const root = createRoot(document.body.appendChild(document.createElement('div')));
const show = ({ buttons, off }: Page) =>
  act(async () =>
    root.render(
      <SteadyFocus>
        {buttons.map(name => (
          <button key={name} type="button" disabled={name === off}>
            {name}
          </button>
        ))}
      </SteadyFocus>,
    ),
  );
/**
 * With the focus lost, this is the text of the whole body, such as UndoSave for two buttons, so it
 * can't pass for one name.
 */
const focused = () => document.activeElement?.textContent;
const come = (name: string) =>
  act(async () => [...document.querySelectorAll('button')].find(one => one.textContent === name)?.focus());

test('the keyboard keeps its place when a control goes, and comes back to one that was switched off', async () => {
  const buttons = ['Undo', 'Delete', 'Save'];
  await show({ buttons });
  await come('Delete');
  // What is remembered is Delete and the controls after it, so the place moves on to Save and not
  // back to Undo.
  await show({ buttons: ['Undo', 'Save'] });
  expect(focused()).toBe('Save');

  await show({ buttons });
  await come('Undo');
  await show({ buttons, off: 'Undo' });
  expect(focused()).toBe('Delete');
  // Undo still heads the remembered list, and the change of its disabled attribute sets off the
  // observer.
  await show({ buttons });
  expect(focused()).toBe('Undo');

  // A focus that has moved on meanwhile stays where it is.
  await show({ buttons, off: 'Undo' });
  // Focusing Save replaces the remembered list with one that starts at Save, so Undo is no longer
  // in it.
  await come('Save');
  await show({ buttons });
  expect(focused()).toBe('Save');
});

test('the focus does not return to a control that was left', async () => {
  await show({ buttons: ['Name'] });
  await come('Name');
  // The blur leaves an enabled button in the page and the body active, which empties the list
  // before Save is added.
  await act(async () => document.querySelector('button')?.blur());
  await show({ buttons: ['Name', 'Save'] });
  expect(document.activeElement).toBe(document.body);
});

test('after a press by mouse that leaves the focus where it is, no control takes over from one that goes', async () => {
  await show({ buttons: ['Tile', 'Unmute'] });
  await come('Tile');
  // Dispatching this event doesn't itself move the focus, so Tile still has it when the next
  // render removes it.
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  await show({ buttons: ['Unmute'] });
  expect(document.activeElement).toBe(document.body);
});

test('who writes in a field that goes writes on in no other, and presses nothing', async () => {
  const showRows = (...names: readonly string[]) =>
    act(async () =>
      root.render(
        <SteadyFocus>
          {names.map(name => (
            <p key={name}>
              <input aria-label={name} />
              <button type="button">Delete {name}</button>
            </p>
          ))}
        </SteadyFocus>,
      ),
    );
  await showRows('attic', 'cellar');
  await act(async () => document.querySelector('input')?.focus());
  // The next tab stop is the field of cellar, so the paragraph around it gets the focus. Keys
  // typed for attic then neither change that field nor press its button.
  await showRows('cellar');
  expect(document.activeElement, 'where the Tab key goes on').toBe(document.querySelector('p'));
});
