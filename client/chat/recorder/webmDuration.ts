const HEADER = 0x1a45dfa3;
const SEGMENT = 0x18538067;
const INFO = 0x1549a966;
const DURATION = 0x4489;

/** More than all that stands before the sound. */
const HEAD_BYTES = 4_096;

type Element = { readonly id: number; readonly dataAt: number; readonly end: number };

/** The length of a number is written as the zeros before its first bit. */
function numberAt(bytes: Uint8Array, at: number): { readonly value: number; readonly length: number } {
  const length = Math.clz32(bytes[at] ?? 0) - 23;
  const value = bytes.subarray(at, at + length).reduce((sum, byte) => sum * 256 + byte, 0);
  return { value, length };
}

function elementAt(bytes: Uint8Array, at: number): Element {
  const id = numberAt(bytes, at);
  const size = numberAt(bytes, at + id.length);
  const dataAt = at + id.length + size.length;
  // The number's own marking bit does not count. With all bits set, the element ends with the file.
  const marked = 2 ** (7 * size.length);
  const end = size.value === 2 * marked - 1 ? Number.POSITIVE_INFINITY : dataAt + size.value - marked;
  return { id: id.value, dataAt, end };
}

function hasDuration(bytes: Uint8Array, info: Element): boolean {
  for (let at = info.dataAt; at < info.end; ) {
    const { id, end } = elementAt(bytes, at);
    // What cannot be read is left as it is.
    if (id === DURATION || end <= at) return true;
    at = end;
  }
  return false;
}

/**
 * Writes into a WebM recording how long it is. Browsers begin the file before they can know, and players would show no
 * length and could not seek. What is built otherwise stays as it is.
 */
export async function withDuration(recording: Blob, ms: number): Promise<Blob> {
  const head = new Uint8Array(await recording.slice(0, HEAD_BYTES).arrayBuffer());
  const header = elementAt(head, 0);
  const segment = elementAt(head, header.end);
  const info = elementAt(head, segment.dataAt);
  const isExpected = header.id === HEADER && segment.id === SEGMENT && info.id === INFO;
  // A segment that tells its size would have to be told a new one.
  const canGrow = segment.end === Number.POSITIVE_INFINITY && info.end <= head.length;
  if (!isExpected || !canGrow || hasDuration(head, info)) return recording;

  const told = new DataView(new ArrayBuffer(11));
  told.setUint16(0, DURATION);
  told.setUint8(2, 0x88);
  told.setFloat64(3, ms);
  const start = new DataView(new ArrayBuffer(12));
  start.setUint32(0, INFO);
  start.setUint32(4, 0x01000000);
  start.setUint32(8, info.end - info.dataAt + told.byteLength);
  const before = [head.slice(0, segment.dataAt), start, head.slice(info.dataAt, info.end), told];
  return new Blob([...before, recording.slice(info.end)], { type: recording.type });
}
