import { useEffect, useEffectEvent } from 'react';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';

/** Takes the back button for a step back in here. Without a `step` it leaves the app, as ever. */
export function useBackStep(step: (() => void) | null): void {
  const onBack = useEffectEvent((event: Event) => {
    if (!step) return;
    event.preventDefault();
    step();
  });
  useEffect(() => subscribeWindowEvent('quorvel:back', event => onBack(event)), []);
}
