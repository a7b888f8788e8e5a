// @vitest-environment happy-dom
import { createElement } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { closePage, openPage } from '#core/testing/page.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';
import { fakeMicrophone, NoLink, Stream, Track } from '#voice/testing/microphones.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { loadDemoData } from './demoData.ts';
import { createEveryEvent, createEveryRoomEvent } from './everyEvent.ts';
import { createEveryScreen } from './everyScreen.ts';
import { spoilAnswers } from './spoilAnswers.ts';

/** `WALKS=100` runs 100 seeds instead of one, and `FIRST_WALK=40` starts with seed 40. */
const { WALKS = 1, FIRST_WALK = 1 } = process.env;
const SEEDS = Array.from({ length: Number(WALKS) }, (_, index) => Number(FIRST_WALK) + index);

// 3D scenes have their own tests.
vi.mock('#rooms/scene/createLoungeScene.ts', () => ({
  createLoungeScene: () => new Proxy({}, { get: () => () => undefined }),
}));

let server: LocalServer;
let root: Root;

beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  openPage(server);
});
afterEach(async () => {
  root.unmount();
  await closePage(server);
});

/** Controls that open more of a screen: tabs, navigation, menus and everything that expands. */
const CONTROLS =
  '[role="tab"], [role="radio"], nav button:not(.danger), [aria-expanded="false"], [aria-haspopup]';
/** While each of these screens is open, the test sends every event. */
const EVENT_SCREENS = new Set(['hub', 'call', 'text channel', 'room', 'den']);

/** Returns the position in the client's code where an error was thrown. */
const getCodePosition = ({ stack = '' }: Error) =>
  /(client|rules)\/(?!testing\/oddData)[^)\s]+/.exec(stack)?.[0];

/** Returns true for the error boundary of a message: a broken message shows an error in its own row, which is fine. */
const isMessage = (boundary: unknown) =>
  JSON.stringify((boundary as { props?: { record?: object } }).props?.record ?? null).includes('"authorId"');

test.each(SEEDS)(
  "every screen keeps working, whatever is missing or unknown in the server's responses (seed %i)",
  async seed => {
    const { useAuth } = await import('#core/session/auth.ts');
    const { getAccessToken } = await import('#core/requests/session/tokens.ts');
    await useAuth.getState().login('maya', DEMO_PASSWORD);
    const known = await loadDemoData(server, getAccessToken() ?? '', useAuth.getState().user?.id ?? '');
    const { setMotionPreference } = await import('#core/settings/motion.ts');
    // Without animations, closed controls disappear immediately and can't be clicked any more.
    setMotionPreference('reduce');
    const { Workspace } = await import('../../workspace/Workspace.tsx');
    fakeMicrophone();
    vi.stubGlobal('RTCPeerConnection', NoLink);
    navigator.mediaDevices.getUserMedia = async () => new Stream([new Track()]) as never;
    const { sendEvent, waitUntilIdle } = spoilAnswers(seededRandom(seed));

    let now = 'start';
    const faults = new Set<string>();
    const logFault = (error: unknown) => faults.add(`${now}: ${error} ${getCodePosition(error as Error)}`);
    root = createRoot(document.body.appendChild(document.createElement('div')), {
      onUncaughtError: logFault,
      onCaughtError: (error, { errorBoundary }) => isMessage(errorBoundary) || logFault(error),
    });
    root.render(createElement(Workspace));
    await waitUntilIdle();

    const events = Object.entries({ ...createEveryEvent(known), ...createEveryRoomEvent(known) });
    const clicked = new WeakSet<Element>();
    const findNextControl = () => {
      const control = [...document.querySelectorAll<HTMLElement>(CONTROLS)].find(one => !clicked.has(one));
      if (control) clicked.add(control);
      return control;
    };
    const { screens, closeAll } = await createEveryScreen(known);
    for (const [screen, open] of screens) {
      now = screen;
      closeAll();
      await waitUntilIdle();
      await open();
      await waitUntilIdle();
      for (let control = findNextControl(); control; control = findNextControl()) {
        now = `${screen}, ${control.ariaLabel ?? control.textContent}`;
        control.click();
        await waitUntilIdle();
      }
      if (!EVENT_SCREENS.has(screen)) continue;
      for (const [name, sent] of events) {
        now = `${screen}, ${name}`;
        try {
          sendEvent(name, sent);
        } catch (error) {
          logFault(error);
        }
        await wait(1);
      }
      await waitUntilIdle();
    }
    expect([...faults]).toEqual([]);
  },
  // A long timeout, because the test opens every screen and other tests may keep the machine busy.
  400_000,
);
