import { create } from 'zustand';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { DenStats } from '#contract/places/dens.ts';
import type { RoomMemories, RoomPhoto } from '#contract/places/rooms.ts';
import { ignoreFailure, latestOnly } from '#core/async.ts';
import { errorText } from '#core/errorText.ts';
import { together } from '#core/listeners.ts';
import { keepEqual, keepSame } from '#core/sameRecords.ts';
import { raise } from '#core/windowEvents.ts';
import { hearRoom } from '#rooms/session/hearRoom.ts';
import type { LoungeSession } from '#rooms/session/loungeSession.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import { moveItem } from '#ui/rows/reorder/reorder.ts';
import { denApi } from '../denApi.ts';
import { mergePhotos } from './mergePhotos.ts';

export const NOT_OPENED = 'Could not open this den.';

type DenStayState = {
  /** The den as it was saved last; null until it is loaded. */
  readonly den: DenLayout | null;
  /** The owner's working copy while they decorate. */
  readonly draft: DenLayout | null;
  readonly photos: readonly RoomPhoto[];
  readonly stats: DenStats | null;
  /** Why the den cannot be shown. */
  readonly error: string;
  readonly isSaving: boolean;
  readonly saveError: string;
  /** They grow when the guestbook and the uploaded tracks have to be loaded again. */
  readonly notesVersion: number;
  readonly tracksVersion: number;
};

const NOT_YET: DenStayState = {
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

/** What one knows of a den while one is in it, and what its owner does to it. */
export function createDenStay(ownerId: string) {
  const useState = create<DenStayState>()(() => NOT_YET);
  const { getState: get, setState: set } = useState;
  /** Every later word on the den makes an answer under way worthless. */
  const beginDen = latestOnly();
  const beginPhotos = latestOnly();
  const beginStats = latestOnly();
  let session: LoungeSession | null = null;
  let stopFollowing: () => void = () => undefined;
  /** What the room has told while a save was under way. */
  let heard: readonly DenLayout[] = [];
  /** The den from which the owner's working copy was made. */
  let begun: DenLayout | null = null;

  /** Whoever shows the den need not build it anew for the same words. */
  const take = (den: DenLayout) => {
    beginDen();
    set({ den: keepEqual(get().den, den) });
  };

  async function loadDen() {
    const isLatest = beginDen();
    try {
      const den = await denApi.den(ownerId);
      if (isLatest()) take(den);
    } catch (failure) {
      // One that is there already stays.
      if (isLatest() && !get().den) set({ error: errorText(failure, NOT_OPENED) });
    }
  }
  async function loadPhotos() {
    const isLatest = beginPhotos();
    const load = denApi.memories(ownerId).then(({ photos }) => {
      if (isLatest()) set({ photos: keepSame(get().photos, photos) });
    });
    await ignoreFailure(load, 'the board keeps the photos it has');
  }
  async function takeStats(answer: Promise<DenStats>) {
    const isLatest = beginStats();
    const load = answer.then(stats => {
      if (isLatest()) set({ stats });
    });
    await ignoreFailure(load, 'the likes stay as they were');
  }
  const countNotes = () => set(({ notesVersion }) => ({ notesVersion: notesVersion + 1 }));
  const countTracks = () => set(({ tracksVersion }) => ({ tracksVersion: tracksVersion + 1 }));

  /** Saves a den, and shows it unless the room has told of a newer one by then. */
  async function save(den: DenLayout) {
    heard = [];
    const saved = await denApi.saveDen(den);
    const isOld = heard.some(one => keepEqual(saved, one) === saved);
    if (!isOld) take(saved);
  }

  return {
    useState,

    /** Loads all. Gives the function that ends it. */
    start() {
      void loadDen();
      void loadPhotos();
      void takeStats(denApi.denStats(ownerId));
      return () => {
        for (const begin of [beginDen, beginPhotos, beginStats]) begin();
        stopFollowing();
      };
    },

    /** Follows what happens in the room. What it told before each join was missed. */
    follow(room: LoungeSession) {
      stopFollowing();
      session = room;
      stopFollowing = together([
        room.hearJoined(() => {
          void loadDen();
          void loadPhotos();
          countNotes();
          countTracks();
        }),
        hearRoom(room.connection, {
          DenChanged(den) {
            heard = [...heard, den];
            take(den);
          },
          MemoriesChanged: () => void loadPhotos(),
          NotesChanged: countNotes,
          DenTracksChanged: countTracks,
        }),
      ]);
    },

    /** What the memories panel has loaded, which is as new. */
    takeMemories({ photos }: RoomMemories) {
      beginPhotos();
      set({ photos: keepSame(get().photos, photos) });
    },

    /** Fires the confetti, or feeds the fish, for everybody. */
    playEffect(kind: DenEffectKind, itemIndex: number) {
      if (session)
        void ignoreFailure(
          session.connection.invoke('DenEffect', kind, itemIndex),
          'it is only a moment of fun',
        );
    },

    like: () => void takeStats(denApi.likeDen(ownerId)),

    decorate() {
      begun = get().den;
      set({ draft: structuredClone(begun), saveError: '' });
    },
    change: (draft: DenLayout) => set({ draft }),
    stopDecorating() {
      set({ draft: null, saveError: '' });
      raise('den:resume-look');
    },
    /** What went wrong is told by `saveError`, and the working copy stays. */
    async saveDraft() {
      const { den, draft, isSaving } = get();
      if (!draft || isSaving) return;
      if (validateDen(draft).length > 0) {
        set({ saveError: 'Some items are outside the room or not allowed.' });
        return;
      }
      set({ isSaving: true, saveError: '' });
      try {
        await save(begun && den ? mergePhotos(draft, begun, den) : draft);
        set({ draft: null, isSaving: false });
        raise('den:resume-look');
      } catch (failure) {
        set({ saveError: errorText(failure, 'Could not save your den.'), isSaving: false });
      }
    },

    /** Puts a photo at another place on its board, which goes by its own place among the items. A failure reaches the caller. */
    async movePhoto(board: number, { from, to }: { readonly from: number; readonly to: number }) {
      const { den } = get();
      if (!den) return;
      const items = den.items.map((item, index) =>
        index === board && item.pins ? { ...item, pins: moveItem(item.pins, from, to) } : item,
      );
      await save({ ...den, items });
    },
  };
}

export type DenStay = ReturnType<typeof createDenStay>;
