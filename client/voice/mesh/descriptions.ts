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

/** A description's own name: the connection that made it, and its number there. */
const nameOf = (sdp = '') => /^o=\S+ (\S+ \S+)/m.exec(sdp)?.[1] ?? '';

const isOfSame = (one: string, other: string) => one.split(' ')[0] === other.split(' ')[0];

/** Whether both come from the same connection of the peer, which may have built a new one meanwhile. */
export const isSameConnection = (one: string | undefined, other: string | undefined): boolean =>
  isOfSame(nameOf(one), nameOf(other));

const ANSWERS = /^a=x-answers:(.*?)\r?\n/m;

/** An answer that says which offer it is for. */
export const withOffer = (answer: string, offer: string | undefined): string =>
  `${answer}a=x-answers:${nameOf(offer)}\r\n`;

/**
 * Whether an answer is for what this side said last, for something it said earlier, or for a connection that it has given
 * up: many come late when a network is back. Answers of clients that do not name the offer are taken as they come.
 */
export function whatIsAnswered(
  own: string | undefined,
  answer = '',
): 'latest' | 'earlier' | 'other connection' {
  const meant = ANSWERS.exec(answer)?.[1];
  if (meant === undefined || meant === nameOf(own)) return 'latest';
  return isOfSame(meant, nameOf(own)) ? 'earlier' : 'other connection';
}

/** The answer as the browser knows it. */
export const withoutOffer = (answer = ''): string => answer.replace(ANSWERS, '');
