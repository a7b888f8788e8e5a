/** Returns the packets of an Opus file, each with 20 ms of audio. They come from its Ogg pages, without the two headers. */
export function opusPackets(file: Buffer): readonly Buffer[] {
  const packets: Buffer[] = [];
  let open: Buffer[] = [];
  let at = 0;
  while (at + 27 <= file.length && file.toString('latin1', at, at + 4) === 'OggS') {
    const sizes = file.subarray(at + 27, at + 27 + (file[at + 26] ?? 0));
    at += 27 + sizes.length;
    for (const size of sizes) {
      open.push(file.subarray(at, at + size));
      at += size;
      // A segment of full length continues in the next one.
      if (size === 255) continue;
      packets.push(Buffer.concat(open));
      open = [];
    }
  }
  return packets.slice(2);
}
