import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import type { BuildDenRoom } from '../scene/denRoom.ts';
import type { DenServices } from '../scene/loungeScene.ts';

export type DenInRoom = {
  /** Changes whenever the den must be rebuilt from `data`. */
  readonly key: string;
  readonly data: DenLayout;
  readonly build: BuildDenRoom;
  readonly tables: readonly RoomTable[];
  /** Text on the den's dashboard. Without `onOpen`, the dashboard can't be opened. */
  readonly dashboard?: { readonly text: string; readonly onOpen?: () => void };
  readonly isMusicPlaying: boolean;
  readonly isDecorating: boolean;
  /**
   * Called when the user opens a photo board, with its index in the den's items. −1 means the memories of the whole room.
   */
  onBoard(index: number): void;
  onMusic(): void;
  /** Called when the user uses any other interactive piece of furniture. */
  onAction(action: string, itemIndex: number): void;
};

type RoomActions = {
  /** Returns the latest version of the den. */
  den(): DenInRoom | undefined;
  openMemories(withPhoto: boolean): void;
  closeMemories(): void;
};

export const createDenServices = (
  { build }: DenInRoom,
  { den, openMemories, closeMemories }: RoomActions,
): DenServices => ({
  build,
  isDecorating: () => den()?.isDecorating ?? false,
  onOpenDashboard: () => den()?.dashboard?.onOpen?.(),
  onOpenMemories(board) {
    den()?.onBoard(board ?? -1);
    if (board === undefined) openMemories(false);
    else closeMemories();
  },
  onOpenMusic: () => den()?.onMusic(),
  onDenAction(action, itemIndex) {
    if (action !== 'photo') {
      den()?.onAction(action, itemIndex);
      return;
    }
    den()?.onBoard(-1);
    openMemories(true);
  },
});
