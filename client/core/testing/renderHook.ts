import { act, createElement } from 'react';
import { createRoot } from 'react-dom/client';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function Probe({ run }: { readonly run: () => void }) {
  run();
  return null;
}

/**
 * Mounts a view that only uses a hook. Returns the hook's current result, and functions to render it again and unmount it.
 */
export function renderHook<Result>(hook: () => Result) {
  const root = createRoot(document.createElement('main'));
  const results: Result[] = [];
  const render = () =>
    act(() => root.render(createElement(Probe, { run: () => void results.splice(0, 1, hook()) })));
  render();
  return {
    current: () => results[0] as Result,
    rerender: render,
    unmount: () => act(() => root.unmount()),
  };
}
