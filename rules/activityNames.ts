/** Launchers and support programs, in lower case. The desktop app also ignores them when it looks for running games. */
const NON_ACTIVITY_NAMES: readonly string[] = [
  'metadata',
  'riot client',
  'riotclient',
  'steam',
  'steam client',
  'epic games launcher',
  'ea desktop',
  'ea app',
  'origin',
  'ubisoft connect',
  'ubisoft game launcher',
  'rockstar games launcher',
  'social club',
  'battle.net',
  'minecraft launcher',
  'launcher',
  'support',
  'redist',
  '_commonredist',
  'commonredist',
  'directx',
];

/** True if a program counts as an activity. Launchers and support programs don't. */
export function isActivityName(name: string): boolean {
  const plain = name.trim().toLowerCase();
  return plain !== '' && !NON_ACTIVITY_NAMES.includes(plain);
}
