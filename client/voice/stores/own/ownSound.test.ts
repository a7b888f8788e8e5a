// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { CallSession } from '../../callFocus.ts';

const MUTED = { muted: true, deafened: false };
const DEAFENED = { muted: true, deafened: true };

let page: typeof import('./ownSound.ts');
/** How the user sounds in each talk, as its own store shows that. */
let shown: Record<CallSession, typeof MUTED>;

/** Another window of the same browser. */
async function openWindow() {
  vi.resetModules();
  page = await import('./ownSound.ts');
  const here = { voice: MUTED, direct: MUTED };
  shown = here;
  for (const session of ['voice', 'direct'] as const)
    page.followOwnSound(session, sound => {
      here[session] = sound;
    });
}
beforeEach(async () => {
  localStorage.clear();
  await openWindow();
});

/** A talk that begins, as muted and deafened as it then is. */
function begin(session: CallSession, talkId = 'porch', isTakenOver = false) {
  page.beginOwnSound({ session, talkId, isTakenOver });
  return shown[session];
}
/** Whether the user is told now that they were muted in that talk without their doing. */
function isTold(session: CallSession) {
  const tell = vi.fn();
  page.tellIfMuted(session, tell);
  return tell.mock.calls.length === 1;
}

test('what is chosen outside of any talk holds for the next one of either kind, and no longer', () => {
  for (const session of ['direct', 'voice'] as const) {
    page.toggleOwnSound('deafened');
    expect(begin(session)).toEqual(DEAFENED);
    page.endOwnSound(session, true);
    expect(page.ownSound()).toEqual(page.SOUND_ON);
  }
  // The microphone was refused: the buttons go on showing what they showed.
  page.toggleOwnSound('muted');
  begin('voice');
  page.endOwnSound('voice', false);
  expect(page.ownSound()).toEqual(MUTED);
});

test('a call and a channel can be muted apart, and the common button opens no microphone that was closed', () => {
  begin('voice');
  begin('direct');
  page.toggleOwnSound('muted', 'direct');
  expect(shown).toEqual({ voice: page.SOUND_ON, direct: MUTED });
  page.toggleOwnSound('muted');
  expect(shown).toEqual({ voice: MUTED, direct: MUTED });
  page.toggleOwnSound('muted');
  expect(shown).toEqual({ voice: page.SOUND_ON, direct: MUTED });
  page.toggleOwnSound('muted');
  page.endOwnSound('voice', true);
  expect([page.ownSound(), begin('voice', 'attic')]).toEqual([MUTED, MUTED]);
});

const PRESSES = {
  join: () => begin('voice'),
  answer: () => begin('direct'),
  'take the channel over': () => begin('voice', 'attic', true),
  'take the call over': () => begin('direct', 'attic', true),
  'be let into a den': () => {
    page.partFromCall();
    page.beginOwnSound({ session: 'voice', talkId: 'den', isTakenOver: false, isOverhearing: true });
  },
  'read that one is muted': () => (['voice', 'direct'] as const).forEach(isTold),
  'hang up': () => {
    page.endOwnSound('direct', true);
    shown.direct = MUTED;
  },
  'mute there while it rings': () => page.muteBeforeCall(),
  "the channel's own": () => page.toggleOwnSound('muted', 'voice'),
  "the call's own": () => page.toggleOwnSound('muted', 'direct'),
  'deafen the channel': () => page.toggleOwnSound('deafened', 'voice'),
  mute: () => page.toggleOwnSound('muted'),
  unmute: () => page.toggleOwnSound('muted'),
  deafen: () => page.toggleOwnSound('deafened'),
  undeafen: () => page.toggleOwnSound('deafened'),
};

test.each<[presses: readonly (keyof typeof PRESSES)[], ...heardIn: CallSession[]]>([
  [['join', 'answer', "the channel's own", 'mute', 'unmute'], 'direct'],
  [['join', 'answer', "the channel's own", 'deafen', 'undeafen', 'unmute'], 'direct'],
  [['join', 'answer', 'deafen the channel', 'mute', 'unmute'], 'direct'],
  [['join', 'mute there while it rings', 'answer', 'mute', 'join', 'unmute'], 'direct'],
  [['join', 'answer', 'mute', "the call's own", 'mute', 'unmute'], 'direct'],
  [['join', 'answer', "the call's own", 'mute', 'unmute'], 'voice'],
  [['join', 'answer', "the channel's own", 'mute', 'hang up', 'unmute'], 'voice'],
  // Muted apart in both, one speaks to the caller first.
  [['join', 'answer', "the channel's own", "the call's own", 'unmute'], 'direct'],
  [['join', 'answer', "the channel's own", 'hang up', 'answer', 'unmute'], 'direct'],
  // Who only listens in the channel talks with nobody but the caller.
  [['join', 'mute', 'answer', 'unmute'], 'direct'],
  [['answer', 'take the channel over', 'mute', 'unmute'], 'direct'],
  [['take the channel over', 'answer', 'read that one is muted', 'mute', 'unmute'], 'direct'],
  [['join', 'answer', 'mute', 'join', 'unmute'], 'voice', 'direct'],
  [['answer', 'mute', 'join', 'unmute'], 'voice', 'direct'],
  [['join', 'take the call over', 'read that one is muted', 'mute', 'unmute'], 'voice', 'direct'],
  [['join', 'answer', "the call's own", 'be let into a den', 'unmute'], 'voice'],
  [
    ['join', 'answer', "the call's own", 'hang up', 'be let into a den', 'answer', 'mute', 'unmute'],
    'direct',
  ],
  [['join', 'answer', 'deafen the channel', "the channel's own", 'deafen']],
])('the common button unmutes nobody where they were muted apart: %j', (presses, ...heardIn) => {
  for (const press of presses) PRESSES[press]();
  expect((['voice', 'direct'] as const).filter(session => !shown[session].muted)).toEqual(heardIn);
});

