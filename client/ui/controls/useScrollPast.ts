import { type ChangeEvent, useRef } from 'react';

/**
 * Returns props for a slider that undo accidental changes. Phones move a slider at the first touch, even if the finger only
 * scrolls the page. A value that changes by itself, such as the position of a film, is not reset.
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
