/*
 * Keeps the current local tracks by kind and brings the links in line with them. A change is
 * stored first and then applied to each link, through the sender it already has for that kind or
 * else by adding one. Links created later get the stored tracks through `addTo`. The `links` map
 * belongs to the caller and is only read here.
 */
import type { PeerMesh, PeerMeshOptions, TrackKind } from './meshTypes.ts';
import type { PeerLink } from './peerLink.ts';

/** In the order in which the tracks are added to a new link. */
const TRACK_KINDS: readonly TrackKind[] = ['mic', 'camera', 'screen', 'screenAudio'];

type Links = Pick<PeerMeshOptions, 'tune'> & {
  readonly links: ReadonlyMap<string, PeerLink>;
  readonly warn: (what: string, error: unknown) => void;
};

/** The user's microphone, camera and screen, which are sent over every link. */
export function createLocalTracks({ links, tune, warn }: Links) {
  const tracks = new Map<TrackKind, { readonly track: MediaStreamTrack; readonly stream: MediaStream }>();

  function addSender(link: PeerLink, kind: TrackKind) {
    const local = tracks.get(kind);
    if (!local) return;
    try {
      const sender = link.pc.addTrack(local.track, local.stream);
      link.senders.set(kind, sender);
      tune?.(kind, sender, links.size);
    } catch (error) {
      warn(`could not send ${kind}`, error);
    }
  }

  async function switchTrack(link: PeerLink, kind: TrackKind, sender: RTCRtpSender) {
    // Null stops the sending but keeps the sender in `link.senders`, so a later track of this kind
    // reuses it without a new offer.
    const track = tracks.get(kind)?.track ?? null;
    try {
      await sender.replaceTrack(track);
      if (track) tune?.(kind, sender, links.size);
    } catch (error) {
      // No warning if the link has been dropped or replaced.
      if (links.get(link.id) === link) warn(`could not switch ${kind} track`, error);
    }
  }

  const set: PeerMesh['setTrack'] = (kind, track, stream) => {
    if (track && stream) tracks.set(kind, { track, stream });
    else tracks.delete(kind);
    for (const link of links.values()) {
      const sender = link.senders.get(kind);
      if (sender) void switchTrack(link, kind, sender);
      else addSender(link, kind);
    }
  };

  return {
    set,
    clear: () => tracks.clear(),
    addTo(link: PeerLink) {
      for (const kind of TRACK_KINDS) addSender(link, kind);
    },
    retune() {
      for (const { senders } of links.values()) {
        // A sender whose track was set to null sends nothing, so it is skipped.
        for (const [kind, sender] of senders) if (sender.track) tune?.(kind, sender, links.size);
      }
    },
  };
}
