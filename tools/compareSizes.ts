/*
 * Measures how much main-thread work common actions in the client cost, and how that grows with
 * the amount of data. `compareSizes` runs `measure` twice, with the demo data alone and with a
 * large addition, and prints both results side by side. Each run starts its own local server and
 * browser, signs in one person on the page and a friend through a hub connection, and takes the
 * median of several repetitions per step. All steps of a run share one page, so each starts from
 * what the previous one left open.
 */
import type { Page } from 'playwright-core';
import { wait } from '../client/core/async.ts';
import type { Database } from '../localserver/database.ts';
import { addLargeDemoData } from '../localserver/demoData/largeDemoData.ts';
import { startLocalServer } from '../localserver/server.ts';
import { type Person, signIn } from '../localserver/testPerson.ts';
import { FAKE_DEVICES, launchChromium } from './chromium.ts';
import { longestTask, median, watchWork } from './pageWork.ts';
import { signInToHome } from './signInToHome.ts';

const TIMES = 5;
/** CPU throttling factor that simulates an old laptop. */
const SLOWER = 6;

/** Maya's page, and one of her friends with a client of his own. */
type Setup = { readonly page: Page; readonly friend: Person };

type Step = {
  readonly what: string;
  /** Restores the starting point before each measurement. */
  before?(setup: Setup): Promise<unknown>;
  /**
   * Need not wait for its effects: `take` waits until the page is idle again and counts that work
   * too.
   */
  act(setup: Setup): Promise<unknown>;
  /** Number of times that `act` repeats the same thing. */
  readonly count?: number;
  /**
   * Throttles the CPU during `act` and the work that follows it, but not during `before`.
   */
  readonly isSlowed?: boolean;
  /**
   * Skipped in the run without additional data, so the small size and the factor are printed as
   * dashes.
   */
  readonly isLargeOnly?: boolean;
};

/** The main thread's total work and its longest task, in milliseconds. */
type Figure = { readonly work: number; readonly longest: number };

/**
 * Clicks the first match. Selectors keep the measurement clean: searching by accessible name would
 * go through the whole page.
 */
const press =
  (selector: string) =>
  ({ page }: Setup) =>
    page.locator(selector).first().dispatchEvent('click');

const goHome = press('[aria-label="Friends & Direct Messages"]');
const openServer = press('nav [aria-label^="The Back Porch"]');
const section = (name: string) => press(`[aria-label="Home sections"] [aria-label="${name}"]`);
const channel = (name: string) => press(`.row-item[title="${name}"]`);
const settingsPage = (name: string) => press(`[role="dialog"] [data-page="${name}"]`);

const search =
  (text: string) =>
  ({ page }: Setup) =>
    page.locator('[aria-label="Find a conversation"]').fill(text);

/**
 * `before` sends null, so that each repetition is a change again and not the same game twice.
 */
const play =
  (game: string | null) =>
  ({ friend }: Setup) =>
    friend.hub.invoke('SetActivity', game);

/** Scrolls up in the open channel until this many `more` messages have loaded, or this many in total (`all`). */
const readUp =
  (wanted: { readonly more: number } | { readonly all: number }) =>
  ({ page }: Setup) =>
    page.evaluate(async count => {
      const list = document.querySelector('[role="log"]');
      // Gives NaN without a row. The comparison in the loop below is then false, so an empty list
      // ends it at once.
      const getId = (row?: Element) => Number(row?.getAttribute('data-mid'));
      // Not all messages have rows, but their ids are consecutive.
      const rows = () => {
        const drawn = [...(list?.querySelectorAll('[data-mid]') ?? [])];
        // Rows from id 301 to id 500 count as 200 messages, however few of them are drawn.
        return getId(drawn.at(-1)) - getId(drawn[0]) + 1;
      };
      // Fixed before scrolling starts: with 200 messages loaded, `more: 50` stops at 250 or above.
      const until = 'all' in count ? count.all : rows() + count.more;
      while (list && rows() < until) {
        list.scrollTop = 0;
        // Gives the page a frame to load and draw older messages. Without this pause, the loop
        // would block the main thread and the count could never grow.
        await new Promise(requestAnimationFrame);
      }
    }, wanted);

/**
 * Its 20 characters are also the step's `count`, so the work is reported per key.
 */
const KEYS = 'The kettle is on now';

/**
 * The order matters. The step above 2,000 messages scrolls in the channel that the step before it
 * opened, and the moderation step needs the settings dialog that the members step left open.
 */
