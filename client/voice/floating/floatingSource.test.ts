/*
 * Builds call and channel states by hand and checks which stream picture-in-picture gets from
 * them. The states share one peer, one camera and one shared screen, so a case changes little more
 * than the field that decides it. The last test swaps the peers after the check has been created,
 * because that check compares the peers of then and now.
 */
import { expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';
import { useVoice } from '../stores/voice.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import { createReturnCheck, getCallSource, getChannelSource } from './floatingSource.ts';

/**
 * An object with just an id is enough: streams are compared by identity, and the id is part of a
 * watched screen's id, as in `maya film`.
 */
const stream = (id: string) => ({ id }) as MediaStream;
const [camera, film] = [stream('camera'), stream('film')];
const peers = { c1: { userId: 'maya', speaking: false, muted: false, deafened: false } };
const picked = { id: 'c1-screen', connectionId: 'c1', userId: 'maya', kind: 'screen' } as const;

test('in a call, picture-in-picture shows the screen that the user is watching, or else the camera', () => {
  const call: CallState = {
    ...useCall.getInitialState(),
    peers,
    picked,
    status: 'active',
    other: { id: 'maya', displayName: 'Maya' } as PublicUser,
    videoStreams: { c1: camera },
    screenStreams: { c1: film },
  };
  // The picked screen isn't being watched, so it is no candidate and the first camera wins.
  expect(getCallSource(call, [])?.stream).toBe(camera);
  expect(getCallSource({ ...call, watchedScreenIds: ['maya film'] }, [])?.stream).toBe(film);
  // Hiding Maya removes both her camera and her screen, but the name still comes from `other`.
  expect(getCallSource(call, ['maya'])).toMatchObject({
    stream: null,
    name: 'Maya',
  });
  expect(getCallSource({ ...call, status: 'idle' }, [])).toBeNull();
});

test('in a voice channel, picture-in-picture shows neither a music bot’s video nor a screen that the user is not watching', () => {
  const voice: VoiceState = {
    ...useVoice.getInitialState(),
    channelId: 'v1',
    peers,
    picked,
    videoStreams: { 'bot:dj': camera },
  };
  expect(getChannelSource(voice, [])).toMatchObject({ stream: null, name: 'Voice call' });
  expect(getChannelSource({ ...voice, videoStreams: { c1: camera } }, [])?.stream).toBe(camera);

  const shared = { ...voice, screenStreams: { c1: film } };
  expect(getChannelSource(shared, [])?.stream).toBeNull();
  const watched = { ...shared, watchedScreenIds: ['maya film'] };
  expect(getChannelSource(watched, [])?.stream).toBe(film);

  // Maya's screen was enlarged when the user went to a chat. She has reconnected since, and it is still
  // shown instead of her face.
  const left = {
    ...watched,
    picked: { ...picked, id: 'c0-screen', connectionId: 'c0' },
    videoStreams: { c1: camera },
  };
  // `c0` is not among the peers, so only the user id `maya` can lead to the film, which is now
  // under `c1`.
  expect(getChannelSource(left, [])?.stream).toBe(film);
});

test('picture-in-picture waits for a missing video only if its owner has reconnected', () => {
  const [owner, friend] = [peers.c1, { ...peers.c1, userId: 'theo' }];
  const before = { ...useVoice.getInitialState(), peers, screenStreams: { c1: film } };
  let now: VoiceState = before;
  // This must run while `now` still contains the film, because it notes the connection `c1` and
  // the user `maya` here.
  const willReturn = createReturnCheck(() => now, film);
  const willReturnWith = (then: VoiceState['peers']) => {
    now = { ...before, peers: then, screenStreams: {} };
    return willReturn();
  };
  // `c1` is gone, but `maya` is present again as `c2`.
  expect(willReturnWith({ c2: owner, c3: friend })).toBe(true);
  expect(willReturnWith({ c1: owner, c3: friend }), 'they have ended it').toBe(false);
  expect(willReturnWith({ c3: friend }), 'they have left').toBe(false);
});
