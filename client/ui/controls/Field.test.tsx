// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { Field } from './Field.tsx';

test('connects a field with its label and its error', () => {
  // Placed in the document so that ids can be resolved as a browser would.
  document.body.innerHTML = renderToStaticMarkup(
    <Field
      label="Password"
      hint="At least 8 characters"
      error="Too short"
      end={<button type="button">Show</button>}
    />,
  );
  const input = document.querySelector('input');
  // Follows an ARIA attribute to the element whose id it contains and returns that element's text.
  const textOf = (attribute: string) =>
    document.getElementById(input?.getAttribute(attribute) ?? '')?.textContent;

  expect(textOf('aria-labelledby')).toBe('Password');
  // The error takes the place of the hint, although both are given.
  expect(textOf('aria-describedby')).toBe('Too short');
  expect(input?.getAttribute('aria-invalid')).toBe('true');
  expect(document.querySelector('[role=alert]')?.textContent).toBe('Too short');
});

test('shows the character limit when a long field is full, because browsers cut pasted text silently', () => {
  const shown = (length: number) =>
    renderToStaticMarkup(<Field maxLength={500} value={'x'.repeat(length)} readOnly />);
  // One character below the limit, no count is shown, since `counted` isn't set.
  expect(shown(499)).not.toContain('/500');
  expect(shown(500)).toContain('500/500');
});
