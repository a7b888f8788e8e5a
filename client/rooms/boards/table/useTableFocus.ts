/*
 * Aims the camera at the user's table from the side of their seat while `isActive` is true, and
 * clears that focus on deactivation or unmount.
 */
import { useEffect } from 'react';
import type { LoungeScene } from '../../scene/loungeScene.ts';
import type { SeatedTable } from './useSeatedTable.ts';

/** Position of the camera: its distance from the middle of the table towards the user's seat, and its height. */
const BACK = 1.7;
const HEIGHT = 2.5;

type FocusOptions = {
  readonly scene: Pick<LoungeScene, 'setTableFocus'>;
  readonly seated: SeatedTable;
  readonly isActive: boolean;
};

export function useTableFocus({ scene, seated, isActive }: FocusOptions): void {
  const { centre, feltY, roomSeats } = seated.place;
  const { x, z } = centre;
  const [seatX, seatZ] = roomSeats[seated.seat] ?? [x, z + 1];
  // Scales the line from centre to seat to the length `BACK`: a seat 3.4 away gives 0.5. `|| 1`
  // prevents division by zero.
  const share = BACK / (Math.hypot(seatX - x, seatZ - z) || 1);
  const [cameraX, cameraZ] = [x + (seatX - x) * share, z + (seatZ - z) * share];
  // Depends on plain numbers, because `seated` is a new object at each update.
  useEffect(() => {
    if (!isActive) return;
    scene.setTableFocus({ target: [x, feltY, z], position: [cameraX, HEIGHT, cameraZ] });
    return () => scene.setTableFocus(null);
  }, [scene, x, feltY, z, cameraX, cameraZ, isActive]);
}
