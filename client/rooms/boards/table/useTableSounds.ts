import { useEffect, useRef } from 'react';
import type { LoungeScene } from '../../scene/loungeScene.ts';
import { getTableCues, getTableSoundState, type TableSoundState } from './tableCues.ts';
import type { SeatedTable } from './useSeatedTable.ts';

const END_CUE_AFTER_MS = 350;

/**
 * Plays the sounds of the game at the user's table. If the user joins during a game, the next move makes the first sound.
 */
export function useTableSounds(scene: Pick<LoungeScene, 'tableSound'>, { replica }: SeatedTable): void {
  const before = useRef<TableSoundState | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    const now = replica ? getTableSoundState(replica) : null;
    const cues = before.current && now ? getTableCues(before.current, now) : {};
    before.current = now;
    if (cues.now) scene.tableSound(cues.now);
    const { later } = cues;
    if (later) timer.current = setTimeout(() => scene.tableSound(later), END_CUE_AFTER_MS);
  });
  useEffect(() => () => clearTimeout(timer.current), []);
}
