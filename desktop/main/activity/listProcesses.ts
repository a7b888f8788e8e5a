import type { ProcessEntry } from './detectActivity.ts';

/** Runs a program of the system's and gives what it prints. Fails when the program does. */
export type Run = (command: string, args: readonly string[], mostBytes: number) => Promise<string>;

const MEGABYTE = 1024 * 1024;

// Printed as UTF-8, or folders in other writings come out garbled.
const WINDOWS_PROCESSES = `[Console]::OutputEncoding = [Text.Encoding]::UTF8
Get-CimInstance Win32_Process | ForEach-Object {
  $line = if ($_.Name -in 'javaw.exe', 'java.exe') { $_.CommandLine } else { '' }
  "$($_.Name)|$($_.ExecutablePath)|$line"
}`;

/** By its whole path: another program of the same name may lie nearer. */
const windowsProgram = (path: string) => `${process.env.SystemRoot ?? 'C:\\Windows'}\\System32\\${path}`;

const linesOf = (text: string) =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(line => line !== '');

/** Lines of name, path and command line, parted by bars. Only the last may hold bars itself. */
function parseWindowsProcesses(text: string): readonly ProcessEntry[] {
  return linesOf(text).flatMap(line => {
    const [name = '', path = '', ...commandLine] = line.split('|');
    if (name.trim() === '') return [];
    return [
      { name: name.trim().toLowerCase(), path: path.trim() || null, commandLine: commandLine.join('|') },
    ];
  });
}

function parseTaskList(text: string): readonly ProcessEntry[] {
  return linesOf(text).flatMap(line => {
    const name = /^"([^"]+)"/.exec(line)?.[1];
    return name ? [{ name: name.toLowerCase(), path: null }] : [];
  });
}

const parsePosixProcesses = (text: string): readonly ProcessEntry[] =>
  linesOf(text).map(path => ({ name: path.slice(path.lastIndexOf('/') + 1).toLowerCase(), path }));

/** What runs on this computer, or null when the system does not say. */
export async function listProcesses(platform: string, run: Run): Promise<readonly ProcessEntry[] | null> {
  const entries = async (
    ...[parse, command, args, mostBytes]: [typeof parseTaskList, ...Parameters<Run>]
  ) => {
    const found = parse(await run(command, args, mostBytes).catch(() => ''));
    return found.length > 0 ? found : null;
  };
  if (platform !== 'win32') return entries(parsePosixProcesses, 'ps', ['-axo', 'comm='], 16 * MEGABYTE);
  const options = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass', '-WindowStyle', 'Hidden'];
  return (
    (await entries(
      parseWindowsProcesses,
      windowsProgram('WindowsPowerShell\\v1.0\\powershell.exe'),
      [...options, '-Command', WINDOWS_PROCESSES],
      32 * MEGABYTE,
    )) ?? (await entries(parseTaskList, windowsProgram('tasklist.exe'), ['/fo', 'csv', '/nh'], 16 * MEGABYTE))
  );
}
