import { create } from 'zustand';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { DenStats } from '#contract/places/denStats.ts';
import type { RoomMemories, RoomPhoto } from '#contract/places/rooms.ts';
import { createLatestCheck, ignoreFailure } from '#core/async.ts';
import { combineStops } from '#core/listeners.ts';
import { reuseEqualItems, reuseIfEqual } from '#core/records/equalRecords.ts';
import { getFailureText } from '#core/requests/failure.ts';
import type { LoungeSession } from '#rooms/session/loungeSession.ts';
import { subscribeRoomEvents } from '#rooms/session/subscribeRoomEvents.ts';
import { moveItem } from '#ui/rows/reorder/reorder.ts';
import { denApi } from '../../denApi.ts';
import { createDecorating, type DecoratingState } from './decorating.ts';

export const NOT_OPENED = 'Could not open this den.';

type DenSessionState = DecoratingState & {
  /** The den as last saved. Null until it has loaded. */
  readonly den: DenLayout | null;
  readonly photos: readonly RoomPhoto[];
  readonly stats: DenStats | null;
  /** Why the den can't be shown. */
  readonly error: string;
  /** These increase when the guestbook or the uploaded tracks must be loaded again. */
  readonly notesVersion: number;
  readonly tracksVersion: number;
};

const INITIAL_STATE: DenSessionState = {
  den: null,
  draft: null,
  photos: [],
  stats: null,
  error: '',
  isSaving: false,
  saveError: '',
  notesVersion: 0,
  tracksVersion: 0,
};

/** Creates the data for a visit to a den, and the actions that the user can take there. */
export function createDenSession(ownerId: string) {
  const useDenSessionState = create<DenSessionState>()(() => INITIAL_STATE);
  const { getState: get, setState: set } = useDenSessionState;
  /**
   * Call these before loading, and when newer data arrives: earlier requests are no longer the latest, so
   * their responses are ignored.
   */
  const startDenLoad = createLatestCheck();
  const startPhotosLoad = createLatestCheck();
  const startStatsLoad = createLatestCheck();
  let session: LoungeSession | null = null;
  let stopFollowing: () => void = () => undefined;
  /** Keeps the current object if the den hasn't changed, because every new object rebuilds the room. */
  const updateDen = (den: DenLayout) => {
    startDenLoad();
    set({ den: reuseIfEqual(get().den, den) });
  };

  async function loadDen() {
    const isLatest = startDenLoad();
    try {
      const den = await denApi.den(ownerId);
      if (isLatest()) updateDen(den);
    } catch (failure) {
      // Keep showing a den that has already loaded.
      if (isLatest() && !get().den) set({ error: getFailureText(failure, NOT_OPENED) });
    }
  }
  async function loadPhotos() {
    const isLatest = startPhotosLoad();
    const { photos } = await denApi.memories(ownerId);
    if (isLatest()) set({ photos: reuseEqualItems(get().photos, photos) });
  }
  const reloadPhotos = () => void ignoreFailure(loadPhotos(), 'the next change loads the photos again');
  async function updateStats(answer: Promise<DenStats>) {
    const isLatest = startStatsLoad();
    const stats = await answer;
    if (isLatest()) set({ stats: reuseIfEqual(get().stats, stats) });
  }
  const outdateNotes = () => set(({ notesVersion }) => ({ notesVersion: notesVersion + 1 }));
  const outdateTracks = () => set(({ tracksVersion }) => ({ tracksVersion: tracksVersion + 1 }));

  async function saveDen(den: DenLayout) {
    const isLatest = startDenLoad();
    const saved = await denApi.saveDen(den);
    if (isLatest()) updateDen(saved);
  }
  const decorating = createDecorating(get, set, saveDen);

  return {
    useDenSessionState,

    /** Loads everything. Returns a function that stops the updates. */
    start() {
      void loadDen();
      reloadPhotos();
      void ignoreFailure(updateStats(denApi.denStats(ownerId)), 'the den is as good without its likes');
      return () => stopFollowing();
    },

    /** Follows the events of the room. Loads everything again after each join, because earlier events were missed. */
    followRoom(room: LoungeSession) {
      stopFollowing();
      session = room;
      stopFollowing = combineStops([
        room.subscribeJoined(() => {
          void loadDen();
          reloadPhotos();
          outdateNotes();
          outdateTracks();
        }),
        subscribeRoomEvents(room.connection, {
          DenChanged: updateDen,
          MemoriesChanged: reloadPhotos,
          NotesChanged: outdateNotes,
          DenTracksChanged: outdateTracks,
        }),
      ]);
    },

    /** Updates the photos with those that the memories panel has loaded. */
    updateMemories({ photos }: RoomMemories) {
      startPhotosLoad();
      set({ photos: reuseEqualItems(get().photos, photos) });
    },

    /** Shows confetti or feeds the fish, for everyone. */
    playEffect(kind: DenEffectKind, itemIndex: number) {
      if (session)
        void ignoreFailure(
          session.connection.invoke('DenEffect', kind, itemIndex),
          'it is only a moment of fun',
        );
    },

    /** Likes the den, or takes the like back. Rejects if that fails. */
    like: () => updateStats(denApi.likeDen(ownerId)),

    ...decorating,
    decorate: () => decorating.decorate(get().den),

    /** Moves a photo on its board. `board` is the board's index in the den's items. Rejects if that fails. */
    async movePhoto(board: number, { from, to }: { readonly from: number; readonly to: number }) {
      const { den } = get();
      if (!den) return;
      const items = den.items.map((item, index) =>
        index === board && item.pins ? { ...item, pins: moveItem(item.pins, from, to) } : item,
      );
      await saveDen({ ...den, items });
    },
  };
}

export type DenSession = ReturnType<typeof createDenSession>;
