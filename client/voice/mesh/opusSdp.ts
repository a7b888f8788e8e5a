/** What we want of the voice codec: losses repaired by the next packet, and one channel of good quality. */
const WANTED = [
  ['useinbandfec', 1],
  ['maxaveragebitrate', 48_000],
  ['stereo', 0],
] as const;

/** A session description that asks for voice as we want it. What it sets itself stays. */
export function tuneOpusSdp(sdp: string): string {
  const codec = /^a=rtpmap:(\d+) opus\/48000.*$/im.exec(sdp);
  if (!codec) return sdp;
  const [line, payloadType] = codec;
  const given = new RegExp(`^a=fmtp:${payloadType} .*$`, 'm').exec(sdp)?.[0].trimEnd();
  const missing = WANTED.filter(([name]) => !given?.includes(`${name}=`));
  const parameters = missing.map(([name, value]) => `${name}=${value}`).join(';');
  if (given === undefined)
    return sdp.replace(line, `${line.trimEnd()}\r\na=fmtp:${payloadType} ${parameters}`);
  return missing.length > 0 ? sdp.replace(given, `${given};${parameters}`) : sdp;
}
