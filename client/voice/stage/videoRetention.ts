/**
 * Number of elements that show each track. A track is only enabled while it is pinned, or while the page is visible and an
 * element shows it. Otherwise browsers would decode other people's video even if it isn't visible, which is expensive.
 */
const elementsShowing = new Map<MediaStreamTrack, number>();
const pinned = { floating: new Set<MediaStreamTrack>(), clips: new Set<MediaStreamTrack>() };

function applyTo(track: MediaStreamTrack) {
  const isPinned = pinned.floating.has(track) || pinned.clips.has(track);
  track.enabled = isPinned || (elementsShowing.has(track) && !document.hidden);
}

/** Call this when an element starts (1) or stops (-1) showing a track, and with 0 when the page was hidden or shown. */
export function retainVideoTrack(track: MediaStreamTrack, delta: 1 | 0 | -1): void {
  const count = (elementsShowing.get(track) ?? 0) + delta;
  if (count > 0) elementsShowing.set(track, count);
  else elementsShowing.delete(track);
  applyTo(track);
}

/** Sets the tracks that picture-in-picture shows or that clips record. They stay enabled while the page is hidden. */
export function setPinnedVideoTracks(
  tracks: readonly MediaStreamTrack[],
  by: keyof typeof pinned = 'floating',
): void {
  const affected = new Set([...pinned[by], ...tracks]);
  pinned[by] = new Set(tracks);
  affected.forEach(applyTo);
}
