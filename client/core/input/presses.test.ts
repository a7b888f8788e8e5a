// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { combineStops } from '../listeners.ts';
import { ignoreStrayPresses, pressOnce } from './presses.ts';
import { ignoreStrayKeys } from './strayKeys.ts';

// The half second starts with the answer and not with the press, because `pressOnce` sets its
// timer in `finally`. After 499 ms 'vote' is still blocked, and one millisecond later it is free.
test('ignores further presses until half a second after the response to the first', async () => {
  vi.useFakeTimers();
  const answers: (() => void)[] = [];
  const press = () => void pressOnce('vote', () => new Promise<void>(resolve => answers.push(resolve)));
  press();
  press();
  expect(answers).toHaveLength(1);
  answers[0]?.();
  // The async variant also lets promises settle. Without that, `finally` would not have run yet,
  // and there would be no timer to advance.
  await vi.advanceTimersByTimeAsync(499);
  press();
  expect(answers).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  press();
  expect(answers).toHaveLength(2);
  vi.useRealTimers();
});

describe('ignoring stray presses', () => {
  let stop: () => void;
  let received: string[];
  // The text of a button that counts as having only just appeared. The callback below reads it for
  // every event, so a test can change it midway.
  let unseen: string | undefined;

  beforeEach(() => {
    // The code compares an event's `timeStamp` with `performance.now()`, so the fake clock has to
    // drive both for the pauses below to count.
    vi.useFakeTimers();
    unseen = undefined;
    stop = combineStops([
      ignoreStrayKeys(),
      ignoreStrayPresses(({ target }) => (target as Element).textContent === unseen),
    ]);
    received = [];
    // The first button covers all positions below x = 100, and the last button the others.
    document.elementFromPoint = x => document.body[x < 100 ? 'firstElementChild' : 'lastElementChild'];
  });
  afterEach(() => {
    // The listeners are on `window`, which outlives the body's content. Without this, those of
    // earlier tests would also act on the events of the next one.
    stop();
    vi.useRealTimers();
  });

  // Plays a whole press: down, 300 ms of holding, then the click on the same element. Records the
  // text only if nothing has cancelled the click. The holding time does not use up the half
  // second, which runs from one click to the next `pointerdown`.
  function press(x: number, pointerType = 'mouse') {
    const pressed = document.elementFromPoint(x, 0);
    const at = { bubbles: true, cancelable: true, clientX: x, pointerType };
    pressed?.dispatchEvent(new PointerEvent('pointerdown', at));
    vi.advanceTimersByTime(300);
    const click = new MouseEvent('click', { ...at, detail: 1 });
    if (pressed?.dispatchEvent(click)) received.push(pressed.textContent);
  }

  type Change = (first: Element) => void;
  const nothing: Change = () => undefined;
  // Keeps the element and changes its words, so only the comparison with the stored text can
  // notice it.
  const says =
    (text: string): Change =>
    first => {
      first.textContent = text;
    };
  // Creates a new element, which counts as a change even if its text is the same, as in the next
  // row's 'Accept'.
  const isReplacedBy =
    (html: string): Change =>
    first => {
      first.outerHTML = html;
    };
  // `getOpenState` returns null before this and 'true' after it, while the element and its text
  // stay the same.
  const opensMenu: Change = first => first.setAttribute('aria-expanded', 'true');
  // The new button becomes the body's first child, so `elementFromPoint` finds it where the first
  // button was. That one stays in the document.
  const isCovered: Change = first => first.insertAdjacentHTML('beforebegin', '<button>Log out</button>');

  // `after` is the pause in milliseconds between the first click and the second press, and `x` is
  // the position of the second press. `finger` raises the distance that still counts as near from
  // 6 to 20 pixels.
  type Second = { readonly after?: number; readonly x?: number; readonly finger?: true };

  // The first press is at x = 95. A second one at 92 is 3 pixels away and near for a mouse, but
  // one at 80 is 15 away and counts as deliberate. By touch, 75 is exactly 20 away and still near.
  // The tile at 105 is near, too, but pressing 95 again would do the same as before, so 'Two' is
  // accepted. The last entry is the text of the second press, left out if it is ignored.
  test.each<[string, string, Change, Second, string?]>([
    ['a step forward', 'Next', nothing, {}, 'Next'],
    ['the next row', 'Accept', isReplacedBy('<button>Accept</button>'), {}],
    ['a dialog', 'Settings', isCovered, {}],
    ['the same button, which has opened a menu', 'More', opensMenu, {}],
    ['the same button, half a second later', 'More', opensMenu, { after: 500 }, 'More'],
    ['the last step', 'Next', says('Create Event'), {}],
    ['the last step, half a second later', 'Next', says('Create Event'), { after: 500 }, 'Create Event'],
    ['the next row, with an unsteady hand', 'Accept', isReplacedBy('<button>Accept</button>'), { x: 92 }],
    ['the next row, by touch', 'Accept', isReplacedBy('<button>Accept</button>'), { x: 75, finger: true }],
    [
      'the next row, pressed a little further away',
      'Accept',
      isReplacedBy('<button>Accept</button>'),
      { x: 80 },
      'Accept',
    ],
    ['the next tile, by touch', 'One', nothing, { x: 105, finger: true }, 'Two'],
  ])(
    'ignores the second press of a double click only if it would do something else: %s',
    (_what, first, change, { after = 200, x = 95, finger }, second) => {
      document.body.innerHTML = `<button>${first}</button><button>Two</button>`;
      press(95);
      change(document.body.children[0] as Element);
      vi.advanceTimersByTime(after);
      // Without `finger` this passes undefined, so the default 'mouse' applies.
      press(x, finger && 'touch');
      expect(received).toEqual(second ? [first, second] : [first]);
    },
  );

  test('something that has just appeared cannot be pressed, opens no menu and gets no focus', () => {
    document.body.innerHTML = '<button>End poll</button>';
    const button = document.body.children[0] as Element;
    const at = { bubbles: true, cancelable: true, detail: 1 };
    // Creates new events for each round, because an event that was cancelled once stays cancelled
    // and would return false again.
    const events = () => [
      new PointerEvent('pointerdown', at),
      new MouseEvent('contextmenu', at),
      new PointerEvent('pointerdown', at),
      new MouseEvent('click', at),
      // This menu is opened by a key.
      new MouseEvent('contextmenu', at),
    ];
    unseen = 'End poll';
    // The first `contextmenu` is cancelled for the ignored press and also clears it, so the click
    // needs a `pointerdown` of its own. That click clears the press again, and the last menu
    // passes although the button still counts as unseen.
    expect(events().map(event => button.dispatchEvent(event))).toEqual([false, false, false, false, true]);
    unseen = undefined;
    expect(events().every(event => button.dispatchEvent(event))).toBe(true);
  });

  test('a second press that hits something else neither moves the focus nor counts as a double click', () => {
    document.body.innerHTML = '<button>Call</button>';
    press(10);
    isReplacedBy('<p>Soup?</p>')(document.body.children[0] as Element);
    const at = { bubbles: true, cancelable: true, clientX: 10, detail: 2 };
    const events = [
      new PointerEvent('pointerdown', { ...at, pointerType: 'mouse' }),
      new MouseEvent('click', at),
      new MouseEvent('dblclick', at),
    ];
    // The order matters: `dblclick` is cancelled only because the click before it has left its
    // reason in `lastIgnored`.
    expect(events.map(event => document.body.children[0]?.dispatchEvent(event))).toEqual([
      false,
      false,
      false,
    ]);
  });

  test('if another option appears under the finger during a tap, the tap votes for neither', () => {
    document.body.innerHTML = '<button>Yes</button><button>No</button>';
    const [yes, no] = [...document.body.children];
    // Position 0 still belongs to 'Yes', so comparing what is there would find no change. Only
    // `unseen` reveals that 'No' has just appeared.
    unseen = 'No';
    yes?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    expect(no?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 }))).toBe(
      false,
    );
  });

  test.each(['aria-pressed', 'data-toggle'])('a switch with %s can be pressed again immediately', mark => {
    document.body.innerHTML = `<button ${mark}>Unmute</button>`;
    press(10);
    // On an ordinary button, the new text would make the next press a stray one. For a switch,
    // `getControlText` returns null both times, so there is no difference.
    says('Mute')(document.body.children[0] as Element);
    press(10);
    expect(received).toEqual(['Unmute', 'Mute']);
  });

  test('a tap that shows a hidden button or slider does not press it, and the next tap does', () => {
    document.body.innerHTML = '<video></video>';
    const film = document.body.children[0] as Element;
    film.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: 10 }));
    // The video is replaced between press and release, so `mousedown` and `click` hit a control
    // other than the one that was pressed.
    isReplacedBy('<button>Unmute</button>')(film);
    const at = { bubbles: true, cancelable: true, detail: 1 };
    const events = [new MouseEvent('mousedown', at), new MouseEvent('click', at)];
    expect(events.map(event => document.body.children[0]?.dispatchEvent(event))).toEqual([false, false]);
    // An ignored click is not stored as the last press. So this one has nothing to be compared
    // with and counts, although no time has passed.
    press(10);
    expect(received).toEqual(['Unmute']);
  });

  test('after a press elsewhere, the next press does not count as a double click', () => {
    document.body.innerHTML = '<button>Mute</button><button>Soup</button>';
    const repeated: (string | undefined)[] = [];
    // Records the control that each press gets as `before`. `push` returns the new length, which
    // is at least 1, so the comparison with 0 is false and no press is ignored.
    const end = ignoreStrayPresses((_event, before) => repeated.push(before?.textContent) === 0);
    press(10);
    press(10);
    // No click follows. The distance of 190 pixels alone makes the code forget 'Mute', so the
    // press after it gets undefined again.
    document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: 200 }));
    press(10);
    end();
    expect(repeated).toEqual([undefined, 'Mute', undefined, undefined]);
  });

  test('the Back button of a mouse does not close a menu', () => {
    const close = vi.fn();
    document.addEventListener('pointerdown', close, { once: true });
    // Button 3 is stopped on `window` in the capture phase, before it reaches `document`. So the
    // listener, which works only once, is still there for button 0.
    const pressed = [3, 0].map(button => {
      document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, button }));
      return close.mock.calls.length;
    });
    expect(pressed).toEqual([0, 1]);
  });

  test('does not ignore clicks by keys and assistive technology', () => {
    document.body.innerHTML = '<button>Remove</button>';
    press(10);
    isReplacedBy('<button>Remove Sam</button>')(document.body.children[0] as Element);
    const question = document.body.children[0] as HTMLElement;
    question.onclick = () => received.push('by its name');
    // `click()` sends an event whose `detail` is 0, which passes even though the button was
    // replaced right after a press.
    question.click();
    expect(received).toEqual(['Remove', 'by its name']);
  });

  test.each<[string, number, Event | undefined, boolean]>([
    ['immediately', 200, undefined, false],
    ['half a second later', 500, undefined, true],
    ['after typing', 200, new Event('input'), true],
    ['after Escape', 200, new KeyboardEvent('keydown', { key: 'Escape' }), true],
  ])(
    'ignores a second Enter only right after the first one has moved the focus to a half-written text: %s',
    (_when, after, act, isAccepted) => {
      document.body.innerHTML = '<button>Save</button><textarea>Half a word</textarea>';
      const [save, text] = [...document.body.children] as HTMLElement[];
      const enter = () => new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
      save?.dispatchEvent(enter());
      // The form waits for a slow response before it moves the focus.
      vi.advanceTimersByTime(2_000);
      // The wait counts from this move of the focus, not from the first Enter two seconds earlier:
      // 200 ms later Enter is refused, and 500 ms later it is accepted.
      text?.focus();
      vi.advanceTimersByTime(after);
      // Typing or Escape ends the wait early. Without them, Enter would be refused at 200 ms.
      if (act) window.dispatchEvent(act);
      expect(text?.dispatchEvent(enter())).toBe(isAccepted);
    },
  );

  test('a second Enter in a field does not press the button that gets the focus when the form closes', () => {
    document.body.innerHTML = '<button>Join a server</button><input>';
    const [button, field] = [...document.body.children] as HTMLElement[];
    const enter = () => new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
    button?.focus();
    field?.focus();
    expect(field?.dispatchEvent(enter())).toBe(true);
    // The focus returns to the button, as it does when a form closes. Enter is refused at first
    // and accepted 300 ms later.
    button?.focus();
    expect(button?.dispatchEvent(enter())).toBe(false);
    vi.advanceTimersByTime(300);
    expect(button?.dispatchEvent(enter())).toBe(true);
  });

  test.each<[string, Change, boolean]>([
    ['a step forward', nothing, true],
    ['the last step', says('Create Event'), false],
    [
      'the first button of a new dialog',
      () => document.querySelector<HTMLElement>('[aria-modal] button')?.focus(),
      false,
    ],
  ])('ignores a second key press only if it would do something else: %s', (_what, change, isAccepted) => {
    document.body.innerHTML = '<button>Next</button><div aria-modal="true"><button>In 1 hour</button></div>';
    // Hides the outer `press` for the mouse. It looks up the focused element each time, so after
    // the dialog has opened, the key goes to the dialog's button.
    const press = (key: string) =>
      document.activeElement?.dispatchEvent(
        new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
      );
    const next = document.body.children[0] as HTMLElement;
    next.focus();
    expect(press('Enter')).toBe(true);
    change(next);
    vi.advanceTimersByTime(200);
    // Both keys are tried because Enter and the space bar press a button. In the refused cases,
    // another 100 ms are enough for Enter to work again.
    expect([press('Enter'), press(' ')]).toEqual([isAccepted, isAccepted]);
    vi.advanceTimersByTime(100);
    expect(press('Enter')).toBe(true);
  });

  // The handler below recognises this markup and cancels a plain Enter in it, like a field that
  // has sent its text.
  const sendsByEnter = '<textarea></textarea>';
  // The number counts how many of three `keydown` events, one press and two repeats, reach the
  // element. 1 means that the repeats are dropped, and 0 that even the first is held back. The
  // `keyCode` alone does not decide this: with the key 'Unidentified', all three arrive.
  test.each<[string, string, KeyboardEventInit, number]>([
    ['Enter on a button', '<button></button>', { key: 'Enter' }, 1],
    ['Shift+Enter on a button', '<button></button>', { key: 'Enter', shiftKey: true }, 1],
    ['Enter in a field that sends', sendsByEnter, { key: 'Enter' }, 1],
    ['Shift+Enter in a field that sends', sendsByEnter, { key: 'Enter', shiftKey: true }, 3],
    ['Enter in a field with several lines', '<textarea name="about"></textarea>', { key: 'Enter' }, 3],
    ['Enter that ends composing', sendsByEnter, { key: 'Enter', keyCode: 229 }, 0],
    ['another key while composing on Android', sendsByEnter, { key: 'Unidentified', keyCode: 229 }, 3],
    ['Escape', '<button></button>', { key: 'Escape' }, 1],
    ['an arrow key', '<button></button>', { key: 'ArrowDown' }, 3],
  ])('handles a held key the right number of times: %s', (_what, html, key, times) => {
    document.body.innerHTML = html;
    const focused = document.body.children[0] as HTMLElement;
    focused.onkeydown = event => {
      received.push(event.key);
      if (html === sendsByEnter && !event.shiftKey) event.preventDefault();
    };
    for (const repeat of [false, true, true])
      focused.dispatchEvent(
        new KeyboardEvent('keydown', { ...key, repeat, bubbles: true, cancelable: true }),
      );
    expect(received).toHaveLength(times);
  });
});
