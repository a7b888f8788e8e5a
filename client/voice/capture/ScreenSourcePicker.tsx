import { useEffect } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { pickScreenSource, subscribeScreenSources, useScreenSources } from './screenSources.ts';

const ScreenSourceDialog = lazyComponent(() => import('./ScreenSourceDialog.tsx'));
const cancel = () => pickScreenSource(null);

/** Lets the user choose a screen or window whenever the desktop app asks for one. */
export function ScreenSourcePicker() {
  const isAsked = useScreenSources(state => state.sources !== null);
  useEffect(() => {
    subscribeScreenSources();
    return cancel;
  }, []);
  return isAsked && <ScreenSourceDialog onClose={cancel} />;
}
