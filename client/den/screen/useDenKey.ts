import { useEffect, useMemo, useState } from 'react';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomPhoto } from '#contract/places/rooms.ts';

/** Debounces rebuilds while the owner drags or types. */
const DECORATING_MS = 90;

type Shown = {
  readonly den: DenLayout | null;
  readonly photos: readonly RoomPhoto[];
  readonly isDecorating: boolean;
};

/** Returns a string that changes whenever the den must be rebuilt. Several quick changes count as one. */
export function useDenKey({ den, photos, isDecorating }: Shown): string {
  const key = useMemo(
    () => `${JSON.stringify(den)}|${photos.map(({ id, text }) => `${id} ${text}`).join()}`,
    [den, photos],
  );
  const [applied, setApplied] = useState(key);
  useEffect(() => {
    if (!isDecorating) return setApplied(key);
    const timer = setTimeout(setApplied, DECORATING_MS, key);
    return () => clearTimeout(timer);
  }, [key, isDecorating]);
  return applied;
}
