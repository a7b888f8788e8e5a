// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { useFileDrop } from './useFileDrop.ts';

const onFiles = vi.fn();

function Chat() {
  const { handlers } = useFileDrop({ canAccept: () => true, onFiles });
  return (
    <p {...handlers}>
      <b>Cat</b>
    </p>
  );
}

/** Simulates dragging a picture, which browsers also offer as a file. */
function drag(...steps: readonly string[]) {
  const types = ['Files'];
  // `setData` adds to the same array that `types` exposes, so a mark set during `dragstart` is
  // still there in the later steps.
  const dataTransfer = { types, files: ['cat.png'], setData: (type: string) => types.push(type) };
  for (const step of steps) {
    const event = new Event(step, { bubbles: true, cancelable: true });
    // Starts at the inner element, so the event has to bubble to the paragraph's handlers and to
    // the listener on the document.
    document.querySelector('b')?.dispatchEvent(Object.assign(event, { dataTransfer }));
  }
}

afterEach(unmount);

test('accepts files from outside the page, but not a picture dragged within it', async () => {
  render(Chat);
  await waitForText('Cat');
  drag('dragstart', 'dragover', 'drop');
  expect(onFiles).not.toHaveBeenCalled();
  // Without `dragstart`, this new drag carries no mark.
  drag('dragover', 'drop');
  expect(onFiles).toHaveBeenCalledOnce();
});
