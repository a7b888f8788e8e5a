/*
 * Follows one player's activity from the pages of two onlookers: Theo, who sees it through friend
 * sharing, and Luca, who sees it only once Sunday League is chosen. Sam changes one switch at a
 * time, and the other pages must follow without a reload.
 */
import { expect, test } from 'vitest';
import { signInToHome, signInToPorch, startApp } from './app.ts';

const app = startApp();

/** Simulates the desktop app with one game running. */
const PLAYING = `quorvel = {
  activity: {
    enable() {},
    setInterval() {},
    current: async () => 'Window Farm',
    currentSpotify: async () => null,
    onChanged: () => () => undefined,
    onSpotifyChanged: () => () => undefined,
  },
}`;

test('people choose whether friends or the members of one server see what they play, and can hide a game', async () => {
  const sam = await app.visit();
  // An init script only runs when a page loads, and visit() has already loaded this one, so the
  // reload is needed before Sam signs in.
  await sam.addInitScript(PLAYING);
  await sam.reload();
  await signInToPorch(sam, 'sam');
  const [theo, luca] = await Promise.all([app.openPorchAs('theo'), app.visit()]);
  await signInToHome(luca, 'luca');
  await luca.getByRole('button', { name: 'Sunday League' }).click();
  const getActivity = (page: typeof sam) => page.getByRole('button', { name: /Sam.*Playing Window Farm/ });
  await getActivity(theo).waitFor();

  await sam.getByTitle('Activity sharing options').click();
  const options = sam.getByRole('dialog', { name: 'Activity sharing' });
  await options.getByRole('switch', { name: 'Share activity with friends' }).click();
  await options.getByText('No audience selected.').waitFor();
  await getActivity(theo).waitFor({ state: 'detached' });
  expect(await getActivity(luca).count()).toBe(0);

  await options.getByRole('switch', { name: 'Share activity in Sunday League' }).click();
  await getActivity(luca).waitFor();
  // The server stays selected as an audience, so it is this switch for the single game that makes
  // the activity disappear for Luca.
  await options.getByRole('switch', { name: 'Share Window Farm' }).click();
  await getActivity(luca).waitFor({ state: 'detached' });
  await sam.keyboard.press('Escape');
  await sam.getByText('This title is hidden').waitFor();
});