const STEPS: readonly Step[] = [
  {
    what: 'Someone comes online while Home is open',
    before: ({ friend }) => friend.hub.stop(),
    act: ({ friend }) => friend.hub.start(),
  },
  { what: 'A friend starts a game while Home is open', before: play(null), act: play('Paper Harbor') },
  { what: '“Find a conversation” cleared', before: search('Theo'), act: search('') },
  { what: 'Friends opened', before: section('For you'), act: section('Friends') },
  {
    what: 'A key pressed in a direct conversation',
    async before(setup) {
      await press('[aria-label="Direct messages"] .card-main')(setup);
      await setup.page.locator('main textarea').focus();
    },
    act: ({ page }) => page.keyboard.type(KEYS, { delay: 50 }),
    count: KEYS.length,
  },
  { what: 'A server opened', before: goHome, act: openServer },
  { what: 'A channel opened', before: channel('kitchen-table'), act: channel('the-sofa') },
  {
    what: 'A channel opened on a slow laptop',
    before: channel('kitchen-table'),
    act: channel('the-sofa'),
    isSlowed: true,
  },
  { what: 'A server opened on a slow laptop', before: goHome, act: openServer, isSlowed: true },
  {
    what: 'A voice channel left on a slow laptop',
    before: channel('Fireplace'),
    act: press('[aria-label="Disconnect"]'),
    isSlowed: true,
  },
  {
    what: 'An older message shown, above 200',
    async before(setup) {
      await channel('long-talk')(setup);
      await readUp({ all: 200 })(setup);
    },
    act: readUp({ more: 50 }),
    count: 50,
    isLargeOnly: true,
  },
  {
    what: 'An older message shown, above 2,000',
    before: readUp({ all: 2_000 }),
    act: readUp({ more: 50 }),
    count: 50,
    isLargeOnly: true,
  },
  {
    what: 'Members opened in the settings of a server',
    // Goes to another page of the settings first, so that opening the members is a real change in
    // each repetition.
    async before(setup) {
      await press('[aria-label="Server settings"]')(setup);
      await settingsPage('overview')(setup);
    },
    act: settingsPage('members'),
  },
  { what: 'Moderation opened there', before: settingsPage('overview'), act: settingsPage('moderation') },
];

/**
 * Runs all steps against one server and returns their medians. `more` fills the database further,
 * and its presence also enables the steps marked as large only.
 */
async function measure(more?: (database: Database) => void): Promise<ReadonlyMap<Step, Figure>> {
  const figures = new Map<Step, Figure>();
  const server = await startLocalServer({ demo: true, clientDir: 'dist/client', more });
  const browser = await launchChromium(FAKE_DEVICES);
  const page = await browser.newPage({ viewport: { width: 1366, height: 768 }, reducedMotion: 'reduce' });
  const session = await page.context().newCDPSession(page);
  const setup = { page, friend: await signIn(server, 'sam') };

  /** Waits until the page is idle. */
  async function rest(rate = 1) {
    // Compares the work done before and after a pause of 400 ms, and repeats until at most 10 ms
    // were added. Throttled work takes longer, so the limit grows with the rate: 60 ms at a factor
    // of 6.
    const work = await watchWork(page);
    let before = 0;
    do {
      before = await work();
      await wait(400);
    } while ((await work()) - before > 10 * rate);
  }
  async function take({ before, act, count = 1, isSlowed }: Step): Promise<Figure> {
    await before?.(setup);
    // Lets the work caused by `before` run out, or it would be counted as part of `act`.
    await rest();
    const rate = isSlowed ? SLOWER : 1;
    await session.send('Emulation.setCPUThrottlingRate', { rate });
    await browser.startTracing(page, { categories: ['toplevel'] });
    const work = await watchWork(page);
    await act(setup);
    await rest(rate);
    // Read before the throttling ends, so that the whole figure belongs to one CPU speed.
    const done = await work();
    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    // Only the work is divided: 300 ms for 20 keys become 15 ms each. The longest task stays
    // whole, since it is a single block.
    return { work: done / count, longest: longestTask(await browser.stopTracing()) };
  }

  try {
    // tsx adds calls of `__name` to functions, even to those that run in the page, where it isn't defined.
    await page.addInitScript('globalThis.__name = named => named');
    // Comes after `addInitScript`, which affects only documents loaded later.
    await signInToHome(page, server.origin, 'maya');
    await rest();
    for (const step of STEPS) {
      if (step.isLargeOnly && !more) continue;
      const taken: Figure[] = [];
      for (let time = 0; time < TIMES; time++) taken.push(await take(step));
      // Takes the median of each figure separately, so the two can come from different
      // repetitions.
      const usual = (part: keyof Figure) => median(taken.map(figure => figure[part]));
      figures.set(step, { work: usual('work'), longest: usual('longest') });
    }
  } finally {
    await setup.friend.hub.stop();
    await browser.close();
    await server.close();
  }
  return figures;
}

/** Prints what each step costs with few and with many people, side by side. */
export async function compareSizes() {
  // The awaits run one after the other, so the two browsers never compete for the CPU.
  const [small, large] = [await measure(), await measure(addLargeDemoData)];
  const print = (what: string, ...figures: readonly string[]) =>
    console.log(what.padEnd(48), ...figures.map(figure => figure.padStart(9)));
  print('\nMs of the page’s own work, and the longest task', 'small', 'large', 'factor', 'longest');
  for (const step of STEPS) {
    // Both runs use the same `Step` objects as keys. The longest task is printed for the large run
    // only; 12 ms here and 30 ms there give a factor of 2.5.
    const [here, there] = [small.get(step)?.work, large.get(step)];
    if (!there) continue;
    print(
      step.what,
      here?.toFixed(0) ?? '–',
      there.work.toFixed(0),
      here ? (there.work / here).toFixed(1) : '–',
      there.longest.toFixed(0),
    );
  }
}
