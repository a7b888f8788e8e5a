export const HEADER = 0x1a45dfa3;
export const SEGMENT = 0x18538067;
const TRACKS = 0x1654ae6b;
const TRACK = 0xae;
const TRACK_NUMBER = 0xd7;
const TRACK_TYPE = 0x83;
const CLUSTER = 0x1f43b675;
const BLOCK = 0xa3;

const SOUND = 2;

/** An element of a WebM file. */
export type Element = {
  readonly id: number;
  readonly at: number;
  readonly dataAt: number;
  /** Always greater than `at`, even in a damaged file. */
  readonly end: number;
};

/** The number of leading zero bits shows how many bytes a number has. */
const getLength = (bytes: Uint8Array, at: number) => Math.clz32(bytes[at] ?? 0) - 23;

const getNumber = (bytes: Uint8Array) => bytes.reduce((sum, byte) => sum * 256 + byte, 0);

export function readElement(bytes: Uint8Array, at: number): Element {
  const idLength = getLength(bytes, at);
  const sizeAt = at + idLength;
  const sizeLength = getLength(bytes, sizeAt);
  const size = bytes.slice(sizeAt, sizeAt + sizeLength);
  // The marker bit isn't part of the size. If all other bits are set, the element ends with the file.
  const marked = 0x80 >> (sizeLength - 1);
  size[0] = (size[0] ?? 0) & (marked - 1);
  const isOpen = size[0] === marked - 1 && size.subarray(1).every(byte => byte === 255);
  const dataAt = sizeAt + sizeLength;
  return {
    id: getNumber(bytes.subarray(at, at + idLength)),
    at,
    dataAt,
    end: isOpen ? Number.POSITIVE_INFINITY : dataAt + getNumber(size),
  };
}

/**
 * Marks all audio blocks in a WebM recording as keyframes, where playback can start. Firefox marks none of them, and
 * Chromium then fails when someone plays the recording a second time or seeks in it. Other files stay unchanged.
 */
export async function markSeekPoints(recording: Blob): Promise<Blob> {
  const bytes = new Uint8Array(await recording.arrayBuffer());
  if (readElement(bytes, 0).id !== HEADER) return recording;
  let track = 0;
  const soundTracks: number[] = [];
  for (let at = 0; at < bytes.length; ) {
    const { id, dataAt, end } = readElement(bytes, at);
    const first = bytes[dataAt] ?? 0;
    if (id === TRACK_NUMBER) track = first;
    if (id === TRACK_TYPE && first === SOUND) soundTracks.push(track);
    // A block starts with its track's number, including a marker bit, and two bytes for the time. The flags follow.
    if (id === BLOCK && soundTracks.includes(first - 0x80))
      bytes[dataAt + 3] = (bytes[dataAt + 3] ?? 0) | 0x80;
    at = [SEGMENT, TRACKS, TRACK, CLUSTER].includes(id) ? dataAt : end;
  }
  return new Blob([bytes], { type: recording.type });
}
