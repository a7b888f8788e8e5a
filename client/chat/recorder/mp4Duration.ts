/** Enough for everything before the audio data. */
const HEAD_BYTES = 16_384;

type Box = { readonly type: string; readonly dataAt: number; readonly end: number };

/** Returns the boxes in a part of the file, as far as it has been read. */
function getBoxes(head: DataView, from: number, to: number): readonly Box[] {
  const boxes: Box[] = [];
  for (let at = from; at + 8 <= Math.min(to, head.byteLength); ) {
    const size = head.getUint32(at);
    // Smaller sizes have special meanings, which the head of a recording never uses.
    if (size < 8) break;
    const type = String.fromCharCode(...[4, 5, 6, 7].map(offset => head.getUint8(at + offset)));
    boxes.push({ type, dataAt: at + 8, end: at + size });
    at += size;
  }
  return boxes;
}

const CONTAINER_TYPES = ['moov', 'mvex', 'trak', 'mdia'];

const getAllBoxes = (head: DataView, from: number, to: number): readonly Box[] =>
  getBoxes(head, from, to).flatMap(box =>
    CONTAINER_TYPES.includes(box.type) ? [box, ...getAllBoxes(head, box.dataAt, box.end)] : [box],
  );

/**
 * Writes the duration into an MP4 recording. Browsers write it in fragments and start before they know the length, so
 * players would show the length of the first fragment. Files with another structure stay unchanged.
 */
export async function withMp4Duration(recording: Blob, ms: number): Promise<Blob> {
  const bytes = await recording.slice(0, HEAD_BYTES).arrayBuffer();
  const head = new DataView(bytes);
  const boxes = getAllBoxes(head, 0, head.byteLength);
  const isWhole = boxes.every(({ type, end }) => type !== 'moov' || end <= head.byteLength);
  const movie = boxes.find(({ type }) => type === 'mvhd');
  if (!movie || !isWhole || !boxes.some(({ type }) => type === 'mvex')) return recording;

  /** In version 1 of a box, times have 64 bits instead of 32. */
  const isLong = ({ dataAt }: Box) => head.getUint8(dataAt) === 1;
  const getScaleOffset = (box: Box) => box.dataAt + (isLong(box) ? 20 : 12);
  const write = (box: Box, at: number, scale: number) => {
    const length = Math.round((ms * scale) / 1000);
    if (isLong(box)) head.setBigUint64(at, BigInt(length));
    else head.setUint32(at, length);
  };
  const movieScale = head.getUint32(getScaleOffset(movie));
  for (const box of boxes) {
    if (box.type === 'mvhd' || box.type === 'mdhd') {
      write(box, getScaleOffset(box) + 4, head.getUint32(getScaleOffset(box)));
    } else if (box.type === 'tkhd') {
      write(box, box.dataAt + (isLong(box) ? 28 : 20), movieScale);
    } else if (box.type === 'mehd') {
      write(box, box.dataAt + 4, movieScale);
    }
  }
  return new Blob([bytes, recording.slice(bytes.byteLength)], { type: recording.type });
}
