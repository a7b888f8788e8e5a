import { type ChangeEvent, useRef } from 'react';

/**
 * For a slider: phones move it at the first touch, even of a finger that goes on to scroll the page. Then it goes back. What
 * has moved by itself meanwhile, as a film does, stays.
 */
export function useScrollPast(value: number, onChange: (value: number) => void) {
  const movedFrom = useRef<number>(undefined);
  return {
    onPointerDown() {
      movedFrom.current = undefined;
    },
    onChange({ target }: ChangeEvent<HTMLInputElement>) {
      movedFrom.current ??= value;
      onChange(target.valueAsNumber);
    },
    onPointerCancel: () => movedFrom.current !== undefined && onChange(movedFrom.current),
  };
}
