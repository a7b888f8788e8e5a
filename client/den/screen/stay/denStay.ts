import { create } from 'zustand';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import type { DenStats } from '#contract/places/denStats.ts';
import type { RoomMemories, RoomPhoto } from '#contract/places/rooms.ts';
import { ignoreFailure, latestOnly, retry } from '#core/async.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { keepEqual, keepSame } from '#core/records/sameRecords.ts';
import { failureText, isRefused } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { whileVisible } from '#core/whileVisible.ts';
import { hearRoom } from '#rooms/session/hearRoom.ts';
import type { LoungeSession } from '#rooms/session/loungeSession.ts';
import { moveItem } from '#ui/rows/reorder/reorder.ts';
import { denApi } from '../../denApi.ts';
import { createDecorating, type DecoratingState } from './decorating.ts';
import { createDenSaves } from './denSaves.ts';

export const NOT_OPENED = 'Could not open this den.';

const RETRY_MS = 3_000;
/** How often the likes and visits are loaded again. */
const STATS_MS = 15_000;

type DenStayState = DecoratingState & {
  /** The den as it was saved last; null until it is loaded. */
  readonly den: DenLayout | null;
  readonly photos: readonly RoomPhoto[];
  readonly stats: DenStats | null;
  /** Why the den cannot be shown. */
  readonly error: string;
  /** The user has opened it in another window or on another device, or joined another voice channel there. */
  readonly isElsewhere: boolean;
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
  isElsewhere: false,
  notesVersion: 0,
  tracksVersion: 0,
};

/** What one knows of a den while one is in it, and what its owner does to it. */
export function createDenStay(ownerId: string) {
  const useDenStayState = create<DenStayState>()(() => NOT_YET);
  const { getState: get, setState: set } = useDenStayState;
  /** Each newer state of the den makes answers under way outdated. */
  const beginDen = latestOnly();
  const beginPhotos = latestOnly();
  const beginStats = latestOnly();
  let session: LoungeSession | null = null;
  let stopFollowing: () => void = () => undefined;
  /** The room is built anew for every new object, so an equal one is dropped. */
  const take = (den: DenLayout) => {
    beginDen();
    set({ den: keepEqual(get().den, den) });
  };

  /** Loads until it has worked or was refused. */
  const keepTrying = (isLatest: () => boolean, load: () => Promise<void>) =>
    retry(RETRY_MS, async () => {
      if (!isLatest()) return true;
      return load().then(() => true, isRefused);
    });
  function loadDen() {
    const isLatest = beginDen();
    return keepTrying(isLatest, async () => {
      try {
        const den = await denApi.den(ownerId);
        if (isLatest()) take(den);
      } catch (failure) {
        // One that is there already stays.
        if (get().den || !isLatest()) throw failure;
        set({ error: failureText(failure, NOT_OPENED) });
      }
    });
  }
  function loadPhotos() {
    const isLatest = beginPhotos();
    return keepTrying(isLatest, async () => {
      const { photos } = await denApi.memories(ownerId);
      if (isLatest()) set({ photos: keepSame(get().photos, photos) });
    });
  }
  async function takeStats(answer: Promise<DenStats>) {
    const isLatest = beginStats();
    const stats = await answer;
    if (isLatest()) set({ stats: keepEqual(get().stats, stats) });
  }
  const loadStats = () =>
    ignoreFailure(takeStats(denApi.denStats(ownerId)), 'the den is as good without its likes');
  const countNotes = () => set(({ notesVersion }) => ({ notesVersion: notesVersion + 1 }));
  const countTracks = () => set(({ tracksVersion }) => ({ tracksVersion: tracksVersion + 1 }));

  const saves = createDenSaves(ownerId, saved => {
    take(saved);
    // The answer may be late, and what was being loaded newer.
    void loadDen();
  });
  const decorating = createDecorating(get, set, saves.save);

  return {
    useDenStayState,

    /** Loads all. Gives the function that ends it. */
    start() {
      void loadDen();
      void loadPhotos();
      void loadStats();
      // The server doesn't announce new likes and visits.
      const stopCounting = whileVisible(STATS_MS, () => void loadStats());
      const stopHearing = hearHub({
        // Nobody else can put an owner out of their own den.
        VoiceMoved({ channelId }) {
          if (channelId === ownerId && useAuth.getState().user?.id === ownerId) set({ isElsewhere: true });
        },
      });
      return () => {
        for (const begin of [beginDen, beginPhotos, beginStats]) begin();
        stopCounting();
        stopHearing();
        stopFollowing();
      };
    },

    /** Follows what happens in the room. What it told before each join was missed. */
    follow(room: LoungeSession) {
      stopFollowing();
      session = room;
      stopFollowing = together([
        room.hearJoined(() => {
          void loadDen().then(() => {
            const { den } = get();
            if (den) saves.hear(den);
          });
          void loadPhotos();
          countNotes();
          countTracks();
        }),
        hearRoom(room.connection, {
          DenChanged(den) {
            take(den);
            saves.hear(den);
          },
          LoungeSessionReplaced: () => set({ isElsewhere: true }),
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

    /**
     * One request both likes and takes the like back: it is made only where that is not yet as wanted. A failure reaches
     * the caller.
     */
    like() {
      const isWanted = !get().stats?.liked;
      const stored = denApi.denStats(ownerId);
      return takeStats(stored.then(stats => (stats.liked === isWanted ? stats : denApi.likeDen(ownerId))));
    },

    ...decorating,
    decorate: () => decorating.decorate(get().den),

    /**
     * Puts a photo in the place that another one has on the same board, wherever both hang by now. `board` is its place
     * among the items. A failure reaches the caller.
     */
    async movePhoto(board: number, { from, to }: { readonly from: number; readonly to: number }) {
      const shown = get().den?.items[board]?.pins;
      const [moved, other] = [shown?.[from], shown?.[to]];
      if (!moved || !other) return;
      await saves.save(den => ({
        items: den.items.map(item => {
          const placeOf = ({ imageUrl }: PhotoPin) =>
            item.pins?.findIndex(pin => pin.imageUrl === imageUrl) ?? -1;
          const [at, place] = [placeOf(moved), placeOf(other)];
          return item.pins && at >= 0 && place >= 0
            ? { ...item, pins: moveItem(item.pins, at, place) }
            : item;
        }),
      }));
    },
  };
}

export type DenStay = ReturnType<typeof createDenStay>;
