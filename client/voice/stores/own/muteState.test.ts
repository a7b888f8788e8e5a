// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { NOT_MUTED, type TalkKind } from '../../talk/talkState.ts';

const MUTED = { muted: true, deafened: false };
const DEAFENED = { muted: true, deafened: true };

let page: typeof import('./muteState.ts');
/** The mute state of each talk, as its own store shows it. */
let shown: Record<TalkKind, typeof MUTED>;

/** Opens another window of the same browser. */
async function openWindow() {
  vi.resetModules();
  page = await import('./muteState.ts');
  const here = { voice: MUTED, direct: MUTED };
  shown = here;
  for (const talkKind of ['voice', 'direct'] as const)
    page.followMuteState(talkKind, sound => {
      here[talkKind] = sound;
    });
}
beforeEach(async () => {
  localStorage.clear();
  await openWindow();
});

/** Starts a talk and returns its mute state. */
function start(talkKind: TalkKind, talkId = 'porch', isTakenOver = false) {
  page.startMuteState({ talkKind, talkId, isTakenOver });
  return shown[talkKind];
}
/** Calls `notifyIfMuted`. Returns true if the user was notified. */
function isNotified(talkKind: TalkKind) {
  const notify = vi.fn();
  page.notifyIfMuted(talkKind, notify);
  return notify.mock.calls.length === 1;
}

test('a mute state chosen outside of a talk applies to the next talk of either kind, and only to that one', () => {
  for (const talkKind of ['direct', 'voice'] as const) {
    page.toggleMuteState('deafened');
    expect(start(talkKind)).toEqual(DEAFENED);
    page.endMuteState(talkKind, true);
    expect(page.getMuteState()).toEqual(NOT_MUTED);
  }
  // The microphone was refused, so the talk never started, and the user's choice is kept.
  page.toggleMuteState('muted');
  start('voice');
  page.endMuteState('voice', false);
  expect(page.getMuteState()).toEqual(MUTED);
});

test('a call and a channel can be muted separately, and the main button does not unmute the one that was muted separately', () => {
  start('voice');
  start('direct');
  page.toggleMuteState('muted', 'direct');
  expect(shown).toEqual({ voice: NOT_MUTED, direct: MUTED });
  page.toggleMuteState('muted');
  expect(shown).toEqual({ voice: MUTED, direct: MUTED });
  page.toggleMuteState('muted');
  expect(shown).toEqual({ voice: NOT_MUTED, direct: MUTED });
  page.toggleMuteState('muted');
  page.endMuteState('voice', true);
  expect([page.getMuteState(), start('voice', 'attic')]).toEqual([MUTED, MUTED]);
});

const PRESSES = {
  join: () => start('voice'),
  answer: () => start('direct'),
  'take over the channel': () => start('voice', 'attic', true),
  'take over the call': () => start('direct', 'attic', true),
  'be let into a den': () => {
    page.separateRingingCall();
    page.startMuteState({ talkKind: 'voice', talkId: 'den', isTakenOver: false, isDuringCall: true });
  },
  'read that the page muted the user': () => (['voice', 'direct'] as const).forEach(isNotified),
  'hang up': () => {
    page.endMuteState('direct', true);
    shown.direct = MUTED;
  },
  'mute the channel while a call rings': () => page.muteChannelDuringRing(),
  "the channel's button": () => page.toggleMuteState('muted', 'voice'),
  "the call's button": () => page.toggleMuteState('muted', 'direct'),
  'deafen the channel': () => page.toggleMuteState('deafened', 'voice'),
  mute: () => page.toggleMuteState('muted'),
  unmute: () => page.toggleMuteState('muted'),
  deafen: () => page.toggleMuteState('deafened'),
  undeafen: () => page.toggleMuteState('deafened'),
};

test.each<[presses: readonly (keyof typeof PRESSES)[], ...heardIn: TalkKind[]]>([
  [['join', 'answer', "the channel's button", 'mute', 'unmute'], 'direct'],
  [['join', 'answer', "the channel's button", 'deafen', 'undeafen', 'unmute'], 'direct'],
  [['join', 'answer', 'deafen the channel', 'mute', 'unmute'], 'direct'],
  [['join', 'mute the channel while a call rings', 'answer', 'mute', 'join', 'unmute'], 'direct'],
  [['join', 'answer', 'mute', "the call's button", 'mute', 'unmute'], 'direct'],
  [['join', 'answer', "the call's button", 'mute', 'unmute'], 'voice'],
  [['join', 'answer', "the channel's button", 'mute', 'hang up', 'unmute'], 'voice'],
  // After muting the two talks separately, the main button unmutes only the call.
  [['join', 'answer', "the channel's button", "the call's button", 'unmute'], 'direct'],
  [['join', 'answer', "the channel's button", 'hang up', 'answer', 'unmute'], 'direct'],
  // Someone who was already muted in the channel only wants to be heard in the call.
  [['join', 'mute', 'answer', 'unmute'], 'direct'],
  [['answer', 'take over the channel', 'mute', 'unmute'], 'direct'],
  [['take over the channel', 'answer', 'read that the page muted the user', 'mute', 'unmute'], 'direct'],
  [['join', 'answer', 'mute', 'join', 'unmute'], 'voice', 'direct'],
  [['answer', 'mute', 'join', 'unmute'], 'voice', 'direct'],
  [['join', 'take over the call', 'read that the page muted the user', 'mute', 'unmute'], 'voice', 'direct'],
  [['join', 'answer', "the call's button", 'be let into a den', 'unmute'], 'voice'],
  [
    ['join', 'answer', "the call's button", 'hang up', 'be let into a den', 'answer', 'mute', 'unmute'],
    'direct',
  ],
  [['join', 'answer', 'deafen the channel', "the channel's button", 'deafen']],
])('the main button unmutes only talks where the user wants to be heard: %j', (presses, ...heardIn) => {
  for (const press of presses) PRESSES[press]();
  expect((['voice', 'direct'] as const).filter(talkKind => !shown[talkKind].muted)).toEqual(heardIn);
});

