/*
 * Loads the photos and notes of a room together and adds photos to a den.
 */
import { denEndpoints } from '#contract/places/dens.ts';
import { type RoomMemories, roomEndpoints } from '#contract/places/rooms.ts';
import { api } from '#core/requests/api.ts';
import { makeApi } from '#core/requests/makeApi.ts';

export const memoriesApi = makeApi({ ...roomEndpoints, ...denEndpoints });

export async function addPhoto(ownerId: string, caption: string, image: Blob): Promise<void> {
  // The upload comes first, because the pinned photo refers to the image by the URL it returns.
  const { url } = await api.upload(new File([image], 'memory.jpg', { type: 'image/jpeg' }));
  await memoriesApi.addDenPhoto(ownerId, { imageUrl: url, caption });
}

export async function loadMemories(roomId: string): Promise<RoomMemories> {
  // If either request fails, the whole load rejects.
  const [{ notes }, { photos, canModerate }] = await Promise.all([
    memoriesApi.memories(roomId),
    memoriesApi.denPhotos(roomId),
  ]);
  return { photos, notes, canModerate };
}
