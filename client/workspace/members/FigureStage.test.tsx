// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { CreateSidebarStage } from '#characters/stage/sidebarStage.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { leave, press, see, show } from '#core/testing/screen.ts';
import FigureStage from './FigureStage.tsx';

afterEach(() => {
  // The component has to go before the globals are restored, since its cleanup may still use the
  // stubbed observer.
  leave();
  vi.unstubAllGlobals();
});

// One list of events records every call to the fake stage, so the test checks their order and also
// that nothing else was called.
test('creates the characters when they become visible, retries after a failure, and removes them with the panel', async () => {
  let isIntersecting = false;
  // Does nothing until an observer is constructed, then points to the callback of the latest one.
  let notify: (entries: readonly { isIntersecting: boolean }[]) => void = () => undefined;
  const scroll = (into: boolean) => {
    isIntersecting = into;
    notify([{ isIntersecting }]);
  };
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(callback: typeof notify) {
        notify = callback;
      }
      /**
       * Answers with the current position, so an observer created after scrolling into view
       * reports true without a new scroll.
       */
      observe = () => notify([{ isIntersecting }]);
      disconnect = () => undefined;
    },
  );
  const events: string[] = [];
  const create: CreateSidebarStage = async () => {
    events.push('create');
    // Fails only while its own event is the single one in the list, which makes the first attempt
    // fail and the retry succeed.
    if (events.length === 1) throw new Error('No graphics card.');
    return {
      // Records the ids joined by commas, so Maya alone gives 'm'.
      setPeople: async people => void events.push(people.map(({ id }) => id).join()),
      setPaused: paused => events.push(paused ? 'rest' : 'move'),
      wave: id => events.push(`${id} waves`),
      dispose: () => events.push('dispose'),
    };
  };
  const maya = { id: 'm', displayName: 'Maya', characterAppearance: null } as ServerMember;
  const onPerson = vi.fn();
  show(() => (
    <FigureStage load={async () => create} faces={null} people={[maya]} active onPerson={onPerson} />
  ));
  await see('Getting comfy...');
  // The waiting text is shown although nothing has been created yet.
  expect(events).toEqual([]);

  scroll(true);
  await see('Character scene unavailable');
  await press('Try again');
  await press("View Maya's profile");
  expect(onPerson).toHaveBeenCalledWith(maya);
  scroll(false);
  // Two creates stand for the failure and the retry. Scrolling away must only pause the stage, so
  // the list ends with 'rest' and has no 'dispose'.
  await vi.waitFor(() => expect(events).toEqual(['create', 'create', 'm', 'move', 'm waves', 'rest']));
  leave();
  // Only leaving disposes of the stage, and that must be the last call.
  await vi.waitFor(() => expect(events.at(-1)).toBe('dispose'));
});

test('shows avatars if 3D is unavailable', async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private readonly notify: (entries: readonly object[]) => void) {}
      /**
       * Reports visibility as soon as it observes, so the test needs no scrolling.
       */
      observe = () => this.notify([{ isIntersecting: true }]);
      disconnect = () => undefined;
    },
  );
  show(() => (
    <FigureStage load={async () => null} faces={<p>Faces</p>} people={[]} active onPerson={() => undefined} />
  ));
  await see('Faces');
});
