// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { inviteFriend, type Person } from '../../../localserver/testPerson.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { closePage, intercept, openPage, signUp } from '../testing/page.ts';

/**
 * Checks the shared list of ideas, the unseen count and the desktop notifications against a local
 * server. Maya sends her requests straight to the server, and Sam's page learns of them through
 * hub events, so the tests wait for the list to catch up. Sam's own changes go through the board's
 * functions, and some are intercepted to fail.
 */
let server: LocalServer;
/** Maya moderates the board. The page is Sam's. */
let maya: Person;
let board: typeof import('./suggestions.ts') & typeof import('./ideaChanges.ts');
let settings: typeof import('../settings/settings.ts')['useSettings'];
/** Notifications on the desktop, as "title: body". */
let shown: readonly string[];

beforeEach(async () => {
  server = await startLocalServer();
  openPage(server);
  // Maya registers first, because the first person on a server needs no invite code. Sam then uses
  // one of hers.
  maya = await inviteFriend(server, 'maya', '');
  await signUp(server, 'sam', (await maya.request('POST', '/api/invites')).body.code);
  board = { ...(await import('./suggestions.ts')), ...(await import('./ideaChanges.ts')) };
  ({ useSettings: settings } = await import('../settings/settings.ts'));
  const { startHub } = await import('../hub/chatHub.ts');
  await startHub();
  shown = desktopNotifications();
  board.startIdeas();
  // The first load finds no stored time, so it marks the board as seen. An idea added before that
  // would never count as unseen.
  await vi.waitFor(() => expect(board.ideas.now()).toBeDefined());
});
afterEach(() => closePage(server));

const items = () => board.ideas.now()?.items;
const news = () => board.useSuggestions.getState();
const suggest = (title: string) => maya.request('POST', '/api/suggestions', { title, body: '', images: [] });
/** Waits until the list contains these titles in this order. */
const lists = (...titles: string[]) =>
  vi.waitFor(() => expect(items()?.map(({ title }) => title)).toEqual(titles));
const find = (title: string) => items()?.find(item => item.title === title);
const idOf = (title: string) => find(title)?.id ?? '';

test('notifies about a new idea and counts it, unless the user is looking at the board or wants fewer alerts', async () => {
  await suggest('Darker dark');
  await lists('Darker dark');
  await vi.waitFor(() => expect(shown).toEqual(['💡 New suggestion: maya: Darker dark']));
  expect(news().unseen).toBe(1);
  board.setBoardOpen(true);
  expect(news().unseen).toBe(0);
  await suggest('A porch');
  await lists('Darker dark', 'A porch');
  // Closing counts again from the stored time. The open board renewed it when “A porch” arrived,
  // so that idea stays seen.
  board.setBoardOpen(false);
  settings.getState().update({ suggestionAlerts: 'mine' });
  await suggest('A shed');
  await lists('Darker dark', 'A porch', 'A shed');
  // The 1 is still “Darker dark”. The list already contains “A shed”, so the 0 doesn't come from a
  // late load.
  expect([shown.length, news().unseen]).toEqual([1, 0]);

  await board.vote(idOf('A shed'));
  const path = `/api/suggestions/${idOf('A shed')}`;
  await maya.request('PUT', `${path}/status`, { status: 1, note: 'In spring' });
  await maya.request('DELETE', path);
  await vi.waitFor(() =>
    expect(shown.slice(1)).toEqual([
      '🗓️ Planned: A shed: In spring',
      '🗑️ Suggestion removed: “A shed” was removed from the board.',
    ]),
  );
});

test('reverts a failed vote or move, and shows the error', async () => {
  await suggest('A porch');
  await lists('A porch');
  const id = idOf('A porch');
  const asBefore = { status: 0, voted: false, votes: 1 };
  const refuse = async () => Response.json({ error: 'Not today.' }, { status: 503 });
  intercept(`/api/suggestions/${id}/vote`, refuse);
  intercept(`/api/suggestions/${id}/status`, refuse);

  // Not awaited yet, to see the vote that shows before the response: 1 becomes 2, then 1 again. A
  // failed `vote` still resolves, while `moveIdea` rejects.
  const vote = board.vote(id);
  expect(find('A porch')).toMatchObject({ voted: true, votes: 2 });
  await vote;
  expect([find('A porch'), news().changeError?.text]).toMatchObject([asBefore, 'Not today.']);
  // The list itself could be loaded, so it shows no error.
  expect(board.ideas.store.getState().error).toBe('');

  // The earlier interceptions stay, because each wraps the `fetch` before it. Now this exact path
  // fails too, so nothing loaded from it can restore the idea.
  intercept('/api/suggestions', refuse);
  await expect(board.moveIdea(id, 2)).rejects.toThrow('Not today.');
  expect([find('A porch'), news().changeError?.text]).toMatchObject([asBefore, 'Not today.']);
});

test('deletes several ideas, and stops at the first failure', async () => {
  for (const title of ['One', 'Two', 'Three']) await board.createIdea(title, '', []);
  await lists('One', 'Two', 'Three');
  const ideaIds = items()?.map(({ id }) => id) ?? [];
  // “One” is deleted before this failure. “Three” must remain, which shows that it wasn't
  // attempted after “Two” failed.
  intercept(`/api/suggestions/${idOf('Two')}`, async () => Response.json({}, { status: 500 }));
  await expect(board.deleteIdeas(ideaIds)).rejects.toThrow();
  await lists('Two', 'Three');
});