test('muting and unmuting with the main button leaves the channel as it was, and does not leave the call muted', () => {
  const presses = Object.entries(PRESSES);
  const faults: string[] = [];
  for (const [first, pressFirst] of presses)
    for (const [second, pressSecond] of presses)
      for (const [third, pressThird] of presses) {
        start('voice');
        for (const talkKind of ['voice', 'direct'] as const) page.endMuteState(talkKind, true);
        Object.assign(shown, { voice: MUTED, direct: MUTED });
        for (const press of [pressFirst, pressSecond, pressThird]) press();
        const { voice, direct } = shown;
        if (voice.muted && direct.muted) continue;
        PRESSES.mute();
        PRESSES.unmute();
        if (shown.voice.muted !== voice.muted || (shown.direct.muted && !direct.muted))
          faults.push([first, second, third].join(', '));
      }
  expect(faults).toEqual([]);
});

test('the main button does not look muted if the user is muted only in the channel', () => {
  start('voice');
  start('direct');
  page.toggleMuteState('muted', 'voice');
  expect(page.getMuteState()).toEqual(NOT_MUTED);
  // The user stays muted in the next channel.
  start('voice', 'attic');
  expect(shown).toEqual({ voice: MUTED, direct: NOT_MUTED });
  page.toggleMuteState('muted');
  expect([shown, page.getMuteState()]).toEqual([{ voice: MUTED, direct: MUTED }, MUTED]);
});

test('muting the channel while a call rings does not mute that call, but does mute later talks', () => {
  start('voice');
  page.muteChannelDuringRing();
  // While the call rings, the channel finishes opening, and the user switches to another one.
  expect([isNotified('voice'), start('voice', 'attic')]).toEqual([false, MUTED]);
  expect([start('direct'), shown.voice]).toEqual([NOT_MUTED, MUTED]);
  page.endMuteState('direct', true);
  expect([start('direct'), start('voice')]).toEqual([MUTED, MUTED]);
  page.endMuteState('direct', true);

  page.toggleMuteState('muted');
  page.muteChannelDuringRing();
  // The main button is pressed while the call rings.
  page.toggleMuteState('muted');
  expect([start('direct'), shown.voice]).toEqual([MUTED, MUTED]);
});

test('notifies users when the page has muted them, and unmutes them if the talk ends before that', () => {
  const startsMuted = (isTakenOver: boolean) => start('voice', 'porch', isTakenOver).muted;
  // The user switches to another channel before the first one has opened, or the channel can't be joined.
  expect([startsMuted(true), startsMuted(false)]).toEqual([true, false]);
  startsMuted(true);
  page.endMuteState('voice', false);
  expect(page.getMuteState()).toEqual(NOT_MUTED);

  // Once the user has read that they are muted, or has pressed the button, it counts as their choice.
  expect([startsMuted(true), isNotified('voice'), startsMuted(false)]).toEqual([true, true, true]);
  page.endMuteState('voice', true);
  startsMuted(true);
  page.toggleMuteState('muted');
  page.toggleMuteState('muted');
  expect([isNotified('voice'), startsMuted(false)]).toEqual([false, true]);
});

test('a talk taken over from another window keeps its mute state, and is muted if that is unknown', async () => {
  start('voice');
  await openWindow();
  expect(start('voice', 'porch', true)).toEqual(NOT_MUTED);
  page.toggleMuteState('deafened');
  const second = page;
  await openWindow();
  expect(start('voice', 'porch', true)).toEqual(DEAFENED);
  // The window that lost the talk doesn't remove the state that the new window shares.
  second.endMuteState('voice', true);
  page.toggleMuteState('muted');
  await openWindow();
  expect(start('voice', 'porch', true)).toEqual({ muted: false, deafened: true });
  page.endMuteState('voice', true);
  for (const talkId of ['porch', 'attic']) {
    expect(start('voice', talkId, true)).toEqual(MUTED);
    page.endMuteState('voice', true);
  }

  // A crashed window can't share that the user muted themselves later, on their phone.
  start('voice');
  await openWindow();
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 120_000);
  expect(start('voice', 'porch', true)).toEqual(MUTED);
  clock.mockRestore();
});
