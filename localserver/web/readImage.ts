export type ImageFacts = {
  readonly extension: 'png' | 'jpg' | 'webp';
  readonly width: number;
  readonly height: number;
};

function readPng(file: DataView): ImageFacts | null {
  if (file.getUint32(0) !== 0x89504e47 || file.getUint32(12) !== 0x49484452) return null;
  return { extension: 'png', width: file.getUint32(16), height: file.getUint32(20) };
}

/** Skips markers until the frame header, which contains the size. */
function readJpeg(file: DataView): ImageFacts | null {
  if (file.getUint16(0) !== 0xffd8) return null;
  for (let at = 2; file.getUint8(at) === 0xff; at += 2 + file.getUint16(at + 2)) {
    const marker = file.getUint8(at + 1);
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (isFrame) return { extension: 'jpg', width: file.getUint16(at + 7), height: file.getUint16(at + 5) };
  }
  return null;
}

function readWebp(file: DataView): ImageFacts | null {
  if (file.getUint32(0) !== 0x52494646 || file.getUint32(8) !== 0x57454250) return null;
  const size = (width: number, height: number) => ({ extension: 'webp', width, height }) as const;
  const uint24 = (at: number) => file.getUint16(at, true) + file.getUint8(at + 2) * 65_536;
  switch (file.getUint32(12)) {
    case 0x56503820: // "VP8 "
      return size(file.getUint16(26, true) & 0x3fff, file.getUint16(28, true) & 0x3fff);
    case 0x5650384c: {
      // VP8L stores both dimensions in 14 bits each, minus 1.
      const bits = file.getUint32(21, true);
      return size((bits & 0x3fff) + 1, ((bits >>> 14) & 0x3fff) + 1);
    }
    case 0x56503858: // "VP8X"
      return size(uint24(24) + 1, uint24(27) + 1);
    default:
      return null;
  }
}

/** Reads the type and size from a picture's own header, whatever its name says. Returns null for anything else. */
export function readImage(bytes: Uint8Array): ImageFacts | null {
  const file = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  try {
    const facts = readPng(file) ?? readJpeg(file) ?? readWebp(file);
    return facts && facts.width > 0 && facts.height > 0 ? facts : null;
  } catch (failure) {
    // The file ends within its header.
    if (failure instanceof RangeError) return null;
    throw failure;
  }
}
