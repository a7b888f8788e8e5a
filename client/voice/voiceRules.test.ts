// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { useSettings } from '#core/settings/settings.ts';
import { amplify } from './capture/appAudio.ts';
import { createKeepAlive } from './capture/keepAlive.ts';
import { decodePcm } from './capture/pcmTrack.ts';
import { screenCaptureConstraints } from './capture/quality.ts';
import { getClipFileName } from './clips/clipFileName.ts';
import { micGate, OPEN_GATE } from './microphone/micGate.ts';
import { getMusicLine } from './music/musicText.ts';
import {
  proximityFactor,
  proximityGain,
  setProximityVolumes,
  softFalloff,
  volumeCurve,
} from './playback/volumes.ts';
import { getUserHeardInCall } from './stores/voice.ts';

// The level of 0.2 is above the threshold of 0.12, so the gate opens at 1,000 ms. The later level
// of 0.05 is too quiet to open it, so only the hold time keeps it open: it still passes at 400 ms
// and is closed at 401 ms.
test('the noise gate stays open until a word has ended, and always if there is no threshold or no measurement', () => {
  const loud = micGate(OPEN_GATE, 0.2, 0.12, 1_000);
  const after = (ms: number) => micGate(loud, 0.05, 0.12, 1_000 + ms).open;
  expect([after(30), after(400), after(401)]).toEqual([true, true, false]);
  // Starts from a closed gate without hold time, so an open result can only come from the missing
  // threshold (0) or the missing measurement (null).
  const closed = { open: false, holdUntil: 0 };
  expect(micGate(closed, 0, 0, 5_000).open).toBe(true);
  expect(micGate(closed, null, 0.5, 5_000).open).toBe(true);
});

test('low volume settings have finer steps, high ones boost the voice, and people further away are quieter', () => {
  // Below 1 the setting is cubed (0.5 gives 0.125), above 1 it is used as it is, and it is capped
  // at 2. An unset volume counts as 1. Note that map also passes the index as a second argument.
  expect([0, 0.5, 1, 1.5, 3, undefined].map(volumeCurve)).toEqual([0, 0.125, 1, 1.5, 2, 1]);
  // Distance 6 lies halfway down the range: 0.675 is the middle of 1 and 0.35.
  expect([softFalloff(1), softFalloff(6), softFalloff(30)]).toEqual([1, 0.675, expect.closeTo(0.35)]);
  // This curve falls much further than the soft one, but at distance 30 it still leaves 0.06
  // rather than silence.
  expect([proximityGain(1), proximityGain(9), proximityGain(30)]).toEqual([1, 0.25, 0.06]);
  // Volumes are stored per place, so the same person has 0.4 in one and the neutral factor 1 in
  // another that has none set.
  setProximityVolumes('lounge', new Map([['ann', 0.4]]));
  expect([proximityFactor('lounge', 'ann'), proximityFactor('attic', 'ann')]).toEqual([0.4, 1]);
});

test('silences someone in the channel only if the user hears them in the call', () => {
  const peer = { userId: 'theo', speaking: false, muted: false, deafened: false, link: 'connected' } as const;
  // Here muted belongs to the other person and deafened to the user. Either one means that nobody
  // is heard. The result is the person's userId, not the key under which the peer is stored.
  const getHeard = (muted: boolean, deafened: boolean) =>
    getUserHeardInCall({ deafened, peers: { a: { ...peer, muted } } });
  expect([getHeard(false, false), getHeard(true, false), getHeard(false, true)]).toEqual([
    'theo',
    undefined,
    undefined,
  ]);
});

// Samples are 16-bit with the low byte first, divided by 32768: 16384 gives 0.5 and -32768 gives
// -1. The fifth byte is half a sample and is dropped.
test('decodes PCM samples, and clamps amplified samples to the full level', () => {
  // 16384, -32768, and one stray byte.
  expect([...decodePcm(btoa('\x00\x40\x00\x80\x01'))]).toEqual([0.5, -1]);
  // The gain is 1.6, so 0.5 becomes 0.8, while -0.9 would become -1.44 and is held at -1. The 0.8
  // needs closeTo because 32-bit floats cannot store it exactly.
  expect([...amplify(Float32Array.of(0.5, -0.9))]).toEqual([expect.closeTo(0.8), -1]);
});

test('captures a screen in the chosen resolution, or at its own if none is chosen', () => {
  const { update } = useSettings.getState();
  update({ screenResolution: '1440', screenFps: 30 });
  expect(screenCaptureConstraints()).toMatchObject({ width: { max: 2560 }, height: { max: 1440 } });
  // Changes the resolution only. The 30 fps from the first update stay in the store, and toEqual
  // then proves that no size limit is left.
  update({ screenResolution: 'source' });
  expect(screenCaptureConstraints()).toEqual({ frameRate: { ideal: 30, max: 30 } });
});

test('keeps the microphone alive until the last talk has ended', async () => {
  const calls: string[] = [];
  const start = vi.fn(async () => void calls.push('start'));
  const keepAlive = createKeepAlive(async () => ({ start, stop: async () => void calls.push('stop') }));
  // Replaces the first start only, so the failed attempt is not recorded in calls.
  start.mockRejectedValueOnce(new Error('not now'));
  await expect(keepAlive('voice', true)).rejects.toThrow('not now');
  // The failed start still counts as a talk for 'voice'. So the 'direct' talk tries the start
  // again, and its end does not stop anything, because 'voice' is still held.
  await Promise.all([keepAlive('direct', true), keepAlive('direct', false)]);
  expect(calls).toEqual(['start']);
  await keepAlive('voice', false);
  expect(calls).toEqual(['start', 'stop']);
});

test('describes the current song in one line, with its length if it is known', () => {
  const current = { title: 'Slow Tide', webpageUrl: '', requestedBy: 'k', requestedByName: 'Kofi' };
  // Both queued songs are counted in the line, whether or not there is a current one. 3,725
  // seconds are 1 hour, 2 minutes and 5 seconds, written as 1:02:05.
  const state = { channelId: 'c', active: true, paused: false, queue: [current, current] };
  expect([
    getMusicLine({ ...state, current: { ...current, durationSeconds: 3_725 }, queue: [] }),
    getMusicLine({ ...state, current, paused: true }),
    getMusicLine({ ...state, current: null }),
  ]).toEqual(['Playing · 1:02:05 · Kofi', 'Paused · Kofi · +2 queued', 'Playing · +2 queued']);
});

test('names a clip after the person and the time', () => {
  const at = new Date('2026-03-01T18:05:09Z');
  // The space, slash and space together become a single underscore, and the time is written in
  // UTC, so the name does not depend on the time zone of the machine.
  expect(getClipFileName('Ann / Lee', at)).toBe('clip-Ann_Lee-2026-03-01-18-05-09.webm');
  // The person's part is cut to 40 characters, and the time stays complete.
  expect(getClipFileName('a'.repeat(60), at)).toBe(`clip-${'a'.repeat(40)}-2026-03-01-18-05-09.webm`);
});
