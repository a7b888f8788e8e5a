import { useRef } from 'react';

/**
 * For a slider: phones move it at the first touch, even of a finger that goes on to scroll the page. Then it goes back.
 */
export function useScrollPast(value: number, onChange: (value: number) => void) {
  const touchedAt = useRef(value);
  return {
    onPointerDown() {
      touchedAt.current = value;
    },
    onPointerCancel: () => value !== touchedAt.current && onChange(touchedAt.current),
  };
}
