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
import { everyEvent, everyRoomEvent } from './everyEvent.ts';
import { everyScreen } from './everyScreen.ts';
import { lookAround } from './household.ts';
import { spoilAll } from './spoil.ts';

/** `WALKS=100` spoils more than every change needs, and `FIRST_WALK=40` begins with another seed. */
const { WALKS = 1, FIRST_WALK = 1 } = process.env;
const SEEDS = Array.from({ length: Number(WALKS) }, (_, index) => Number(FIRST_WALK) + index);

// What is drawn in 3D has tests of its own.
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

/** What leads on within a screen. */
const WAYS =
  '[role="tab"], [role="radio"], nav button:not(.danger), [aria-expanded="false"], [aria-haspopup]';
/** The screens on which everything happens that can. */
const LIVELY = new Set(['hub', 'call', 'text channel', 'room', 'den']);

/** Where in the client's code it went wrong. */
const placeOf = ({ stack = '' }: Error) => /(client|rules)\/(?!testing\/oddData)[^)\s]+/.exec(stack)?.[0];

/** A message that makes no sense says so in its own row. */
const isMessage = (boundary: unknown) =>
  JSON.stringify((boundary as { props?: { record?: object } }).props?.record ?? null).includes('"authorId"');

test.each(SEEDS)(
  'every screen stands, whatever is odd in what the server says (seed %i)',
  async seed => {
    const { useAuth } = await import('#core/session/auth.ts');
    const { getAccessToken } = await import('#core/requests/session/tokens.ts');
    await useAuth.getState().login('maya', DEMO_PASSWORD);
    const known = await lookAround(server, getAccessToken() ?? '', useAuth.getState().user?.id ?? '');
    const { setMotionPreference } = await import('#core/settings/motion.ts');
    // What fades away would be pressed once more.
    setMotionPreference('reduce');
    const { Workspace } = await import('../../workspace/Workspace.tsx');
    fakeMicrophone();
    vi.stubGlobal('RTCPeerConnection', NoLink);
    navigator.mediaDevices.getUserMedia = async () => new Stream([new Track()]) as never;
    const { tell, quiet } = spoilAll(seededRandom(seed));

    let now = 'start';
    const faults = new Set<string>();
    const note = (error: unknown) => faults.add(`${now}: ${error} ${placeOf(error as Error)}`);
    root = createRoot(document.body.appendChild(document.createElement('div')), {
      onUncaughtError: note,
      onCaughtError: (error, { errorBoundary }) => isMessage(errorBoundary) || note(error),
    });
    root.render(createElement(Workspace));
    await quiet();

    const events = Object.entries({ ...everyEvent(known), ...everyRoomEvent(known) });
    /** Each is taken once. */
    const taken = new WeakSet<Element>();
    const wayOn = () => {
      const way = [...document.querySelectorAll<HTMLElement>(WAYS)].find(one => !taken.has(one));
      if (way) taken.add(way);
      return way;
    };
    const { screens, closeAll } = await everyScreen(known);
    for (const [screen, open] of screens) {
      now = screen;
      closeAll();
      await quiet();
      await open();
      await quiet();
      for (let way = wayOn(); way; way = wayOn()) {
        now = `${screen}, ${way.ariaLabel ?? way.textContent}`;
        way.click();
        await quiet();
      }
      if (!LIVELY.has(screen)) continue;
      for (const [name, sent] of events) {
        now = `${screen}, ${name}`;
        try {
          tell(name, sent);
        } catch (error) {
          note(error);
        }
        await wait(1);
      }
      await quiet();
    }
    expect([...faults]).toEqual([]);
  },
  // It goes everywhere, and other tests may keep the machine busy.
  400_000,
);