test('a cough changes nothing: the channel hears one afterwards only if it did before, and the call no less', () => {
  const presses = Object.entries(PRESSES);
  const faults: string[] = [];
  for (const [first, pressFirst] of presses)
    for (const [second, pressSecond] of presses)
      for (const [third, pressThird] of presses) {
        begin('voice');
        for (const session of ['voice', 'direct'] as const) page.endOwnSound(session, true);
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

test('somebody muted in the channel alone does not read that they are muted', () => {
  begin('voice');
  begin('direct');
  page.toggleOwnSound('muted', 'voice');
  expect(page.ownSound()).toEqual(page.SOUND_ON);
  // The next channel opens no microphone.
  begin('voice', 'attic');
  expect(shown).toEqual({ voice: MUTED, direct: page.SOUND_ON });
  page.toggleOwnSound('muted');
  expect([shown, page.ownSound()]).toEqual([{ voice: MUTED, direct: MUTED }, MUTED]);
});

test('who mutes the channel alone while a call rings is heard in that call, and in no later talk without a press', () => {
  begin('voice');
  page.muteBeforeCall();
  // The channel may have been opening just then, and gives way to another while it still rings.
  expect([isTold('voice'), begin('voice', 'attic')]).toEqual([false, MUTED]);
  expect([begin('direct'), shown.voice]).toEqual([page.SOUND_ON, MUTED]);
  page.endOwnSound('direct', true);
  expect([begin('direct'), begin('voice')]).toEqual([MUTED, MUTED]);
  page.endOwnSound('direct', true);

  page.toggleOwnSound('muted');
  page.muteBeforeCall();
  // The common button, pressed while it rings.
  page.toggleOwnSound('muted');
  expect([begin('direct'), shown.voice]).toEqual([MUTED, MUTED]);
});

test('a talk that is muted without a press asks for a word, and before that the muting ends with it', () => {
  const begins = (isTakenOver: boolean) => begin('voice', 'porch', isTakenOver).muted;
  // The user goes on to another channel before they sit in this one, or it cannot be joined.
  expect([begins(true), begins(false)]).toEqual([true, false]);
  begins(true);
  page.endOwnSound('voice', false);
  expect(page.ownSound()).toEqual(page.SOUND_ON);

  // They read that they are muted, or have pressed it themselves: then it holds.
  expect([begins(true), isTold('voice'), begins(false)]).toEqual([true, true, true]);
  page.endOwnSound('voice', true);
  begins(true);
  page.toggleOwnSound('muted');
  page.toggleOwnSound('muted');
  expect([isTold('voice'), begins(false)]).toEqual([false, true]);
});

test('a talk that is taken over stays as muted as it was, and is muted where that is unknown', async () => {
  begin('voice');
  await openWindow();
  expect(begin('voice', 'porch', true)).toEqual(page.SOUND_ON);
  page.toggleOwnSound('deafened');
  const second = page;
  await openWindow();
  expect(begin('voice', 'porch', true)).toEqual(DEAFENED);
  // The window that has lost the talk knows nothing of it any more, and takes nothing from the one that has it.
  second.endOwnSound('voice', true);
  page.toggleOwnSound('muted');
  await openWindow();
  expect(begin('voice', 'porch', true)).toEqual({ muted: false, deafened: true });
  page.endOwnSound('voice', true);
  for (const talkId of ['porch', 'attic']) {
    expect(begin('voice', talkId, true)).toEqual(MUTED);
    page.endOwnSound('voice', true);
  }

  // A window that crashed cannot tell how muted they were later, on their phone.
  begin('voice');
  await openWindow();
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 120_000);
  expect(begin('voice', 'porch', true)).toEqual(MUTED);
  clock.mockRestore();
});
