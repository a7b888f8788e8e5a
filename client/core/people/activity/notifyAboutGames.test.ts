// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { User } from '#contract/people/session.ts';

const person = (id: string): User => ({
  id,
  userName: id,
  displayName: id,
  avatarUrl: null,
  bannerUrl: null,
  nameplateUrl: null,
  accentColor: '#ff8552',
  bannerColor: null,
  customStatus: null,
  badgeText: null,
  badgeIcon: null,
  badgeColor: null,
  isBot: false,
  email: '',
  emailVerified: true,
  status: 'online',
  role: 'Member',
});

let play: (games: Record<string, string>) => Promise<void>;
let ping: () => string | null;
let settings: typeof import('../../settings/settings.ts')['useSettings'];

beforeEach(async () => {
  vi.resetModules();
  vi.useFakeTimers();
  const { useAuth } = await import('../../session/auth.ts');
  const { friends } = await import('../friends.ts');
  const { notifyAboutGames, useGamePing } = await import('./notifyAboutGames.ts');
  ({ useSettings: settings } = await import('../../settings/settings.ts'));
  const { api } = await import('../../requests/api.ts');
  vi.spyOn(api, 'userActivity').mockResolvedValue(
    ['Chess', 'Okey'].map(game => ({ game, minutes: 90, lastPlayedAt: '' })),
  );
  useAuth.setState({ status: 'authenticated', user: person('maya') });
  friends.replace([person('sam'), person('june')]);

  let before = {};
  play = async games => {
    notifyAboutGames(before, games);
    before = games;
    await vi.advanceTimersByTimeAsync(0);
  };
  ping = () => {
    const shown = useGamePing.getState().ping;
    return shown && `${shown.friend.id}: ${shown.game}`;
  };
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
});

test('shows for 20 s that a friend has started a game the user also plays, but at most once every half hour', async () => {
  await play({ june: 'Chess' });
  expect(ping()).toBeNull();
  await play({ june: 'Chess', stranger: 'Chess', sam: 'Golf' });
  expect(ping()).toBeNull();
  await play({ june: 'Chess', sam: 'Chess' });
  expect(ping()).toBe('sam: Chess');
  await play({ june: 'Okey', sam: 'Chess' });
  expect(ping()).toBe('sam: Chess');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(ping()).toBeNull();

  await play({});
  await play({ sam: 'Chess' });
  expect(ping()).toBeNull();
  await vi.advanceTimersByTimeAsync(1_800_000);
  await play({});
  await play({ sam: 'Chess' });
  expect(ping()).toBe('sam: Chess');
});

test('does not notify someone who is playing, and remembers their current game as one they play', async () => {
  await play({});
  await play({ sam: 'Chess' });
  await vi.advanceTimersByTimeAsync(20_000);
  await play({ maya: 'Golf', june: 'Chess' });
  expect(ping()).toBeNull();
  await play({ sam: 'Golf' });
  expect(ping()).toBe('sam: Golf');
});

test('hides the notice when the setting is switched off', async () => {
  await play({});
  await play({ sam: 'Chess' });
  expect(ping()).toBe('sam: Chess');
  settings.getState().update({ gameActivityNotifications: false });
  expect(ping()).toBeNull();
  await play({ june: 'Chess' });
  expect(ping()).toBeNull();
});
