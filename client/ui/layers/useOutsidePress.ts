import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { Anchor } from './usePlacement.ts';

/**
 * Reports a press outside a layer. A press on the control that opened it does not count: that control closes it itself.
 */
export function useOutsidePress(layer: RefObject<HTMLElement | null>, at: Anchor, onPress: () => void): void {
  const report = useEffectEvent(onPress);
  useEffect(() => {
    const onPointerDown = ({ target }: PointerEvent) => {
      if (!(target instanceof Node) || layer.current?.contains(target)) return;
      if (at instanceof Element && at.contains(target)) return;
      // The scrim that phones show behind a layer waits for the whole tap, which would else hit what lies under it.
      if (target instanceof Element && target.matches('.scrim')) return;
      report();
    };
    document.addEventListener('pointerdown', onPointerDown);
    return () => document.removeEventListener('pointerdown', onPointerDown);
  }, [layer, at]);
}
