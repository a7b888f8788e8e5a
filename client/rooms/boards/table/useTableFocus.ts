import { useEffect } from 'react';
import type { LoungeScene } from '../../scene/loungeScene.ts';
import type { SeatedTable } from './useSeatedTable.ts';

/** Where the camera stands: so far from the table's middle towards the user's seat, and so high. */
const BACK = 1.7;
const HEIGHT = 2.5;

type FocusOptions = {
  readonly scene: Pick<LoungeScene, 'setTableFocus'>;
  readonly seated: SeatedTable;
  readonly isActive: boolean;
};

/** Lets the camera look down on the table from the user's seat. */
export function useTableFocus({ scene, seated, isActive }: FocusOptions): void {
  const { place, seat } = seated;
  useEffect(() => {
    if (!isActive) return;
    const { centre, feltY, roomSeats } = place;
    const [x, z] = roomSeats[seat] ?? [centre.x, centre.z + 1];
    const far = Math.hypot(x - centre.x, z - centre.z) || 1;
    const towards = (along: number) => (along / far) * BACK;
    scene.setTableFocus({
      target: [centre.x, feltY, centre.z],
      position: [centre.x + towards(x - centre.x), HEIGHT, centre.z + towards(z - centre.z)],
    });
    return () => scene.setTableFocus(null);
  }, [scene, place, seat, isActive]);
}
