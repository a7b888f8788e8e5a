import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import type { BuildDenRoom } from '../scene/denRoom.ts';
import type { DenServices } from '../scene/loungeScene.ts';

/** What a den adds to its room. */
export type DenInRoom = {
  /** With each new one the den is built anew from `data`. */
  readonly key: string;
  readonly data: DenLayout;
  readonly build: BuildDenRoom;
  readonly tables: readonly RoomTable[];
  /** What stands on its dashboard. Without `onOpen`, that is all. */
  readonly dashboard?: { readonly text: string; readonly onOpen?: () => void };
  readonly isMusicPlaying: boolean;
  /** The owner is in the editor. */
  readonly isDecorating: boolean;
  /** A photo board was chosen, by its place among the items; −1 for the memories of the whole room. */
  onBoard(index: number): void;
  /** The record player was used. */
  onMusic(): void;
  /** Another piece was used. */
  onAction(action: string, itemIndex: number): void;
};

type Wishes = {
  /** The den as it is now. */
  den(): DenInRoom | undefined;
  openMemories(withPhoto: boolean): void;
  closeMemories(): void;
};

/** What the scene offers to use in a den. */
export const denServices = (
  { build }: DenInRoom,
  { den, openMemories, closeMemories }: Wishes,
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
