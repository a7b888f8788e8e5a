import { create } from 'zustand';
import { isDesktop } from '../platform/platform.ts';
import { useAuth } from '../session/auth.ts';
import { confirmRoomSwitch, useRoom } from './room.ts';

/** The user id and the name of the den's owner. */
type Den = { readonly id: string; readonly name: string };

type DenVisit = {
  /** The den that should be on screen. */
  readonly open: Den | null;
  /**
   * Opens someone's den. Asks first if the user would leave another 3D room. Does nothing on
   * phones, which have no 3D rooms.
   */
  visit(ownerId: string, ownerName: string): Promise<void>;
  close(): void;
};

/** Phones have no 3D rooms, so everything that leads to one is hidden there. */
export const canVisitDens = (): boolean => isDesktop;

export function visitOwnDen(): void {
  const { user } = useAuth.getState();
  if (user) void useDenVisit.getState().visit(user.id, user.displayName);
}

export const useDenVisit = create<DenVisit>()(set => ({
  open: null,
  async visit(ownerId, ownerName) {
    if (!isDesktop || !(await confirmRoomSwitch(ownerId, `${ownerName}'s room`))) return;
    const { room, closeTablet, exit } = useRoom.getState();
    if (room?.id === ownerId) {
      closeTablet();
      return;
    }
    if (room) {
      room.close();
      exit(room.id);
    }
    set({ open: { id: ownerId, name: ownerName } });
  },
  close: () => set({ open: null }),
}));
