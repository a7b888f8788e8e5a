/*
 * Runs short, hand-written session descriptions through the codec tuning and the matching of
 * answers to offers. No real connection is needed, because both work on text alone.
 */
import { expect, test } from 'vitest';
import { addOfferName, isSameConnection, matchAnswer, removeOfferName, tuneOpusSdp } from './descriptions.ts';

test('adds our codec settings, and keeps those that the browser has set', () => {
  const codec = 'a=rtpmap:111 opus/48000/2';
  const tuned = (...lines: string[]) => tuneOpusSdp(lines.join('\r\n')).split('\r\n');
  // `stereo=1` is already given, so only the other two settings are appended.
  expect(tuned('v=0', codec, 'a=fmtp:111 minptime=10;stereo=1', 'a=mid:0')).toEqual([
    'v=0',
    codec,
    'a=fmtp:111 minptime=10;stereo=1;useinbandfec=1;maxaveragebitrate=48000',
    'a=mid:0',
  ]);
  // Without an `a=fmtp` line, a new one with all three settings goes right below the codec.
  expect(tuned(codec, 'a=mid:0')).toEqual([
    codec,
    'a=fmtp:111 useinbandfec=1;maxaveragebitrate=48000;stereo=0',
    'a=mid:0',
  ]);
  expect(tuned('a=rtpmap:96 VP8/90000')).toEqual(['a=rtpmap:96 VP8/90000']);
});

test('recognises late answers, to an earlier offer or to another connection', () => {
  const offer = (connection: number, number: number) =>
    `v=0\r\no=- ${connection} ${number} IN IP4 127.0.0.1\r\n`;
  const answer = addOfferName('v=0\r\n', offer(7, 2));
  const own = [offer(7, 2), offer(7, 3), offer(8, 2)];
  // The answer names `7 2`. `7 3` has the same session id but another version, and `8 2` has
  // another session id.
  expect(own.map(sdp => matchAnswer(sdp, answer))).toEqual(['latest', 'earlier', 'other connection']);
  expect(matchAnswer(offer(8, 2), removeOfferName(answer))).toBe('latest');
  expect([isSameConnection(offer(7, 2), offer(7, 3)), isSameConnection(offer(7, 2), offer(8, 2))]).toEqual([
    true,
    false,
  ]);
});
