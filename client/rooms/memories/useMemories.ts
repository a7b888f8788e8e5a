/*
 * Loads the photos and notes of a den and runs changes to them. Each successful change is followed
 * by a new load, and loads and changes report failures through the same error text. A load that
 * has been overtaken by a newer one, or whose component is gone, has no effect.
 */
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { denEndpoints } from '#contract/places/dens.ts';
import { type RoomMemories, roomEndpoints } from '#contract/places/rooms.ts';
import { latestOnly } from '#core/async.ts';
import { errorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { makeOnce } from '#core/requests/lookFirst.ts';
import { makeApi } from '#core/requests/makeApi.ts';

export const memoriesApi = makeApi({ ...roomEndpoints, ...denEndpoints });

export const signGuestbook = makeOnce((roomId: string, userId: string, text: string) => ({
  list: async () => (await memoriesApi.memories(roomId)).notes,
  isIt: note => note.authorId === userId && note.text === text,
  send: () => memoriesApi.addMemory(roomId, { text }),
}));

export const addPhoto = makeOnce((ownerId: string, userId: string, caption: string, image: Blob) => ({
  list: async () => (await memoriesApi.denPhotos(ownerId)).photos,
  // The blob has no URL before send uploads it, so a photo is recognised by its author and caption
  // alone.
  isIt: photo => photo.authorId === userId && photo.text === caption,
  async send() {
    const { url } = await api.upload(new File([image], 'memory.jpg', { type: 'image/jpeg' }));
    await memoriesApi.addDenPhoto(ownerId, { imageUrl: url, caption });
  },
}));

async function loadMemories(roomId: string): Promise<RoomMemories> {
  const [{ notes }, { photos, canModerate }] = await Promise.all([
    memoriesApi.memories(roomId),
    memoriesApi.denPhotos(roomId),
  ]);
  return { photos, notes, canModerate };
}

type MemoriesOptions = {
  readonly roomId: string;
  /** With each new one they are loaded again. */
  readonly reloadKey: number;
  readonly onLoaded?: (memories: RoomMemories) => void;
};

/** The photos and notes of a den, and one change of them at a time. */
export function useMemories({ roomId, reloadKey, onLoaded }: MemoriesOptions) {
  const [memories, setMemories] = useState<RoomMemories>();
  const [error, setError] = useState('');
  const [isBusy, setBusy] = useState(false);
  // Created once and kept, so that load changes only with the room and the effect below doesn't
  // run on every render.
  const [begin] = useState(latestOnly);
  const tell = useEffectEvent((loaded: RoomMemories) => onLoaded?.(loaded));

  /** Never fails: what was shown stays, with the reason. */
  const load = useCallback(async () => {
    // From here on, the isLatest of any earlier load gives false, so a slow old response can't
    // replace a newer one.
    const isLatest = begin();
    try {
      const loaded = await loadMemories(roomId);
      if (isLatest()) setMemories(loaded);
    } catch (failure) {
      if (isLatest()) setError(errorText(failure, 'Could not load memories.'));
    }
  }, [roomId, begin]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key asks for it
  useEffect(() => {
    void load();
    // Nobody waits for it any more.
    return () => void begin();
  }, [load, begin, reloadKey]);
  // Reports after each load that was kept. As an effect event, tell calls the current onLoaded
  // without a new callback causing another report.
  useEffect(() => {
    if (memories) tell(memories);
  }, [memories]);

  return {
    memories,
    error,
    setError,
    isBusy,
    /** Gives whether it was done; why not, `error` tells. */
    async change(run: () => Promise<unknown>): Promise<boolean> {
      // While busy, run isn't called and the error stays as it is.
      if (isBusy) return false;
      setBusy(true);
      setError('');
      try {
        await run();
        // Still busy until the new state has arrived. Since load doesn't reject, a failed reload
        // sets the error, yet the change counts as done.
        await load();
        return true;
      } catch (failure) {
        setError(errorText(failure, 'Something went wrong.'));
        return false;
      } finally {
        setBusy(false);
      }
    },
  };
}
