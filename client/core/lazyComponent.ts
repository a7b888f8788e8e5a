import { type ComponentType, createElement, lazy, Suspense } from 'react';
import { ignoreFailure } from './async.ts';

/**
 * A view whose code loads when it is first shown; until then it shows nothing. `preload` fetches the code ahead.
 *
 *   const SettingsDialog = lazyComponent(() => import('../settings/SettingsDialog.tsx').then(m => m.SettingsDialog));
 */
export function lazyComponent<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const Loaded = lazy(async () => ({ default: await load() }));
  return Object.assign(
    (props: Props) => createElement(Suspense, { fallback: null }, createElement(Loaded, props)),
    { preload: () => void ignoreFailure(load(), 'it is loaded again when it is shown') },
  );
}
