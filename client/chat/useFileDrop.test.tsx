// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { useFileDrop } from './useFileDrop.ts';

const onFiles = vi.fn();

function Chat() {
  const { handlers } = useFileDrop({ canTake: () => true, onFiles });
  return (
    <p {...handlers}>
      <b>Cat</b>
    </p>
  );
}

/** Browsers also offer a dragged picture as a file. */
function drag(...steps: readonly string[]) {
  const types = ['Files'];
  const dataTransfer = { types, files: ['cat.png'], setData: (type: string) => types.push(type) };
  for (const step of steps) {
    const event = new Event(step, { bubbles: true, cancelable: true });
    document.querySelector('b')?.dispatchEvent(Object.assign(event, { dataTransfer }));
  }
}

afterEach(unmount);

test('takes files from outside, but no copy of a picture that is dragged within the page', async () => {
  render(Chat);
  await waitForText('Cat');
  drag('dragstart', 'dragover', 'drop');
  expect(onFiles).not.toHaveBeenCalled();
  drag('dragover', 'drop');
  expect(onFiles).toHaveBeenCalledOnce();
});
