/** Our Opus settings: forward error correction, and mono at a good bitrate. */
const CODEC_SETTINGS = [
  ['useinbandfec', 1],
  ['maxaveragebitrate', 48_000],
  ['stereo', 0],
] as const;

/** Adds our codec settings to a session description. Settings that are already there don't change. */
export function tuneOpusSdp(sdp: string): string {
  const codec = /^a=rtpmap:(\d+) opus\/48000.*$/im.exec(sdp);
  if (!codec) return sdp;
  const [line, payloadType] = codec;
  const given = new RegExp(`^a=fmtp:${payloadType} .*$`, 'm').exec(sdp)?.[0].trimEnd();
  const missing = CODEC_SETTINGS.filter(([name]) => !given?.includes(`${name}=`));
  const parameters = missing.map(([name, value]) => `${name}=${value}`).join(';');
  if (given === undefined)
    return sdp.replace(line, `${line.trimEnd()}\r\na=fmtp:${payloadType} ${parameters}`);
  return missing.length > 0 ? sdp.replace(given, `${given};${parameters}`) : sdp;
}

/** Returns the session id and version from the `o=` line. Together they identify a description. */
const getName = (sdp = '') => /^o=\S+ (\S+ \S+)/m.exec(sdp)?.[1] ?? '';

const isFromSameConnection = (one: string, other: string) => one.split(' ')[0] === other.split(' ')[0];

/** True if both descriptions come from the same connection. The peer may have replaced it in between. */
export const isSameConnection = (one: string | undefined, other: string | undefined): boolean =>
  isFromSameConnection(getName(one), getName(other));

const ANSWERS = /^a=x-answers:(.*?)\r?\n/m;

/** Marks which offer an answer belongs to, for `matchAnswer`. */
export const addOfferName = (answer: string, offer: string | undefined): string =>
  `${answer}a=x-answers:${getName(offer)}\r\n`;

/**
 * Returns whether an answer is for our latest offer, for an earlier one, or for a connection that we have closed. Many
 * answers arrive late after an outage. An answer that doesn't name its offer counts as `latest`.
 */
export function matchAnswer(own: string | undefined, answer = ''): 'latest' | 'earlier' | 'other connection' {
  const meant = ANSWERS.exec(answer)?.[1];
  if (meant === undefined || meant === getName(own)) return 'latest';
  return isFromSameConnection(meant, getName(own)) ? 'earlier' : 'other connection';
}

/** Returns the answer as the browser expects it, without the line that `addOfferName` has added. */
export const removeOfferName = (answer = ''): string => answer.replace(ANSWERS, '');
