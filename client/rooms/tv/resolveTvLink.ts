import { api } from '#core/requests/api.ts';
import { type LinkedVideo, parseYoutubeLink, youTubePlaylistId } from '#core/text/youTubeLinks.ts';

type TvLink = {
  readonly first: LinkedVideo;
  /** The videos after `first` in its playlist. */
  readonly rest: readonly string[];
};

/** Finds the videos for a link. Rejects with an error message for the user. */
export async function resolveTvLink(text: string): Promise<TvLink> {
  const listId = youTubePlaylistId(text);
  if (!listId) return { first: parseYoutubeLink(text), rest: [] };

  const video = linkedVideo(text);
  const videoIds = await api.youtubePlaylist(listId).then(
    answer => answer.videoIds,
    (): readonly string[] => [],
  );
  const [firstId] = videoIds;
  const first = video ?? (firstId && { videoId: firstId, position: 0 });
  if (!first) throw new Error('Could not read that playlist. Check that it is public.');
  const place = videoIds.indexOf(first.videoId);
  return { first, rest: videoIds.slice(place + 1) };
}

/** Returns the video in a link. Undefined if there is none, as in some links to playlists. */
function linkedVideo(text: string): LinkedVideo | undefined {
  try {
    return parseYoutubeLink(text);
  } catch {
    return undefined;
  }
}
