// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { fill, openPageForEach, render } from '#core/testing/screen.ts';

openPageForEach('maya');

test('shows the character count only once when a text has reached its limit', async () => {
  const { NewIdeaForm } = await import('./NewIdeaForm.tsx');
  await render(() => <NewIdeaForm onClose={() => undefined} />);
  await fill('Details', 'a'.repeat(1_000));
  expect(document.body.textContent?.match(/1000\/1000/g)).toHaveLength(1);
});
