// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { CreateSidebarStage } from '#characters/stage/sidebarStage.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import CharacterStage from './CharacterStage.tsx';

afterEach(() => {
  // Unmount first, so that the component's cleanup still runs with the stubbed observer in place.
  unmount();
  vi.unstubAllGlobals();
});

// Goes through the whole life of a stage in one test, because the order of the calls matters as
// much as the calls.
test('creates the characters when they become visible, offers a retry after a failure, and removes them with the panel', async () => {
  let isIntersecting = false;
  // Holds the callback of the newest observer, so scroll reaches the attempt that is mounted now.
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
       * Reports the current value at once. The attempt mounted by the retry thus learns that it is
       * visible without another scroll.
       */
      observe = () => notify([{ isIntersecting }]);
      disconnect = () => undefined;
    },
  );
  const events: string[] = [];
  const create: CreateSidebarStage = async () => {
    events.push('create');
    // The first call has just added its own event, so the length is 1 and it fails. The second
    // call finds 2 and succeeds.
    if (events.length === 1) throw new Error('No graphics card.');
    return {
      setPeople: async people => void events.push(people.map(({ id }) => id).join()),
      setPaused: paused => events.push(paused ? 'rest' : 'move'),
      wave: id => events.push(`${id} waves`),
      dispose: () => events.push('dispose'),
    };
  };
  const maya = { id: 'm', displayName: 'Maya', characterAppearance: null } as ServerMember;
  const onPerson = vi.fn();
  render(() => (
    <CharacterStage load={async () => create} faces={null} people={[maya]} active onPerson={onPerson} />
  ));
  await waitForText('Getting comfy...');
  // Loading must wait until the stage has been visible.
  expect(events).toEqual([]);

  scroll(true);
  await waitForText('Character scene unavailable');
  await click('Try again');
  await click("View Maya's profile");
  expect(onPerson).toHaveBeenCalledWith(maya);
  scroll(false);
  // The first create fails and the second works. Then the people are set before the stage starts
  // to move, the click makes Maya wave, and scrolling away pauses the stage.
  await vi.waitFor(() => expect(events).toEqual(['create', 'create', 'm', 'move', 'm waves', 'rest']));
  unmount();
  await vi.waitFor(() => expect(events.at(-1)).toBe('dispose'));
});

test('shows avatars if 3D is unavailable', async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      /**
       * Visible from the start, because load isn't called before that and its null is what brings
       * up the faces.
       */
      constructor(private readonly notify: (entries: readonly object[]) => void) {}
      observe = () => this.notify([{ isIntersecting: true }]);
      disconnect = () => undefined;
    },
  );
  render(() => (
    <CharacterStage
      load={async () => null}
      faces={<p>Faces</p>}
      people={[]}
      active
      onPerson={() => undefined}
    />
  ));
  await waitForText('Faces');
});
