/*
 * Checks how a browser report turns into link statistics and signal bars, with made-up reports
 * instead of a connection. One builder supplies two measurements that differ in the voice counters
 * only, and these are parsed and then compared.
 */
import { expect, test } from 'vitest';
import { deriveLinkStats, getSignalBars, parseRtcStats } from './linkStats.ts';

/**
 * The screen's sound stands before the voice but has the higher `mid`, so choosing by position
 * would read 9,999 packets. Likewise `other` has succeeded, but the transport selects `used`,
 * hence 50 ms and not 9,000.
 */
const report = (packetsReceived: number, packetsLost: number, bytesReceived: number) => [
  {
    id: 'screen',
    type: 'inbound-rtp',
    kind: 'audio',
    mid: '1',
    packetsReceived: 9_999,
    bytesReceived: 1_000,
  },
  { id: 'voice', type: 'inbound-rtp', kind: 'audio', mid: '0', packetsReceived, packetsLost, bytesReceived },
  { id: 'picture', type: 'inbound-rtp', kind: 'video', mid: '2', bytesReceived: 1_000 },
  { id: 'out', type: 'outbound-rtp', bytesSent: 500 },
  { id: 'transport', type: 'transport', selectedCandidatePairId: 'used' },
  { id: 'other', type: 'candidate-pair', state: 'succeeded', nominated: true, currentRoundTripTime: 9 },
  {
    id: 'used',
    type: 'candidate-pair',
    currentRoundTripTime: 0.05,
    localCandidateId: 'local',
    remoteCandidateId: 'remote',
  },
  { id: 'local', type: 'local-candidate', candidateType: 'host', protocol: 'udp' },
  { id: 'remote', type: 'remote-candidate', candidateType: 'relay' },
];

test('reads the voice statistics, the route and the total traffic from a report, and compares it with the previous one', () => {
  const before = parseRtcStats(report(100, 0, 10_000));
  const now = parseRtcStats(report(190, 10, 20_000));
  // The voice's 10,000 bytes plus 1,000 each for the screen's sound and the picture.
  expect(before).toMatchObject({ packets: 100, rttMs: 50, route: 'relay', protocol: 'udp', bytesIn: 12_000 });
  const first = deriveLinkStats(null, before, { state: 'connected', seconds: 0 });
  expect(first).toMatchObject({ loss: 0, kbpsIn: 0, kbpsOut: 0 });
  // Of 100 new packets 10 were lost, which is 0.1. 10,000 new bytes are 80,000 bits, and over 2
  // seconds that makes 40 kbps.
  expect(deriveLinkStats(before, now, { state: 'connected', seconds: 2 })).toMatchObject({
    loss: 0.1,
    kbpsIn: 40,
  });
  expect(parseRtcStats([])).toMatchObject({ packets: null, route: 'unknown', protocol: null, rttMs: null });
});

// Both limits are exclusive: exactly 150 ms and 0.02 still give 4 bars.
test.each([
  ['failed', 0, 0, 0],
  ['reconnecting', 0, 0, 1],
  ['poor', 0, 0, 2],
  ['connected', 151, 0, 3],
  ['connected', 0, 0.03, 3],
  ['connected', 150, 0.02, 4],
] as const)('a %s link with %i ms and loss %f shows %i bars', (state, rttMs, loss, bars) => {
  expect(getSignalBars(state, { rttMs, loss })).toBe(bars);
});
