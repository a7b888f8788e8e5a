import { vi } from 'vitest';

/** A fake media track, with the parts that tests need. It can be unplugged like a real device. */
export class Track extends EventTarget {
  constructor(readonly kind: 'audio' | 'video' = 'audio') {
    super();
  }
  readyState = 'live';
  enabled = true;
  muted = false;
  clone = () => new Track();
  stop() {
    this.readyState = 'ended';
  }
  unplug() {
    this.stop();
    this.dispatchEvent(new Event('ended'));
  }
}

export class Stream {
  readonly id = crypto.randomUUID();
  readonly #tracks: Set<Track>;
  constructor(tracks: readonly Track[] = []) {
    this.#tracks = new Set(tracks);
  }
  getTracks = () => [...this.#tracks];
  getAudioTracks = () => this.getTracks().filter(({ kind }) => kind === 'audio');
  getVideoTracks = () => this.getTracks().filter(({ kind }) => kind === 'video');
  addTrack = (track: Track) => this.#tracks.add(track);
  removeTrack = (track: Track) => this.#tracks.delete(track);
}

/** A fake `RTCPeerConnection` over which nothing ever arrives. The real links have tests of their own. */
export class NoLink {
  readonly connectionState = 'new';
  addTrack = () => ({
    replaceTrack: async () => undefined,
    getParameters: () => ({}),
    setParameters: async () => undefined,
  });
  close = () => undefined;
  restartIce = () => undefined;
  getStats = async () => new Map();
}

/** Fakes a page's microphone and camera. The test decides when the browser opens them. Ends with `vi.unstubAllGlobals`. */
export function fakeMicrophone() {
  /** Every request, in order. */
  const asked: { readonly track: Track; allow(): void; refuse(): void }[] = [];
  function getUserMedia({ video }: MediaStreamConstraints) {
    const track = new Track(video ? 'video' : 'audio');
    return new Promise((resolve, reject) => {
      asked.push({
        track,
        allow: () => resolve(new Stream([track])),
        refuse: () => reject(new DOMException('No.', 'NotAllowedError')),
      });
    });
  }
  vi.stubGlobal('MediaStream', Stream);
  const getDisplayMedia = () => getUserMedia({ video: true });
  const enumerateDevices = async () => [];
  Object.assign(navigator, {
    mediaDevices: Object.assign(new EventTarget(), {
      getUserMedia,
      getDisplayMedia,
      enumerateDevices,
    }),
  });
  return asked;
}
