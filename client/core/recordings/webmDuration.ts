import { type Element, HEADER, readElement, SEGMENT } from './webm.ts';

const INFO = 0x1549a966;
const DURATION = 0x4489;

/** More than the size of everything before the audio. */
const HEAD_BYTES = 4_096;

/** Returns the first element with this id between two positions, if everything before it can be parsed. */
function findElement(bytes: Uint8Array, id: number, from: number, to: number): Element | undefined {
  for (let at = from; at < Math.min(to, bytes.length); ) {
    const element = readElement(bytes, at);
    if (element.id === id) return element;
    at = element.end;
  }
  return undefined;
}

/** Returns the file with its duration written into an existing element, if that element has a suitable size. */
function overwriteDuration(
  recording: Blob,
  head: Uint8Array<ArrayBuffer>,
  { dataAt, end }: Element,
  ms: number,
): Blob {
  const durationBytes = new DataView(new ArrayBuffer(end - dataAt));
  if (durationBytes.byteLength === 8) durationBytes.setFloat64(0, ms);
  else if (durationBytes.byteLength === 4) durationBytes.setFloat32(0, ms);
  else return recording;
  return new Blob([head.slice(0, dataAt), durationBytes, recording.slice(end)], { type: recording.type });
}

/**
 * Writes the duration into a WebM recording. Browsers start the file before they know the length, so players would show
 * none and could not seek. Files with another structure stay unchanged.
 */
export async function withDuration(recording: Blob, ms: number): Promise<Blob> {
  const head = new Uint8Array(await recording.slice(0, HEAD_BYTES).arrayBuffer());
  const header = readElement(head, 0);
  const segment = readElement(head, header.end);
  if (header.id !== HEADER || segment.id !== SEGMENT) return recording;
  const info = findElement(head, INFO, segment.dataAt, segment.end);
  if (!info || info.end > head.length) return recording;

  const duration = findElement(head, DURATION, info.dataAt, info.end);
  if (duration) {
    const isKnown = head.subarray(duration.dataAt, duration.end).some(byte => byte !== 0);
    return isKnown ? recording : overwriteDuration(recording, head, duration, ms);
  }
  // If the segment states its own size, that would have to change, too.
  if (segment.end !== Number.POSITIVE_INFINITY) return recording;
  const durationBytes = new DataView(new ArrayBuffer(11));
  durationBytes.setUint16(0, DURATION);
  durationBytes.setUint8(2, 0x88);
  durationBytes.setFloat64(3, ms);
  const start = new DataView(new ArrayBuffer(12));
  start.setUint32(0, INFO);
  start.setUint32(4, 0x01000000);
  start.setUint32(8, info.end - info.dataAt + durationBytes.byteLength);
  const before = [head.slice(0, info.at), start, head.slice(info.dataAt, info.end), durationBytes];
  return new Blob([...before, recording.slice(info.end)], { type: recording.type });
}
