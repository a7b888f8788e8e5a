import type { NavTarget } from '../notices/navTarget.ts';

const OPEN_TARGET = 'quorvel:open-target';

/** Hears the window events of that name which carry a detail. Gives the function that ends it. */
export function onDetail<Detail>(name: string, callback: (detail: Detail) => void): () => void {
  const listen = (event: Event) => {
    if (event instanceof CustomEvent && event.detail) callback(event.detail);
  };
  window.addEventListener(name, listen);
  return () => window.removeEventListener(name, listen);
}

/** Asks the workspace to go there, from outside of it. */
export function openTarget(target: NavTarget): void {
  window.dispatchEvent(new CustomEvent(OPEN_TARGET, { detail: target }));
}

export const onOpenTarget = (callback: (target: NavTarget) => void): (() => void) =>
  onDetail(OPEN_TARGET, callback);
