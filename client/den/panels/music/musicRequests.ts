import type { DenTrack } from '#contract/places/dens.ts';
import { command } from '#core/hub/commands.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { denApi } from '../../denApi.ts';

export const playSong = command('DenMusicPlay');
export const playTrack = command('DenMusicPlayTrack');

/** Tracks have no IDs. Each is identified by its title and by the number of earlier tracks with the same title. */
function addIds(tracks: readonly DenTrack[]) {
  const counts = new Map<string, number>();
  return tracks.map(track => {
    const before = counts.get(track.title) ?? 0;
    counts.set(track.title, before + 1);
    return { ...track, id: `${before} ${track.title}` };
  });
}

/** A file that is chosen again is a new object, so the details in `_about` identify it. */
const upload = makeOnce((ownerId: string, _about: readonly unknown[], file: File) => ({
  list: async () => addIds(await denApi.denTracks(ownerId)),
  isCreatedItem: ({ title }) => title === file.name.replace(/\.[^.]*$/, '').trim(),
  send: () => denApi.uploadDenTrack(file),
}));

export const uploadTrack = (written: Parameters<typeof upload>[0], ownerId: string, file: File) =>
  upload(written, ownerId, [file.name, file.size, file.lastModified], file);
