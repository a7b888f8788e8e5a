import { useEffect, useEffectEvent } from 'react';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';

/** Makes the back button call `step`. Without a `step`, the button leaves the app as usual. */
export function useBackStep(step: (() => void) | null): void {
  const onBack = useEffectEvent((event: Event) => {
    if (!step) return;
    event.preventDefault();
    step();
  });
  useEffect(() => subscribeWindowEvent('quorvel:back', event => onBack(event)), []);
}
