/*
 * Checks the path from running programs to the activity shown on the page, with made-up process
 * entries instead of real system calls. The table feeds entries straight to `detectActivity`, and
 * the next test gives `listProcesses` a fake runner with canned output. The scanner tests run on
 * fake timers, so each scan happens at an exact simulated second.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { activityScanner } from './activityScanner.ts';
import { detectActivity, type ProcessEntry } from './detectActivity.ts';
import { listProcesses } from './listProcesses.ts';

/**
 * Lower-cases the name because `detectActivity` compares names exactly as given. A path without
 * separators is kept whole, since both searches give -1 and the slice starts at 0.
 */
const program = (path: string, commandLine = ''): ProcessEntry => ({
  name: path.slice(Math.max(path.lastIndexOf('\\'), path.lastIndexOf('/')) + 1).toLowerCase(),
  path,
  commandLine,
});
const STEAM = 'D:\\SteamLibrary\\steamapps\\common';

// Priority comes from the order of the lookup tables, not of the processes. In the path with `İ`,
// `toLowerCase` would add one code unit and shift the folder to `eleste`.
test.each<[what: string, programs: readonly ProcessEntry[], activity: string | null]>([
  ['a game before an editor', [program('code.exe'), program('valorant.exe')], 'VALORANT'],
  ['the first game in the list', [program('warzone.exe'), program('cod.exe')], 'Call of Duty'],
  ['an editor when no game runs', [program('Code.exe')], 'Visual Studio Code'],
  [
    "a game by its folder in a store's library",
    [program(`${STEAM}\\Hollow Knight\\hollow_knight.exe`)],
    'Hollow Knight',
  ],
  [
    'a game whose path has letters that are longer in lower case',
    [program('D:\\İndir\\steamapps\\common\\Celeste\\c.exe')],
    'Celeste',
  ],
  [
    'a game in a path with forward slashes',
    [program('/Users/a/Steam/steamapps/common/Celeste/Celeste.app/x')],
    'Celeste',
  ],
  ['no redistributable packages', [program(`${STEAM}\\Steamworks Shared\\_CommonRedist\\vc.exe`)], null],
  ['no uninstaller', [program(`${STEAM}\\Celeste\\unins000.exe`)], null],
  ['no launcher', [program('C:\\Epic Games\\Launcher\\Portal\\x.exe')], null],
  [
    'Minecraft from the command line of Java',
    [program('MinecraftLauncher.exe'), program('javaw.exe', '-cp a.jar net.minecraft.client.main.Main')],
    'Minecraft',
  ],
  ['no other Java program', [program('java.exe', 'org.example.Main')], null],
])('detects %s', (_, programs, activity) => {
  expect(detectActivity(programs)).toBe(activity);
});

test('reads names, paths and Java command lines from PowerShell, and falls back to tasklist', async () => {
  // Covers a `|` inside a command line, a line without a name, which is dropped, and an empty
  // path, which becomes null.
  const answers: Record<string, string> = {
    'powershell.exe': 'javaw.exe|C:\\java|a | b\r\n|C:\\nameless|\r\nCelest\u00e9.exe||\r\n',
    'tasklist.exe': '"CS2.exe","1234"\r\n\r\n',
  };
  const run = (command: string) => Promise.resolve(answers[command.split('\\').at(-1) ?? ''] ?? '');
  expect(await listProcesses('win32', run)).toEqual([
    { name: 'javaw.exe', path: 'C:\\java', commandLine: 'a | b' },
    { name: 'celest\u00e9.exe', path: null, commandLine: '' },
  ]);
  answers['powershell.exe'] = '';
  expect(await listProcesses('win32', run)).toEqual([{ name: 'cs2.exe', path: null }]);
  // A failed program counts as empty output, so the result is null rather than a rejection.
  expect(await listProcesses('linux', () => Promise.reject(new Error('no ps')))).toBeNull();
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('notifies the page of changes only, and ignores scans that started before detection was turned off', async () => {
  let running: readonly ProcessEntry[] | null = [program('cs2.exe')];
  const send = vi.fn();
  const scanner = activityScanner({ processes: async () => running, track: async () => null }, send);
  scanner.start();
  await vi.advanceTimersByTimeAsync(20_000);
  // Null means the list is unknown, so the last game stays. The empty list below means nothing
  // runs, and clears it.
  running = null;
  await vi.advanceTimersByTimeAsync(8_000);
  expect(send.mock.calls).toEqual([['activity:changed', 'Counter-Strike 2']]);

  running = [];
  await vi.advanceTimersByTimeAsync(8_000);
  running = [program('rust.exe'), program('terraria.exe')];
  scanner.enable(true);
  // The scan from `enable(true)` is still waiting here. Its result is dropped because `isEnabled`
  // is checked after the read.
  scanner.enable(false);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(scanner.current()).toBeNull();
  expect(send.mock.calls.slice(1)).toEqual([['activity:changed', null]]);
  scanner.stop();
});

test('waits for a slow scan, but starts a new one if it takes too long', async () => {
  const answers: ((programs: readonly ProcessEntry[]) => void)[] = [];
  const processes = vi.fn(() => new Promise<readonly ProcessEntry[]>(resolve => answers.push(resolve)));
  const send = vi.fn();
  const scanner = activityScanner({ processes, track: async () => null }, send);
  const log = vi.spyOn(console, 'error').mockReturnValue();
  scanner.start();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(processes).toHaveBeenCalledTimes(1);
  // The first scan times out at 25 seconds and is logged once. The tick at 32 seconds starts the
  // second, and the one at 40 is skipped.
  await vi.advanceTimersByTimeAsync(20_000);
  expect([processes.mock.calls.length, log.mock.calls.length]).toEqual([2, 1]);
  answers[1]?.([program('cs2.exe')]);
  // The answer ends the second scan, so the tick at 48 seconds can start a third.
  await vi.advanceTimersByTimeAsync(8_000);
  expect([processes.mock.calls.length, send.mock.calls]).toEqual([
    3,
    [['activity:changed', 'Counter-Strike 2']],
  ]);
  scanner.stop();
});
