// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { ignoreSecondClicks } from './doubleClicks.ts';

// Called once for the whole file, because the function returns nothing that could remove its
// listener.
ignoreSecondClicks();

test('a double click does not press what the first click has put there, but a lasting button counts every click', () => {
  const accepted: string[] = [];
  document.body.innerHTML = '<button>Maya</button><button>Theo</button>';
  for (const button of document.querySelectorAll('button'))
    button.onclick = () => {
      accepted.push(button.textContent);
      if (button.nextSibling) button.remove();
    };
  // The first click removes Maya. The 2 then hits Theo, which is not the pressed control, and is
  // dropped. The following 1, 2 and 3 all hit Theo and count.
  for (const detail of [1, 2, 1, 2, 3])
    document.querySelector('button')?.dispatchEvent(new MouseEvent('click', { detail, bubbles: true }));
  expect(accepted).toEqual(['Maya', 'Theo', 'Theo', 'Theo']);
});
