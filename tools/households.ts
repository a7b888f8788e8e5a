import type { Page } from 'playwright-core';
import { wait } from '../client/core/async.ts';
import type { Database } from '../localserver/database.ts';
import { enlargeHousehold } from '../localserver/demoData/largeHousehold.ts';
import { startLocalServer } from '../localserver/server.ts';
import { type Person, signIn } from '../localserver/testPerson.ts';
import { FAKE_DEVICES, launchChromium } from './chromium.ts';
import { longestTask, middle, watchWork } from './pageWork.ts';

const TIMES = 5;
/** An old laptop's processor, against the one that measures. */
const SLOWER = 6;

/** Maya's page, and a friend of hers at a client of his own. */
type Household = { readonly page: Page; readonly friend: Person };

/** Something that one does. */
type Step = {
  readonly what: string;
  /** What must be as it was before, each time. */
  before?(household: Household): Promise<unknown>;
  act(household: Household): Promise<unknown>;
  /** So many of the same are done at once. */
  readonly count?: number;
  readonly isSlowed?: boolean;
  readonly isLargeOnly?: boolean;
};

/** The page's own work in milliseconds, and the longest piece of it, which nothing interrupts. */
type Figure = { readonly work: number; readonly longest: number };

/** Presses what is selected. A driver that looks for something by its name goes through the whole page. */
const press =
  (selector: string) =>
  ({ page }: Household) =>
    page.locator(selector).first().dispatchEvent('click');

const goHome = press('[aria-label="Friends & Direct Messages"]');
const openServer = press('nav [aria-label^="The Back Porch"]');
const section = (name: string) => press(`[aria-label="Home sections"] [aria-label="${name}"]`);
const channel = (name: string) => press(`.row-item[title="${name}"]`);
const settingsPage = (name: string) => press(`[role="dialog"] [data-page="${name}"]`);

const search =
  (text: string) =>
  ({ page }: Household) =>
    page.locator('[aria-label="Find a conversation"]').fill(text);

const play =
  (game: string | null) =>
  ({ friend }: Household) =>
    friend.hub.invoke('SetActivity', game);

/** Reads the open channel upwards until so many more messages have rows, or so many in all. */
const readUp =
  (wanted: { readonly more: number } | { readonly all: number }) =>
  ({ page }: Household) =>
    page.evaluate(async count => {
      const list = document.querySelector('[role="log"]');
      const idOf = (row?: Element) => Number(row?.getAttribute('data-mid'));
      // Not all of them have rows, but they were said one after the other.
      const rows = () => {
        const drawn = [...(list?.querySelectorAll('[data-mid]') ?? [])];
        return idOf(drawn.at(-1)) - idOf(drawn[0]) + 1;
      };
      const until = 'all' in count ? count.all : rows() + count.more;
      while (list && rows() < until) {
        list.scrollTop = 0;
        await new Promise(requestAnimationFrame);
      }
    }, wanted);

const KEYS = 'The kettle is on now';

const STEPS: readonly Step[] = [
  {
    what: 'Somebody comes, Home open',
    before: ({ friend }) => friend.hub.stop(),
    act: ({ friend }) => friend.hub.start(),
  },
  { what: 'A friend begins a game, Home open', before: play(null), act: play('Paper Harbor') },
  { what: '“Find a conversation” cleared', before: search('Theo'), act: search('') },
  { what: 'Friends opened', before: section('For you'), act: section('Friends') },
  {
    what: 'A key pressed in a direct conversation',
    async before(household) {
      await press('[aria-label="Direct messages"] .card-main')(household);
      await household.page.locator('main textarea').focus();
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
    async before(household) {
      await channel('long-talk')(household);
      await readUp({ all: 200 })(household);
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
    async before(household) {
      await press('[aria-label="Server settings"]')(household);
      await settingsPage('overview')(household);
    },
    act: settingsPage('members'),
  },
  { what: 'Moderation opened there', before: settingsPage('overview'), act: settingsPage('moderation') },
];

async function measure(more?: (database: Database) => void): Promise<ReadonlyMap<Step, Figure>> {
  const figures = new Map<Step, Figure>();
  const server = await startLocalServer({ demo: true, clientDir: 'dist/client', more });
  const browser = await launchChromium(FAKE_DEVICES);
  const page = await browser.newPage({ viewport: { width: 1366, height: 768 }, reducedMotion: 'reduce' });
  const session = await page.context().newCDPSession(page);
  const household = { page, friend: await signIn(server, 'sam') };

  /** Lets the page finish what it has begun. */
  async function rest(rate = 1) {
    const work = await watchWork(page);
    let before = 0;
    do {
      before = await work();
      await wait(400);
    } while ((await work()) - before > 10 * rate);
  }
  async function take({ before, act, count = 1, isSlowed }: Step): Promise<Figure> {
    await before?.(household);
    await rest();
    const rate = isSlowed ? SLOWER : 1;
    await session.send('Emulation.setCPUThrottlingRate', { rate });
    await browser.startTracing(page, { categories: ['toplevel'] });
    const work = await watchWork(page);
    await act(household);
    await rest(rate);
    const done = await work();
    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    return { work: done / count, longest: longestTask(await browser.stopTracing()) };
  }

  try {
    // The runner names every function through this helper, in the code that it hands to the page too.
    await page.addInitScript('globalThis.__name = named => named');
    await page.goto(server.origin);
    await page.getByLabel('Username').fill('maya');
    await page.getByLabel('Password', { exact: true }).fill('porchlight');
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: 'Skip tour' }).click();
    await rest();
    for (const step of STEPS) {
      if (step.isLargeOnly && !more) continue;
      const taken: Figure[] = [];
      for (let time = 0; time < TIMES; time++) taken.push(await take(step));
      const usual = (part: keyof Figure) => middle(taken.map(figure => figure[part]));
      figures.set(step, { work: usual('work'), longest: usual('longest') });
    }
  } finally {
    await household.friend.hub.stop();
    await browser.close();
    await server.close();
  }
  return figures;
}

/** Prints what things cost in the small household and in the large one, beside each other. */
export async function compareHouseholds() {
  const [small, large] = [await measure(), await measure(enlargeHousehold)];
  const print = (what: string, ...figures: readonly string[]) =>
    console.log(what.padEnd(48), ...figures.map(figure => figure.padStart(9)));
  print('\nMs of the page’s own work, and the longest task', 'small', 'large', 'factor', 'longest');
  for (const step of STEPS) {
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
