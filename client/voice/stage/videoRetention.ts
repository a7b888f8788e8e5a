/**
 * Remote video costs decoding even while nobody sees it. A track is on exactly while it is pinned, or while the page
 * is visible and some element shows it.
 */
const elementsShowing = new Map<MediaStreamTrack, number>();
const pinned = { floating: new Set<MediaStreamTrack>(), clips: new Set<MediaStreamTrack>() };

function applyTo(track: MediaStreamTrack) {
  const isPinned = pinned.floating.has(track) || pinned.clips.has(track);
  track.enabled = isPinned || (elementsShowing.has(track) && !document.hidden);
}

/** An element began (1) or stopped (-1) showing a track; 0 looks again, after the page was hidden or shown. */
export function retainVideoTrack(track: MediaStreamTrack, delta: 1 | 0 | -1): void {
  const count = (elementsShowing.get(track) ?? 0) + delta;
  if (count > 0) elementsShowing.set(track, count);
  else elementsShowing.delete(track);
  applyTo(track);
}

/** The tracks that picture-in-picture shows, or that clips record: they stay on while the page is hidden. */
export function setPinnedVideoTracks(
  tracks: readonly MediaStreamTrack[],
  by: keyof typeof pinned = 'floating',
): void {
  const affected = new Set([...pinned[by], ...tracks]);
  pinned[by] = new Set(tracks);
  affected.forEach(applyTo);
}
