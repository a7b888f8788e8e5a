import { denEndpoints } from '#contract/places/dens.ts';
import { type RoomMemories, roomEndpoints } from '#contract/places/rooms.ts';
import { api } from '#core/requests/api.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';

export const memoriesApi = makeApi({ ...roomEndpoints, ...denEndpoints });

export const signGuestbook = makeOnce((roomId: string, userId: string, text: string) => ({
  list: async () => (await memoriesApi.memories(roomId)).notes,
  isCreatedItem: note => note.authorId === userId && note.text === text,
  send: () => memoriesApi.addMemory(roomId, { text }),
}));

export const addPhoto = makeOnce((ownerId: string, caption: string, image: Blob) => {
  /** URL of the uploaded photo. It identifies the photo, because most photos have no caption. */
  let imageUrl = '';
  return {
    list: async () => (await memoriesApi.denPhotos(ownerId)).photos,
    isCreatedItem: photo => photo.imageUrl === imageUrl,
    async send() {
      imageUrl ||= (await api.upload(new File([image], 'memory.jpg', { type: 'image/jpeg' }))).url;
      await memoriesApi.addDenPhoto(ownerId, { imageUrl, caption });
    },
  };
});

export async function loadMemories(roomId: string): Promise<RoomMemories> {
  const [{ notes }, { photos, canModerate }] = await Promise.all([
    memoriesApi.memories(roomId),
    memoriesApi.denPhotos(roomId),
  ]);
  return { photos, notes, canModerate };
}
