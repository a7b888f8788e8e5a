import { isActivityName } from '#rules/activityNames.ts';
import {
  GAME_EXECUTABLES,
  LAUNCHER_EXECUTABLES,
  LIBRARY_FOLDER_IGNORE,
  STORE_LIBRARY_ROOTS,
  TOOL_EXECUTABLES,
} from './programs.ts';

export type ProcessEntry = {
  /** The executable's file name in lower case. */
  readonly name: string;
  readonly path: string | null;
  /** Only set for Java processes. */
  readonly commandLine?: string;
};

const NO_GAME_INSIDE = /\\(metadata|\.egstore|_commonredist|commonredist|redist|directx|support)\\/i;
const HELPER =
  /launcher|updater|unins|crash(pad|report|handler)|anticheat|easyanticheat|battleye|bootstrap(per)?([-_.]|$)/i;
const JAVA = /^javaw?(\.exe)?$/;
const MINECRAFT =
  /\bnet\.minecraft\.client\.|\bnet\.minecraft\.launchwrapper\.Launch\b|\bnet\.fabricmc\.loader\.(impl\.)?launch\.knot\.KnotClient\b|\borg\.quiltmc\.loader\.(impl\.)?launch\.knot\.KnotClient\b|--launchTarget[=\s]+"?(neoforgeclient|forgeclient|fmlclient)\b/i;

/**
 * Lower-cases ASCII letters only. `toLowerCase` would make some other letters longer and shift the positions after them.
 */
const lowerAscii = (text: string) => text.replace(/[A-Z]/g, letter => letter.toLowerCase());

const isLauncherExecutable = (name: string) => LAUNCHER_EXECUTABLES.has(name) || HELPER.test(name);

function gameFolder(path: string, lowerPath: string, root: string): string | null {
  const at = lowerPath.indexOf(root);
  if (at < 0) return null;
  const rest = path.slice(at + root.length);
  if (NO_GAME_INSIDE.test(`\\${rest}`)) return null;
  const [folder = ''] = rest.split('\\');
  const name = folder.trim();
  return isActivityName(name) && !LIBRARY_FOLDER_IGNORE.has(name.toLowerCase()) ? name : null;
}

/** Returns the name of the game whose folder in a store's library contains the program. */
function activityFromLibraryPath(anyPath: string): string | null {
  const path = anyPath.replaceAll('/', '\\');
  const lowerPath = lowerAscii(path);
  for (const root of STORE_LIBRARY_ROOTS) {
    const name = gameFolder(path, lowerPath, root);
    if (name) return name;
  }
  return null;
}

function fromLibraries(processes: readonly ProcessEntry[]): string | null {
  for (const { name, path } of processes) {
    const found = path && !isLauncherExecutable(name) && !JAVA.test(name) && activityFromLibraryPath(path);
    if (found) return found;
  }
  return null;
}

/** Returns the game or tool to show for these running programs. */
export function detectActivity(processes: readonly ProcessEntry[]): string | null {
  const running = new Set(processes.map(({ name }) => name));
  const findFirst = (table: typeof GAME_EXECUTABLES) =>
    table.find(([executable]) => running.has(executable))?.[1];
  const playsMinecraft = () =>
    processes.some(({ name, commandLine = '' }) => JAVA.test(name) && MINECRAFT.test(commandLine));
  return (
    findFirst(GAME_EXECUTABLES) ??
    (playsMinecraft() ? 'Minecraft' : null) ??
    fromLibraries(processes) ??
    findFirst(TOOL_EXECUTABLES) ??
    null
  );
}
