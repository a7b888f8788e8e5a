/*
 * Checks the call's plain functions without rendering anything: the texts for a given state, the
 * rule for a missing person, and the geometry of the floating windows. States are built from the
 * store's initial state plus the fields that matter to a case, so the store itself stays
 * unchanged.
 */
import { expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { getCallDockText } from '../dock/CallDock.tsx';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';
import type { TalkPeer } from '../talk/talkState.ts';
import { getCallStatus, isOtherMissing } from './callStatus.ts';
import { type Edge, getNearestCorner, resizeRect } from './floatingRect.ts';

/**
 * Without `link`, the person has joined but no connection is reported yet. The dock then still
 * says "Connecting", while the screen shows no status.
 */
const peer = (link?: TalkPeer['link']) => ({
  c1: { userId: 'maya', speaking: false, muted: false, deafened: false, link },
});

test.each<{ call: Partial<CallState>; screen: string | null; dock: string }>([
  { call: {}, screen: 'Connecting…', dock: 'Connecting' },
  { call: { connecting: true }, screen: 'Connecting…', dock: 'Connecting' },
  { call: { peers: peer(), peerSeen: true }, screen: null, dock: 'Connecting' },
  { call: { peers: peer('connected'), peerSeen: true }, screen: null, dock: 'Voice Connected' },
  { call: { peers: peer('reconnecting') }, screen: 'Reconnecting to Maya…', dock: 'Reconnecting' },
  { call: { peerSeen: true, otherLeft: true }, screen: 'Maya left the call', dock: 'Maya left' },
  // The call screen doesn't mention someone who has only been missing for a moment.
  { call: { peerSeen: true }, screen: null, dock: 'Waiting for peer' },
])('the call screen shows $screen, and the dock shows $dock', ({ call, screen, dock }) => {
  // `call` is spread last, so that a row can override the defaults.
  const state = { ...useCall.getInitialState(), other: { displayName: 'Maya' } as PublicUser, ...call };
  expect(getCallStatus(state, 'Maya', false)).toBe(screen);
  expect(getCallDockText(state, 'Maya')).toBe(dock);
});

// Someone who was never seen is still awaited, and someone who left is known to be gone.
test('only someone who was in the call and did not leave counts as missing', () => {
  const missing = (call: Partial<CallState>) => isOtherMissing({ ...useCall.getInitialState(), ...call });
  expect(missing({ peerSeen: true })).toBe(true);
  expect([missing({}), missing({ peerSeen: true, otherLeft: true })]).toEqual([false, false]);
});

const VIEW = { width: 1000, height: 800 };
// The opposite edge stays in place. In the last row the right edge is at 100 + 300 = 400. The
// width stops at 220, so x becomes 400 - 220 = 180. In the second row the height stops at 692,
// which leaves 800 - 100 - 692 = 8 pixels below.
test.each<[Edge, number, number, object]>([
  ['se', 50, 40, { x: 100, y: 100, width: 350, height: 240 }],
  ['se', -500, 5000, { x: 100, y: 100, width: 220, height: 692 }],
  ['nw', -500, -20, { x: 0, y: 80, width: 400, height: 220 }],
  ['w', 500, 0, { x: 180, y: 100, width: 220, height: 200 }],
])('resizes the small call window when its edge %s is dragged by %i, %i', (edge, x, y, expected) => {
  expect(resizeRect({ x: 100, y: 100, width: 300, height: 200 }, edge, { x, y }, VIEW)).toEqual(expected);
});

test('on a phone, the row of tiles moves to the nearest corner between the bars', () => {
  // The first drop goes to the top left, 8 below the header: 56 + 8 = 64. The second has its
  // centre at 310 of 400, so it goes right: 400 - 100 - 12 = 288, and down: 800 - 90 - 60 - 12 =
  // 638.
  const drop = (x: number, y: number) =>
    getNearestCorner({ x, y, width: 100, height: 60 }, { width: 400, height: 800 }, { top: 56, bottom: 90 });
  expect([drop(30, 30), drop(260, 500)]).toEqual([
    { x: 12, y: 64 },
    { x: 288, y: 638 },
  ]);
});
