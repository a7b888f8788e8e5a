// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { anchorScroll } from './anchorScroll.ts';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('keeps the visible content in place when the page becomes wider, even below a long list', () => {
  // Holds the observer's callback, so that the test can report a resize itself.
  let resize: () => void = () => undefined;
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(callback: () => void) {
        resize = callback;
      }
      observe = () => undefined;
    },
  );
  const page = document.createElement('div');
  const [gap, last] = [document.createElement('p'), document.createElement('p')];
  page.append(gap, last);
  document.body.append(page);
  let width = 400;
  let gapHeight = 90_000;
  // There is no real layout here, so sizes are simulated. The getters and mocks read `width`,
  // `gapHeight` and the scroll position at each call.
  Object.defineProperties(page, { offsetWidth: { get: () => width }, clientHeight: { value: 600 } });
  vi.spyOn(page, 'getBoundingClientRect').mockImplementation(() => new DOMRect(0, 0, width, 600));
  vi.spyOn(gap, 'getBoundingClientRect').mockImplementation(
    () => new DOMRect(0, -page.scrollTop, width, gapHeight),
  );
  vi.spyOn(last, 'getBoundingClientRect').mockImplementation(
    () => new DOMRect(0, gapHeight - page.scrollTop, width, 100),
  );
  last.checkVisibility = () => true;
  anchorScroll(page);

  const getTopAfterTurning = (top: number) => {
    [width, gapHeight] = [400, 90_000];
    // Back to the narrow width first, because `anchorScroll` ignores scrolling while the width
    // differs from the one it last saw.
    resize();
    page.scrollTop = top;
    page.dispatchEvent(new Event('scroll'));
    [width, gapHeight] = [900, 30_000];
    resize();
    return page.scrollTop;
  };
  // `last` is 100 below the top. When the gap shrinks by 60,000, the position must do so too.
  expect(getTopAfterTurning(89_900)).toBe(29_900);
  // Here `last` is 40,000 below the top, outside the 600 visible, so there is no anchor.
  expect(getTopAfterTurning(50_000)).toBe(50_000);
});
