import { create } from 'zustand';
import { emitWindowEvent } from '../page/windowEvents.ts';
import { isDesktop } from '../platform/platform.ts';

/** The 3D room that the user is in. Its id is the id of the voice channel, or of the owner for a den. */
type EnteredRoom = { readonly id: string; readonly name: string; readonly close: () => void };

type RoomState = {
  readonly room: EnteredRoom | null;
  /** The voice channel whose 3D room should be open. */
  readonly serverRoomId: string | null;
  /** True if the rest of the app is shown as a tablet over the room. */
  readonly tabletOpen: boolean;
  /** Number of visitors waiting at the door of the user's den. */
  readonly entryRequestCount: number;
  /** Set while the user is asked whether to leave the room for another one. */
  readonly switchRequest: { readonly name: string; readonly resolve: (leaves: boolean) => void } | null;
  /** The voice channel whose room opens by itself when the user has joined it. */
  readonly autoEnterChannelId: string | null;
};

/** True if a 3D room fills the window: the user is in one, and the tablet with the rest of the app is closed. */
export const isRoomCovering = ({ room, tabletOpen }: Pick<RoomState, 'room' | 'tabletOpen'>): boolean =>
  room !== null && !tabletOpen;

type RoomActions = {
  enter(room: EnteredRoom): void;
  /** Does nothing if the user has already moved to another room. */
  exit(roomId: string): void;
  /** Opens the 3D room of the joined voice channel. */
  launch(channelId: string): void;
  closeServer(): void;
  openTablet(): void;
  closeTablet(): void;
};

export const useRoom = create<RoomState & RoomActions>()((set, get) => ({
  room: null,
  serverRoomId: null,
  tabletOpen: false,
  entryRequestCount: 0,
  switchRequest: null,
  autoEnterChannelId: null,

  enter: room => set({ room, tabletOpen: false }),
  exit(roomId) {
    if (get().room?.id !== roomId) return;
    get().switchRequest?.resolve(false);
    set({ room: null, tabletOpen: false });
  },
  launch(serverRoomId) {
    if (isDesktop) set({ serverRoomId });
  },
  closeServer: () => set({ serverRoomId: null }),
  openTablet() {
    if (get().room) set({ tabletOpen: true });
  },
  closeTablet: () => set({ tabletOpen: false }),
}));

/**
 * Call this before something takes the user out of their 3D room. Asks them, and returns whether they agreed. `name` is
 * where they would go. `until` cancels the question.
 */
export async function confirmRoomSwitch(roomId: string, name: string, until?: AbortSignal): Promise<boolean> {
  const { room, switchRequest } = useRoom.getState();
  if (!room || room.id === roomId) {
    useRoom.setState({ autoEnterChannelId: null });
    return true;
  }
  // One question at a time. A second one is refused, not queued.
  if (switchRequest) return false;
  return new Promise(answer => {
    const end = (leaves: boolean) => () => {
      useRoom.setState({ autoEnterChannelId: leaves ? roomId : null });
      answer(leaves);
    };
    const resolve = (leaves: boolean) => {
      useRoom.setState({ switchRequest: null });
      const [proceed, stay] = [end(true), end(false)];
      // If the current den has unsaved changes, it asks about them first.
      if (!leaves) stay();
      else if (emitWindowEvent('den:leave-request', { proceed, stay })) proceed();
    };
    const request = { name, resolve };
    useRoom.setState({ switchRequest: request });
    until?.addEventListener('abort', () => {
      if (useRoom.getState().switchRequest === request) resolve(false);
    });
  });
}
