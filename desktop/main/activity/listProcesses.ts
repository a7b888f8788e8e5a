import type { ProcessEntry } from './detectActivity.ts';

/** Runs a system program and returns its output. Rejects if the program fails. */
export type RunProgram = (command: string, args: readonly string[], maxBytes: number) => Promise<string>;

const MEGABYTE = 1024 * 1024;

// Prints UTF-8, because other encodings garble folder names in some languages.
const WINDOWS_PROCESSES = `[Console]::OutputEncoding = [Text.Encoding]::UTF8
Get-CimInstance Win32_Process | ForEach-Object {
  $line = if ($_.Name -in 'javaw.exe', 'java.exe') { $_.CommandLine } else { '' }
  "$($_.Name)|$($_.ExecutablePath)|$line"
}`;

/** Uses the full path, because another program of the same name may come first on the `PATH`. */
const windowsProgram = (path: string) => `${process.env.SystemRoot ?? 'C:\\Windows'}\\System32\\${path}`;

const getLines = (text: string) =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(line => line !== '');

/** Parses lines of name, path and command line, separated by `|`. Only the command line may contain `|` itself. */
function parseWindowsProcesses(text: string): readonly ProcessEntry[] {
  return getLines(text).flatMap(line => {
    const [name = '', path = '', ...commandLine] = line.split('|');
    if (name.trim() === '') return [];
    return [
      { name: name.trim().toLowerCase(), path: path.trim() || null, commandLine: commandLine.join('|') },
    ];
  });
}

function parseTaskList(text: string): readonly ProcessEntry[] {
  return getLines(text).flatMap(line => {
    const name = /^"([^"]+)"/.exec(line)?.[1];
    return name ? [{ name: name.toLowerCase(), path: null }] : [];
  });
}

const parsePosixProcesses = (text: string): readonly ProcessEntry[] =>
  getLines(text).map(path => ({ name: path.slice(path.lastIndexOf('/') + 1).toLowerCase(), path }));

/** Returns the running processes, or null if the system doesn't list them. */
export async function listProcesses(
  platform: string,
  run: RunProgram,
): Promise<readonly ProcessEntry[] | null> {
  const entries = async (
    ...[parse, command, args, maxBytes]: [typeof parseTaskList, ...Parameters<RunProgram>]
  ) => {
    const found = parse(await run(command, args, maxBytes).catch(() => ''));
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
