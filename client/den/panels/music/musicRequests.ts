import type { MusicState } from '#contract/voice/music.ts';
import { command } from '#core/hub/commands.ts';
import { useMusic } from '#core/music/music.ts';
import { createSubmission, makeOnce, type Submission } from '#core/requests/makeOnce.ts';
import { useAuth } from '#core/session/auth.ts';
import { denApi } from '../../denApi.ts';

const playSong = command('DenMusicPlay');
const playTrack = command('DenMusicPlayTrack');
const sendMusic = command('RequestMusicState');

/** Tracks have no IDs. Each is identified by its title and by the number of earlier tracks with the same title. */
function addIds<Piece extends { readonly title: string }>(pieces: readonly Piece[]) {
  const counts = new Map<string, number>();
  return pieces.map(piece => {
    const before = counts.get(piece.title) ?? 0;
    counts.set(piece.title, before + 1);
    return { ...piece, id: `${before} ${piece.title}` };
  });
}

function getQueuedMusic(ownerId: string) {
  const { current, queue = [] } = useMusic.getState().byChannel[ownerId] ?? {};
  return addIds([...(current ? [current] : []), ...queue]);
}

/**
 * Describes a request for a song, so that a retry doesn't queue it twice. `asked` is a title or a link. If the DJ finds the
 * song under another title, a retry does queue it again: a song that plays twice is better than one that never plays.
 */
const describeSongRequest = (ownerId: string, asked: string, send: () => Promise<void>) => ({
  known: getQueuedMusic(ownerId),
  async list() {
    // The current music arrives as an event, before the response.
    await sendMusic(ownerId);
    return getQueuedMusic(ownerId);
  },
  isCreatedItem: (piece: ReturnType<typeof getQueuedMusic>[number]) =>
    piece.requestedBy === useAuth.getState().user?.id && [piece.title, piece.webpageUrl].includes(asked),
  send,
});

export const requestSong = makeOnce((ownerId: string, song: string) =>
  describeSongRequest(ownerId, song, () => playSong(song)),
);

export const queueTrack = makeOnce((ownerId: string, position: number, title: string) =>
  describeSongRequest(ownerId, title, () => playTrack(position)),
);

const isSilent = (music: MusicState | undefined): boolean => !music?.current && !music?.queue?.length;

/**
 * Returns a function that sends a list of tracks. If sending fails, the next call continues where the last one failed,
 * even after the dialog was reopened. Once the den's music has stopped, the next call starts from the beginning,
 * because the queue is empty.
 */
function createTrackSubmitter() {
  /** Submissions that haven't succeeded yet, by the ID of the den's owner. */
  const unfinished = new Map<string, Submission>();
  useMusic.subscribe(({ byChannel }, before) => {
    for (const id of unfinished.keys())
      if (isSilent(byChannel[id]) && !isSilent(before.byChannel[id])) unfinished.delete(id);
  });
  return async (ownerId: string, send: (written: Submission) => Promise<unknown>): Promise<void> => {
    const written = unfinished.get(ownerId) ?? createSubmission();
    unfinished.set(ownerId, written);
    await send(written);
    unfinished.delete(ownerId);
  };
}

export const submitTrack = createTrackSubmitter();
export const submitAllTracks = createTrackSubmitter();

/** A file that is chosen again is a new object, so the details in `_about` identify it. */
const upload = makeOnce((ownerId: string, _about: readonly unknown[], file: File) => ({
  list: async () => addIds(await denApi.denTracks(ownerId)),
  isCreatedItem: ({ title }) => title === file.name.replace(/\.[^.]*$/, '').trim(),
  send: () => denApi.uploadDenTrack(file),
}));

export const uploadTrack = (written: Parameters<typeof upload>[0], ownerId: string, file: File) =>
  upload(written, ownerId, [file.name, file.size, file.lastModified], file);
