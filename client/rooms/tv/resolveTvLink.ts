import { api } from '#core/requests/api.ts';
import { type LinkedVideo, parseYoutubeLink, youTubePlaylistId } from '#core/youTubeLinks.ts';

type TvLink = {
  readonly first: LinkedVideo;
  /** What follows it in its playlist. */
  readonly rest: readonly string[];
};

/** What the television plays for a link. Fails with a text for the person who has typed it. */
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

/** A playlist's link may name no video. */
function linkedVideo(text: string): LinkedVideo | undefined {
  try {
    return parseYoutubeLink(text);
  } catch {
    return undefined;
  }
}
