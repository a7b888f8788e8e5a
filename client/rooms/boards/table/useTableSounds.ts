import { useEffect, useRef } from 'react';
import type { LoungeScene } from '../../scene/loungeScene.ts';
import { type HeardTable, heardTable, tableCues } from './tableCues.ts';
import type { SeatedTable } from './useSeatedTable.ts';

const END_CUE_AFTER_MS = 350;

/**
 * Plays the sounds of the game at the user's table. If the user joins during a game, the next move makes the first sound.
 */
export function useTableSounds(
  scene: Pick<LoungeScene, 'tableSound'>,
  { replica, isLost }: SeatedTable,
): void {
  const before = useRef<HeardTable | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    const now = replica && !isLost ? heardTable(replica) : null;
    const cues = before.current && now ? tableCues(before.current, now) : {};
    before.current = now;
    if (cues.now) scene.tableSound(cues.now);
    const { later } = cues;
    if (later) timer.current = setTimeout(() => scene.tableSound(later), END_CUE_AFTER_MS);
  });
  useEffect(() => () => clearTimeout(timer.current), []);
}
